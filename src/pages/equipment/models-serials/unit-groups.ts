/** The identity of a unit in the equipment record: its fields begin with the prefix. */
interface UnitGroup {
  prefix: 'condenser' | 'ah' | 'evaporator';
  photoTag: string;
  rows: readonly { label: string; field: string; paths: readonly string[] }[];
}

export const templatePath = (field: string): string => `data.equipment_information.system_information.${field}`;

const unitGroup = (prefix: UnitGroup['prefix'], photoTag: string): UnitGroup => ({
  prefix,
  photoTag,
  rows: [
    ['Make', 'make'],
    ['Model Number', 'model'],
    ['Serial Number', 'serial'],
  ].map(([label, part]) => ({ label, field: `${prefix}_${part}`, paths: [templatePath(`${prefix}_${part}`)] })),
});

const CONDENSER = unitGroup('condenser', 'condenser_model_serial');
const AIR_HANDLER = unitGroup('ah', 'air_handler_model_serial');
const EVAPORATOR = unitGroup('evaporator', 'evaporator_model_serial');

/** The units that a system of this type has, under the names that they have in it. */
export function unitGroups(systemType: string | undefined): { heading: string; unit: UnitGroup }[] {
  if (systemType === 'Package') return [{ heading: 'Package Unit', unit: CONDENSER }];
  if (systemType === 'Heat Only') return [{ heading: 'Furnace', unit: AIR_HANDLER }];
  return [
    { heading: 'Condensing Unit', unit: CONDENSER },
    { heading: 'Air Handler/Furnace', unit: AIR_HANDLER },
    { heading: 'Evaporator', unit: EVAPORATOR },
  ];
}

export const SYSTEM_TYPES = ['Split', 'Heat Only', 'Package', 'Mini-split'];

/** Two programs ask for the age in place of the certificate and the type. */
export const asksForAge = (projectType: string | undefined): boolean =>
  projectType === 'VUZO IEMF' || projectType === 'VUZO Whole House';
