import { defaultEquipment } from '../../global-vars/record-defaults';
import { allFields, NAMEPLATES, type TestMode } from '../../global-vars/records';
import { ownSystem } from '../equipment/running-demo';
import type { EngineState } from '../state/engine-state';
import { textOf } from './ages';

/** What the quick tests are used for. */
export interface Use {
  /** In which they read. */
  mode: TestMode;
  /** What is entered of their system, and the mode in which that was: the present one may be that of a project that was left. */
  system: readonly string[];
  chosenIn?: TestMode;
}

const { calculated: _calculated, targets: _targets, ...CHOICES } = defaultEquipment();
const ENTERED = [...Object.keys(CHOICES), ...NAMEPLATES];
const entriesOf = (system: object): string[] => ENTERED.map((field) => textOf(allFields(system)[field] ?? ''));
const USUAL = entriesOf(CHOICES);

export function useOf(engine: EngineState, before?: Use): Use {
  const { mode } = engine.demo ?? engine;
  const system = entriesOf(ownSystem(engine));
  const last = before?.system ?? USUAL;
  // What is only gone was the last customer's.
  const isEntered = system.some((text, index) => text && text !== last[index]);
  return { mode, system, chosenIn: isEntered ? mode : before?.chosenIn };
}

/** A freezer is no air conditioner: what was done in that mode says nothing about the system of such a project. */
export const isOtherMachine = (mode: TestMode | undefined, projectType: string | undefined): boolean =>
  !!mode && !!projectType && (mode === 'Refrigeration') !== (projectType === 'Refrigeration');
