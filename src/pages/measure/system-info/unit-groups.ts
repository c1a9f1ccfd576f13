type UnitPrefix = 'condenser' | 'ah' | 'evaporator';

/** The identity of a unit in the equipment record: its fields begin with the prefix. */
interface UnitGroup {
  prefix: UnitPrefix;
  photoTag: string;
  rows: readonly { label: string; field: `${UnitPrefix}_${'make' | 'model' | 'serial'}` }[];
}

const unitGroup = (prefix: UnitPrefix, photoTag: string): UnitGroup => ({
  prefix,
  photoTag,
  rows: [
    { label: 'Make', field: `${prefix}_make` },
    { label: 'Model Number', field: `${prefix}_model` },
    { label: 'Serial Number', field: `${prefix}_serial` },
  ],
});

const CONDENSER = unitGroup('condenser', 'condenser_model_serial');
const AIR_HANDLER = unitGroup('ah', 'air_handler_model_serial');
const EVAPORATOR = unitGroup('evaporator', 'evaporator_model_serial');

/** The units that a system of this type has, under the names that they have in it. */
export function unitGroups(systemType: string | null | undefined): { heading: string; unit: UnitGroup }[] {
  if (systemType === 'Package') return [{ heading: 'Package Unit', unit: CONDENSER }];
  if (systemType === 'Heat Only') return [{ heading: 'Furnace', unit: AIR_HANDLER }];
  return [
    { heading: 'Condensing Unit', unit: CONDENSER },
    { heading: 'Air Handler/Furnace', unit: AIR_HANDLER },
    { heading: 'Evaporator', unit: EVAPORATOR },
  ];
}
