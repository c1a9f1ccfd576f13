import { expect, it } from 'vitest';
import refrigerants from '../../../assets/json/refrigerants.json';
import { UnitText } from '../../../components/entries/unit-text';
import { openProject, shownLabels, shownRows } from '../../../components/form/shown-rows.fixture';
import { submitForm } from '../../../components/form/submit-form';
import type { EquipmentRecord, ProjectRecord } from '../../../providers/global-vars/records';
import { GasRating } from '../../../providers/engine/calculations/gas-rating';
import { changeControlledRefrigerant } from './head-pressure';
import { openProfile } from './open-profile';
import { systemProfileForm } from './system-profile-form';

const form = systemProfileForm(new GasRating());
const CHARGE = [
  ...['Factory Charge', 'Lbs', 'Oz', 'Charge Added or Removed', 'Lbs', 'Oz'],
  'Retrofit refrigerant used',
];

function profile(
  equipment: EquipmentRecord,
  { mode = 'efficiency', ...project }: ProjectRecord & { mode?: string } = {},
) {
  const open = openProject({ project, equipment: { system_type: 'Split', ...equipment } });
  open.globals.mode = mode;
  open.engine.refrigerants = refrigerants.objects as typeof open.engine.refrigerants;
  open.engine.collapsibles['cooling_profile'] = true;
  return open;
}
const labels = (...given: Parameters<typeof profile>): string[] => {
  const shown = shownLabels(form, profile(...given)).filter((label) => !CHARGE.includes(label));
  return shown.slice(0, shown.findIndex((label) => label === 'Heat Type' || label === '') + 1 || undefined);
};

const REFRIGERATION = [
  ...['System Configuration', 'Nominal Tonnage', 'Refrigerant', 'Refrigeration Application', 'EPR', 'Target Case Temp'],
  ...['DTD', 'Head Pressure Controls Type'],
];
const MINIMUM = ['Min. Condensing Temperature', 'Min. Condensing Pressure'];
const FANS = ['Pressure Differential', 'Condensor Fan Cut-Out Pressure', 'Condensor Fan Cut-In Pressure'];
const CTOA = ['CTOA', 'Metering Device', 'Superheat', 'Subcooling'];

it.each<[string, string[], Parameters<typeof profile>]>([
  [
    'an air conditioner',
    [
      ...['System Configuration', 'Nominal Tonnage', 'Refrigerant', 'Nominal Airflow', 'Design Airflow', 'SEER'],
      ...['Metering Device', 'High Eff./Oversized Evap', 'Superheat', 'Subcooling', 'Total Ext. Static Pres.', ''],
    ],
    [{}],
  ],
  ['a cooler', [...REFRIGERATION, ...MINIMUM, ...CTOA], [{}, { mode: 'Refrigeration' }]],
  [
    'a cooler whose fan cycles',
    [...REFRIGERATION, ...MINIMUM, ...FANS, ...CTOA],
    [{ targets: { head_pressure_controls: 'Fan Cycling' } }, { mode: 'Refrigeration' }],
  ],
  [
    'a cooler without control',
    [...REFRIGERATION, ...CTOA],
    [{ targets: { head_pressure_controls: 'None' } }, { mode: 'Refrigeration' }],
  ],
])('shows of %s what describes it', (_what, rows, given) => {
  expect(labels(...given)).toEqual(rows);
});

it('takes the rated rise of a furnace for a difference, also in Celsius', () => {
  const open = profile({ heat_type: '80+ Furnace', fuel_type: 'Natural Gas' });
  open.globals.units.temperature = 'C';
  const row = shownRows(form, open).find(({ label }) => label === 'Min Temp Rise');
  expect(new UnitText(open.engine, row?.kind).toInternal('20')).toBe(36);
});

it('shows the partner firm its short view, and the whole one when it asks', () => {
  const open = profile({ airflow_nominal: 400 }, { specialProjectType: 'Sarnell' });
  openProfile(open.records);
  const short = shownLabels(form, open);
  expect(short).toEqual([
    ...['', 'Make', 'Model Number', 'Serial Number', 'System Type', 'Nominal Tonnage', 'Refrigerant', 'SEER'],
    ...['Metering Device', 'Heat Type'],
  ]);
  // Whatever is chosen here, the choice can be taken back.
  open.records.write('equipment.system_type', 'Heat Only');
  expect(shownLabels(form, open)).toEqual(short);
  open.records.write('project.sarnell.system_profile_toggle', 'advanced');
  expect(shownLabels(form, open).filter((label) => !short.includes(label))).toEqual([
    ...['Nominal Airflow', 'High Eff./Oversized Evap', 'Superheat', 'Subcooling', 'Total Ext. Static Pres.'],
    'Bldg. Leak Rate',
  ]);
});

