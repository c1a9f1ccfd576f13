import { defaultEquipment } from '../../global-vars/record-defaults';
import { allFields, type TestMode } from '../../global-vars/records';
import { ownSystem } from '../equipment/running-demo';
import type { EngineState } from '../state/engine-state';
import { textOf } from './ages';

/** What the quick tests are used for. */
export interface Use {
  /** In which they read. */
  mode: TestMode;
  /** Their system, and the mode in which it was chosen: the present one may be that of a project that was left. */
  system: string;
  chosenIn: TestMode;
}

const { calculated: _calculated, targets: _targets, ...CHOICES } = defaultEquipment();

export function useOf(engine: EngineState, before?: Use): Use {
  const { mode } = engine.demo ?? engine;
  const chosen = allFields(ownSystem(engine));
  const system = Object.keys(CHOICES)
    .map((field) => textOf(chosen[field]))
    .join();
  return { mode, system, chosenIn: before?.system === system ? before.chosenIn : mode };
}

/** A freezer is no air conditioner: what was done in that mode says nothing about the system of such a project. */
export const isOtherMachine = (mode: TestMode | undefined, projectType: string | undefined): boolean =>
  !!mode && !!projectType && (mode === 'Refrigeration') !== (projectType === 'Refrigeration');
