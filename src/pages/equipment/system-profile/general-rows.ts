import type { FormRow } from '../../../components/form/form';
import { MINI_SPLIT_AIRFLOW } from '../../../providers/engine/state/mini-split';
import type { CircuitNumber } from '../../../providers/engine/state/keys';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { isArkansasType } from '../../../providers/global-vars/project-types';
import { systemTypes } from '../../measure/system-info/system-types';

type Is = (records: ProjectRecords) => boolean;
const among =
  (...types: string[]): Is =>
  ({ type }) =>
    types.includes(type);
const either =
  (...rules: Is[]): Is =>
  (records) =>
    rules.some((rule) => rule(records));
const isArkansas: Is = ({ type }) => isArkansasType(type);
const isDozezu = among('REDozezu - Low Income', 'REDozezu - Midstream');
const isMississippi = among('Dozevuz Arezozizave');
const isVendor = among('DozidadUzede');

const YES_NO = ['Yes', 'No'];
const FUELS = ['Electric', 'Gas (Natural)', 'Propane', 'Fuel Oil'];
/** What programs submit of a home's equipment. */
const ARKANSAS_COOLING = ['Heat Pump', 'Window AC', 'Mini-split'];
const HEATING_EQUIPMENT: Record<string, string[]> = {
  Gas: ['Gas Furnace', 'Gas Boiler'],
  Electric: ['Heat Pump', 'Electric Resistance'],
};

export const SYSTEM_TYPES = ['Split', 'Heat Only', 'Package', 'Mini-split'];

export const changeSystemType = ({ equipment }: ProjectRecords): void => {
  if (equipment.system_type === 'Mini-split') equipment.airflow_nominal = MINI_SPLIT_AIRFLOW;
};

const allElectricOnChange = ({ equipment }: ProjectRecords): void => {
  if (equipment.all_electric !== 'Y') return;
  Object.assign(equipment, {
    primary_heating_fuel_type: 'Electric',
    supplemental_heating: 'Electric',
    dhw_fuel_type: 'Electric',
  });
};

const setHeatingSystem = ({ equipment }: ProjectRecords): void => {
  if (equipment.zuz_heating_system === 'No Existing Equipment') equipment.heat_type = 'None';
};

/** The home, its equipment, and how the system is built. */
export const GENERAL_ROWS: FormRow[] = [
  {
    label: 'Home All Electric',
    field: 'equipment.all_electric',
    options: [
      { value: 'Y', text: 'Yes' },
      { value: 'N', text: 'No' },
    ],
    shown: either(isDozezu, isArkansas),
    changed: allElectricOnChange,
  },
  {
    label: 'Energy Source',
    field: 'equipment.zuz_system_type',
    options: ['Electric', 'Gas (Natural)', 'None'],
    shown: isDozezu,
  },
  {
    label: 'Cooling System',
    field: 'equipment.zuz_cooling_system',
    options: (records) => ['Central AC', ...(isArkansas(records) ? ARKANSAS_COOLING : []), 'Fans only', 'N/A'],
    shown: either(isDozezu, isArkansas),
  },
  { label: 'Rated SEER', field: 'equipment.seer_rated', as: 'number', placeholder: 'i.e. 17', shown: isMississippi },
  {
    label: 'Rated Capacity',
    field: 'equipment.capacity_rated',
    kind: 'capacity0',
    placeholder: 'i.e. 23900',
    shown: either(isArkansas, isMississippi),
  },
  {
    label: 'Heating System',
    field: 'equipment.zuz_heating_system',
    options: [
      ...['Gas', 'Electric AC with Gas Heat', 'Electric Resistance', 'Heat Pump', 'Unknown'],
      'No Existing Equipment',
    ],
    shown: either(isDozezu, among('RAZ')),
    changed: setHeatingSystem,
  },
  {
    label: 'Primary Heating System',
    field: 'equipment.primary_heating_system',
    options: (records) =>
      among('Vuvaziz Azuvozuv - Commercial', 'Vuvaziz Azuvozuv - Multi')(records)
        ? ['Gas', 'Electric Resistance', 'Heat Pump', 'Unknown']
        : ['Gas', 'Heat Pump', 'Furnace', 'BB Resistance', 'Boiler', 'Other', 'Unknown', 'N/A'],
    shown: isArkansas,
  },
  {
    label: 'Primary Heating Fuel Type',
    field: 'equipment.primary_heating_fuel_type',
    options: FUELS,
    shown: isArkansas,
  },
  {
    label: 'Supplemental Heating Fuel Type',
    field: 'equipment.supplemental_heating',
    options: ['None', ...FUELS],
    shown: isArkansas,
  },
  {
    label: 'Domestic Water Heater Fuel Type',
    field: 'equipment.dhw_fuel_type',
    options: ['Electric', 'Gas (Natural)', 'Propane', 'Heat Pump'],
    shown: isArkansas,
  },
  { label: 'Has Central AC', field: 'equipment.central_ac', options: YES_NO, shown: isMississippi },
  {
    label: 'House Heating Fuel Type',
    field: 'equipment.house_heating_fuel_type',
    options: ['Gas', 'Electric'],
    shown: isMississippi,
  },
  {
    label: 'Heating Equipment Type',
    field: 'equipment.pri_heat_equip_type',
    options: ({ equipment }) => HEATING_EQUIPMENT[equipment.house_heating_fuel_type ?? ''] ?? [],
    shown: isMississippi,
  },
  {
    label: 'Water Heating Fuel Type',
    field: 'equipment.dhw_fuel_type',
    options: ['Gas', 'Electric', 'Propane', 'Heat Pump'],
    shown: isMississippi,
  },
  {
    label: 'System Configuration',
    field: 'equipment.system_type',
    options: ({ type }) => systemTypes(type, SYSTEM_TYPES),
    changed: changeSystemType,
  },
  {
    label: 'Number of Circuits',
    field: 'equipment.num_of_circuits',
    options: ['1', '2', '3', '4'],
    shown: ({ equipment }) => !!equipment.multi_circuit,
    changed: ({ active, equipment }, { engine }) => {
      const count = Number(equipment.num_of_circuits);
      if (active && Number(engine.circuit_number) > count)
        engine.circuit_number = (count === 1 ? '' : count) as CircuitNumber;
    },
  },
  {
    label: 'Outdoor Equipment Type',
    field: 'equipment.outdoor_equipment_type',
    options: [
      'AC',
      { value: 'HP - Reversing Valve Type O', text: 'Heat Pump (Type O)' },
      { value: 'HP - Reversing Valve Type B', text: 'Heat Pump (Type B)' },
    ],
    shown: isVendor,
  },
  {
    label: 'Indoor Equipment Type',
    field: 'equipment.indoor_equipment_type',
    options: ['Furnace', 'Air Handler'],
    shown: isVendor,
  },
];