it('holds the head pressure along the curve of the system’s own refrigerant', () => {
  const open = profile({ refrigerant: { name: 'R410A' }, targets: {} }, { mode: 'Refrigeration' });
  open.engine.refrigerant = open.engine.refrigerants.find(({ name }) => name === 'R22')!;
  const change = (field: string, value: unknown) => {
    open.records.write(`equipment.targets.${field}` as never, value);
    const row = shownRows(form, open).find((row) => row.field === `equipment.targets.${field}`);
    row?.changed?.(open.records, open.services);
  };
  const targets = () => open.records.equipment.targets!;
  change('head_pressure_controls', 'Fan Cycling');
  expect(targets().head_pressure_controls_min_pressure).toBeCloseTo(274.9, 0);
  expect(targets().head_pressure_controls_pressure_differential).toBeCloseTo(66.5, 0);
  expect(targets().head_pressure_controls_temperature_differential).toBeCloseTo(15, 1);
  change('head_pressure_controls_pressure_differential', 50);
  expect(targets().head_pressure_controls_pressure_cutin).toBeCloseTo(324.9, 0);
  change('head_pressure_controls_min_pressure', 318);
  expect(targets().head_pressure_controls_min_temp).toBeCloseTo(100, 0);
  const range = targets().head_pressure_controls_temperature_differential;
  changeControlledRefrigerant(open.engine, { ...open.records.equipment, refrigerant: { name: 'R134a' } });
  expect(targets().head_pressure_controls_pressure_cutoff).toBeCloseTo(124, -1);
  expect(targets().head_pressure_controls_temperature_differential).toBeCloseTo(Number(range), 0);
});

it('holds the head pressure on a cold day, as soon as a control has been chosen', () => {
  const open = profile({ refrigerant: { name: 'R410A' } }, { mode: 'Refrigeration' });
  const { engine, records, services } = open;
  engine.mode = 'Refrigeration';
  engine.makeRefrigerantActive('R410A');
  records.write('equipment.targets.head_pressure_controls', 'Fan Cycling');
  shownRows(form, open).find(({ field }) => field === 'equipment.targets.head_pressure_controls')!.changed!(
    records,
    services,
  );
  const target = (outdoor: number): number => {
    engine.data.temperature_outdoor_dry_bulb = outdoor;
    engine.runTargetCalculations();
    return Number(engine.targets.pressure_condenser);
  };
  // Between 274.9 psig at 90 °F and 341.4 at 105 °F; on a warmer day that of 20 °F above the air.
  expect(target(45)).toBeCloseTo(308.2, 0);
  expect(target(75)).toBeCloseTo(295.9, 0);
});

it('leaves a profile that was only looked at as it was', () => {
  const equipment = { tonnage_nominal: '7.5', targets: { superheat_non_fixed: 0 } };
  const { records } = profile(equipment, { specialProjectType: 'Sarnell', sarnell: { baselined: true } });
  const before = JSON.stringify([records.project, records.equipment]);
  const undo = openProfile(records);
  expect(records.equipment).toMatchObject({ metering_device: 'TXV', outdoor_dry_bulb_rated: 95, lbsTotal: 0 });
  expect(records.equipment.targets).toMatchObject({ superheat_non_fixed: 10, pressure_static_total_external: 0.5 });
  undo();
  expect(JSON.stringify([records.project, records.equipment])).toBe(before);

  const edited = openProfile(records);
  records.equipment.epr = '5';
  edited();
  expect(records.equipment.targets).toMatchObject({ superheat_non_fixed: 10 });
});

it('judges by the new profile at once, and tells the partner firm’s steps', async () => {
  const open = profile({ tonnage_nominal: '3', refrigerant: { name: 'R22' } }, { specialProjectType: 'Sarnell' });
  openProfile(open.records);
  await submitForm(form, open.records, open.services);
  expect(open.engine.tonnage_nominal).toBe('3');
  expect(open.records.project).toMatchObject({
    system_profile_submitted: true,
    sarnell: { nominal_tonnage: '3', refrigerant: 'R22', target_superheat: '10.0', profile_submitted: true },
  });
});

it.each([
  [true, '', 'Heat Pump'],
  [true, 'efficiency', 'efficiency'],
  [false, '', 'efficiency'],
])('a heat pump changes the test only where it is under test (%s) and "%s" names none', (active, type, mode) => {
  const open = profile({ heat_type: 'Heat Pump' }, { specialProjectType: type });
  if (!active) open.globals.activeProject = 'staging';
  const row = shownRows(form, open).find(({ label }) => label === 'Heat Type');
  row?.changed?.(open.records, open.services);
  expect(open.globals.mode).toBe(mode);
});

it.each([
  [false, 'Custom', ['Rated Input', 'Custom Rated Input']],
  [false, '75000', ['Rated Input']],
  [true, 'Custom', ['Rated Input']],
])('shows the rated input itself to somebody who watches: %s, "%s"', (watches, gas_input_rated_selection, rows) => {
  const open = profile({ heat_type: '80+ Furnace', fuel_type: 'Propane', gas_input_rated_selection });
  open.globals.lumetra = watches;
  expect(shownLabels(form, open).filter((label) => label.endsWith('Rated Input'))).toEqual(rows);
  const figure = shownRows(form, open).some(({ field }) => field === 'equipment.gas_input_rated');
  expect(figure).toBe(gas_input_rated_selection === 'Custom');
});
