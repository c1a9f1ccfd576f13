/*
 * Lists the rows about the home, its equipment and the build of the system as one constant, so
 * whatever varies between projects has to be a function of the records. Which questions appear is
 * mainly settled by the project's type, and some lists of options depend on it too or on an
 * earlier answer. A few answers have consequences: their `changed` functions write further fields
 * of the same equipment, or move the engine to a circuit that exists.
 */
import type { FormRow } from '../../../components/form/form';
import { MINI_SPLIT_AIRFLOW } from '../../../providers/engine/system/mini-split';
import type { CircuitNumber } from '../../../providers/engine/state/keys';
import type { ProjectRecords } from '../../../providers/global-vars/project-records';
import { asked, asks } from '../../../providers/global-vars/project-types';
import { systemTypes } from '../../measure/system-info/system-types';

/**
 * `asked` gives a rule that is called later with the records, whereas `asks`, used further down,
 * answers at once for a given type.
 */
const asksForFuels = asked('fuels');
const asksForCentralAir = asked('fuels and central air');
const isVendor = asked('indoor and outdoor type');

const YES_NO = ['Yes', 'No'];
const FUELS = ['Electric', 'Gas (Natural)', 'Propane', 'Fuel Oil'];
/** What programs submit of a home's equipment. */
const ARKANSAS_COOLING = ['Heat Pump', 'Window AC', 'Mini-split'];
/**
 * The keys must equal the options of 'House Heating Fuel Type', by which the list is looked up. A
 * fuel without a key here would leave nothing to choose.
 */
const HEATING_EQUIPMENT: Record<string, string[]> = {
  Gas: ['Gas Furnace', 'Gas Boiler'],
  Electric: ['Heat Pump', 'Electric Resistance'],
};

/**
 * The cooling rows offer this list as it stands; the row 'System Configuration' first passes it
 * through systemTypes with the project's type.
 */
export const SYSTEM_TYPES = ['Split', 'Heat Only', 'Package', 'Mini-split'];

export const changeSystemType = ({ equipment }: ProjectRecords): void => {
  // Replaces an airflow that was chosen before. Turning back to another type does not bring the
  // old one back.
  if (equipment.system_type === 'Mini-split') equipment.airflow_nominal = MINI_SPLIT_AIRFLOW;
};

const allElectricOnChange = ({ equipment }: ProjectRecords): void => {
  // Only 'Y' has an effect. After a change from 'Y' to 'N' the three fuels stay 'Electric' until
  // they are changed themselves.
  if (equipment.all_electric !== 'Y') return;
  Object.assign(equipment, {
    primary_heating_fuel_type: 'Electric',
    supplemental_heating: 'Electric',
    dhw_fuel_type: 'Electric',
  });
};

const setHeatingSystem = ({ equipment }: ProjectRecords): void => {
  // 'None' is one of the heat types, and with it the rows for fuel, stages and gas figures
  // disappear. Choosing a heating system again leaves it at 'None'.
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
    shown: asked('all electric'),
    changed: allElectricOnChange,
  },
  {
    label: 'Energy Source',
    field: 'equipment.zuz_system_type',
    options: ['Electric', 'Gas (Natural)', 'None'],
    shown: asked('energy source'),
  },
  {
    label: 'Cooling System',
    field: 'equipment.zuz_cooling_system',
    // Where the project asks for fuels, three more systems stand between 'Central AC' and 'Fans
    // only', six options in all; elsewhere there are three.
    options: (records) => ['Central AC', ...(asksForFuels(records) ? ARKANSAS_COOLING : []), 'Fans only', 'N/A'],
    shown: asked('all electric'),
  },
  {
    label: 'Rated SEER',
    field: 'equipment.seer_rated',
    as: 'number',
    placeholder: 'i.e. 17',
    shown: asksForCentralAir,
  },
  {
    label: 'Rated Capacity',
    field: 'equipment.capacity_rated',
    kind: 'capacity0',
    placeholder: 'i.e. 23900',
    shown: asked('rated capacity'),
  },
  {
    label: 'Heating System',
    field: 'equipment.zuz_heating_system',
    options: [
      'Gas',
      'Electric AC with Gas Heat',
      'Electric Resistance',
      'Heat Pump',
      'Unknown',
      'No Existing Equipment',
    ],
    shown: asked('heating system'),
    changed: setHeatingSystem,
  },
  {
    label: 'Primary Heating System',
    field: 'equipment.primary_heating_system',
    options: ({ type }) =>
      asks(type, 'few ways to heat')
        ? ['Gas', 'Electric Resistance', 'Heat Pump', 'Unknown']
        : ['Gas', 'Heat Pump', 'Furnace', 'BB Resistance', 'Boiler', 'Other', 'Unknown', 'N/A'],
    shown: asksForFuels,
  },
  {
    label: 'Primary Heating Fuel Type',
    field: 'equipment.primary_heating_fuel_type',
    options: FUELS,
    shown: asksForFuels,
  },
  {
    label: 'Supplemental Heating Fuel Type',
    field: 'equipment.supplemental_heating',
    options: ['None', ...FUELS],
    shown: asksForFuels,
  },
  {
    label: 'Domestic Water Heater Fuel Type',
    field: 'equipment.dhw_fuel_type',
    options: ['Electric', 'Gas (Natural)', 'Propane', 'Heat Pump'],
    shown: asksForFuels,
  },
  { label: 'Has Central AC', field: 'equipment.central_ac', options: YES_NO, shown: asksForCentralAir },
  {
    label: 'House Heating Fuel Type',
    field: 'equipment.house_heating_fuel_type',
    options: ['Gas', 'Electric'],
    shown: asksForCentralAir,
  },
  {
    label: 'Heating Equipment Type',
    field: 'equipment.pri_heat_equip_type',
    // Before a fuel is chosen the lookup finds nothing, and the list is empty instead of
    // undefined.
    options: ({ equipment }) => HEATING_EQUIPMENT[equipment.house_heating_fuel_type ?? ''] ?? [],
    shown: asksForCentralAir,
  },
  {
    label: 'Water Heating Fuel Type',
    field: 'equipment.dhw_fuel_type',
    options: ['Gas', 'Electric', 'Propane', 'Heat Pump'],
    shown: asksForCentralAir,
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
    // The engine may stand at a circuit that no longer exists: at circuit 4, a new count of 2
    // moves it to 2, and a count of 1 to the blank that a single circuit has. A blank circuit
    // counts as 0 and is never too high. Other projects than the active one leave the engine
    // alone.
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
