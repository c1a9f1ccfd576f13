/*
 * Builds the form blocks for the Title 24 questions about a system, for any form whose answers can
 * be read by path. Three small helpers turn a fact into a segment, amount or tick row, and the
 * returned blocks put these rows in order. The caller decides where the answers are kept and,
 * through `save`, what follows a change.
 */
import type { Deed, FormBlock, FormRow } from '../../../components/form/form';
import type { SystemFact } from '../../../providers/engine/saved-tests/title24-load-save';

const newOrExisting = (part: string) => [
  { value: 'new', text: `New ${part}` },
  { value: 'existing', text: `Existing ${part}` },
];

const HEATING_TYPES = [
  { value: 'furnace', text: 'Furnace' },
  { value: 'heat_pump', text: 'Heat Pump' },
];

/**
 * What the energy code asks of a system: which parts are new, and what exempts it. `place` is where the answers are kept;
 * `save` runs after each change, or when a number's entry is left.
 */
export function title24Blocks<A extends { read(path: Path): unknown }, Place extends string, Path extends string>(
  place: Place & (`${Place}.${SystemFact}` extends Path ? Place : never),
  save?: (fact: SystemFact) => Deed<A>,
): FormBlock<A, Path>[] {
  // Joins the place and the fact into a path: 'place' and 'asbestos' give 'place.asbestos'. The
  // cast is backed by the type of `place`, which accepts only a place where each fact is a valid
  // path.
  const at = (fact: SystemFact) => `${place}.${fact}` as unknown as Path;
  // Reads the answer at the time of the call, so the furnace rows come and go with the chosen
  // heating type.
  const isFurnace = (answers: A): boolean => answers.read(at('furnace_or_heat_pump')) === 'furnace';
  // `save` is called while the row is being built and returns the deed to run later. Without
  // `save`, the row has no deed.
  const either = (fact: SystemFact, label: string, options = newOrExisting(label)): FormRow<A, Path> => ({
    label,
    field: at(fact),
    as: 'segment',
    options,
    changed: save?.(fact),
  });
  // Hangs the deed on `left` instead of `changed`, so a half-typed number does not trigger it.
  const entry = (fact: SystemFact, label: string, example: number): FormRow<A, Path> => ({
    label,
    field: at(fact),
    as: 'amount',
    unit: fact === 'furnace_efficiency' ? '%' : 'BTU/hr',
    saveOn: 'key',
    placeholder: `i.e. ${example}`,
    shown: isFurnace,
    left: save?.(fact),
    keeps: true,
  });
  const exemption = (fact: SystemFact, label: string): FormRow<A, Path> => ({
    label,
    field: at(fact),
    as: 'tick',
    changed: save?.(fact),
  });

  // Only the furnace's own rows depend on the heating type; condenser, coil and ducts are asked
  // about for a heat pump too.
  return [
    {
      title: 'New or Existing',
      fold: 'new_or_existing',
      rows: [
        either('furnace_or_heat_pump', 'Heating System Type', HEATING_TYPES),
        { ...either('furnace_new_or_existing', 'Furnace'), shown: isFurnace },
        entry('furnace_efficiency', 'Efficiency', 90),
        entry('furnace_input', 'Input', 100000),
        entry('furnace_output', 'Output', 90000),
        either('condenser_new_or_existing', 'Condenser'),
        either('coil_new_or_existing', 'Coil'),
        either('ducts_new_or_existing', 'Ducts'),
      ],
    },
    {
      title: 'Exemptions',
      fold: 'exemptions',
      rows: [
        exemption('no_cooling_system_present', 'No cooling system present or inoperable'),
        exemption('asbestos', 'Asbestos'),
        exemption('less_than_40_feet_unconditioned', 'Less than 40 linear feet unconditioned space'),
        exemption('new_but_non_accessible', 'New but non accessible'),
      ],
    },
  ];
}
