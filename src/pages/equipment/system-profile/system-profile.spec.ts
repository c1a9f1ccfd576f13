/*
 * Tests the profile form without drawing a page. profile() sets up an open project, rows are
 * looked up among those the form would show, and their text or changed functions are called
 * directly. Where the defaults matter, openProfile runs first, as it does when the form begins,
 * and some tests go on through submitForm. Records are changed in place, so each test makes its
 * own.
 */
import { expect, it } from 'vitest';
import refrigerants from '../../../assets/json/refrigerants.json';
import { UnitText } from '../../../components/entries/unit-text';
import { openProject, shownLabels, shownRows } from '../../../components/form/shown-rows.fixture';
import { ask } from '../../../components/form/form';
import { submitForm } from '../../../components/form/submit-form';
import type { EquipmentRecord, ProjectRecord, TestMode } from '../../../providers/global-vars/records';
import { GasRating } from '../../../providers/engine/formulas/gas-rating';
import { changeControlledRefrigerant } from '../../pickers/refrigerant/head-pressure';
import { openProfile } from './open-profile';
import { systemProfileForm } from './system-profile-form';

/**
 * One form serves all tests, since what differs between them lies in the records and the engine
 * that profile() returns.
 */
const form = systemProfileForm(new GasRating());
/**
 * The mode is split off because it belongs to the globals; everything else in the second argument
 * goes into the project.
 */
function profile(
  equipment: EquipmentRecord,
  { mode = 'efficiency', ...project }: ProjectRecord & { mode?: string } = {},
) {
  // 'Split' stands before the spread, so a test's own system_type replaces it.
  const open = openProject({ project, equipment: { system_type: 'Split', ...equipment } });
  open.globals.mode = mode;
  // The head pressure tests look up refrigerants by name and need their pressure curves.
  open.engine.refrigerants = refrigerants.objects as typeof open.engine.refrigerants;
  // Without this entry the charge and rating blocks would count as hidden and their rows would be
  // missing from shownRows.
  open.engine.collapsibles['cooling_profile'] = true;
  return open;
}

it('asks for no head pressure where nothing controls it', () => {
  const open = profile({ targets: { head_pressure_controls: 'None' } }, { mode: 'Refrigeration' });
  expect(shownLabels(form, open).filter((label) => /Condensing|Differential/.test(label))).toEqual([]);
});

it("shows a cold box's own condenser difference, or that of its range", () => {
  const shown = (equipment: EquipmentRecord) => {
    const open = profile(equipment, { mode: 'Refrigeration' });
    // A label may depend on the records, so ask() resolves it before the comparison.
    const row = shownRows(form, open).find(({ label }) => ask(label, open.records) === 'CTOA');
    return row?.text?.(open.records, open.services);
  };
  // 'Custom' shows the typed 18. With the range '10-12' the same 18 is still in the record but is
  // passed over for the 25 of the range.
  expect(shown({ efficiency_seasonal: 'Custom', efficiency_seasonal_custom: 18 })).toBe('18.0');
  expect(shown({ efficiency_seasonal: '10-12', efficiency_seasonal_custom: 18 })).toBe('25.0');
});

it('takes the rated rise of a furnace for a difference, also in Celsius', () => {
  const open = profile({ heat_type: '80+ Furnace', fuel_type: 'Natural Gas' });
  open.globals.units.temperature = 'C';
  const row = shownRows(form, open).find(({ label }) => label === 'Min Temp Rise');
  // A difference is scaled without the offset of 32: 20 × 1.8 = 36. Read as a temperature, 20 °C
  // would give 68.
  expect(new UnitText(open.engine, row?.kind).toInternal('20')).toBe(36);
});

it('shows the partner firm its short view, and the whole one when it asks', () => {
  const open = profile({ airflow_nominal: 400 }, { specialProjectType: 'Sarnell' });
  // Sets system_profile_toggle to 'basic', from which the short view follows.
  openProfile(open.records);
  const short = shownLabels(form, open);
  expect(short).toEqual([
    '',
    'Make',
    'Model Number',
    'Serial Number',
    'System Type',
    'Nominal Tonnage',
    'Refrigerant',
    'SEER',
    'Metering Device',
    'Heat Type',
  ]);
  // Whatever is chosen here, the choice can be taken back.
  open.records.write('equipment.system_type', 'Heat Only');
  // 'Heat Only' would hide the cooling block elsewhere, but showsCooling also lets the partner
  // firm through, so the row for the system's type remains.
  expect(shownLabels(form, open)).toEqual(short);
  open.records.write('project.sarnell.system_profile_toggle', 'advanced');
  // Compares only the labels that the advanced view adds to the short one.
  expect(shownLabels(form, open).filter((label) => !short.includes(label))).toEqual([
    'Nominal Airflow',
    'High Eff./Oversized Evap',
    'Superheat',
    'Subcooling',
    'Total Ext. Static Pres.',
    'Bldg. Leak Rate',
  ]);
});

it('holds the head pressure along the curve of the system’s own refrigerant', () => {
  const open = profile({ refrigerant: { name: 'R410A' }, targets: {} }, { mode: 'Refrigeration' });
  // The engine is put on R22 while the system holds R410A, so the pressures below come out right
  // only if they follow the system's refrigerant and not the active one.
  open.engine.refrigerant = open.engine.refrigerants.find(({ name }) => name === 'R22')!;
  // Does what an entry in the form does: it writes the value and then calls the row's changed
  // function. The row is looked up after the write, because the new value may decide which rows
  // are shown.
  const change = (field: string, value: unknown) => {
    open.records.write(`equipment.targets.${field}` as never, value);
    const row = shownRows(form, open).find((row) => row.field === `equipment.targets.${field}`);
    row?.changed?.(open.records, open.services);
  };
  const targets = () => open.records.equipment.targets!;
  change('head_pressure_controls', 'Fan Cycling');
  // The range begins as 90 to 105 °F. For R410A that is 274.9 to 341.4 psig, which makes a
  // difference of 66.5 psi or 15 °F.
  expect(targets().head_pressure_controls_min_pressure).toBeCloseTo(274.9, 0);
  expect(targets().head_pressure_controls_pressure_differential).toBeCloseTo(66.5, 0);
  expect(targets().head_pressure_controls_temperature_differential).toBeCloseTo(15, 1);
  change('head_pressure_controls_pressure_differential', 50);
  // The cut-in follows from the lower end and the new difference: 274.9 + 50 = 324.9.
  expect(targets().head_pressure_controls_pressure_cutin).toBeCloseTo(324.9, 0);
  change('head_pressure_controls_min_pressure', 318);
  // Works from pressure back to temperature: R410A at 318 psig condenses at about 100 °F.
  expect(targets().head_pressure_controls_min_temp).toBeCloseTo(100, 0);
  const range = targets().head_pressure_controls_temperature_differential;
  // The spread copies the equipment but shares its targets object, so the changes made here show
  // up in the record that targets() reads.
  changeControlledRefrigerant(open.engine, { ...open.records.equipment, refrigerant: { name: 'R134a' } });
  // The temperatures are kept and the pressures worked out anew: at the same 100 °F, R134a stands
  // at about 124 psig. A precision of -1 allows a deviation of less than 5.
  expect(targets().head_pressure_controls_pressure_cutoff).toBeCloseTo(124, -1);
  expect(targets().head_pressure_controls_temperature_differential).toBeCloseTo(Number(range), 0);
});

it('holds the head pressure on a cold day, as soon as a control has been chosen', () => {
  const open = profile({ refrigerant: { name: 'R410A' } }, { mode: 'Refrigeration' });
  const { engine, records, services } = open;
  // profile() sets the mode in the globals only, so the engine is given its mode and refrigerant
  // here.
  engine.mode = 'Refrigeration';
  engine.makeRefrigerantActive('R410A');
  records.write('equipment.targets.head_pressure_controls', 'Fan Cycling');
  // This call fills in the range that belongs to the control. The test fails here if the row isn't
  // shown.
  shownRows(form, open).find(({ field }) => field === 'equipment.targets.head_pressure_controls')!.changed!(
    records,
    services,
  );
  // Runs the target pass for one outdoor temperature and returns the condenser pressure it aims
  // at.
  const target = (outdoor: number): number => {
    engine.data.temperature_outdoor_dry_bulb = outdoor;
    engine.runTargetCalculations();
    return Number(engine.targets.pressure_condenser);
  };
  // Between 274.9 psig at 90 °F and 341.4 at 105 °F; on a warmer day that of 20 °F above the air.
  expect(target(45)).toBeCloseTo(308.2, 0);
  // 75 + 20 = 95 °F lies within the range, so the pressure at 95 °F is expected. At 45 °F the sum
  // of 65 falls below the range, and the figure above is its middle: (274.9 + 341.4) / 2 = 308.15.
  expect(target(75)).toBeCloseTo(295.9, 0);
});

it('leaves a profile that was only looked at as it was', () => {
  // The superheat of 0 counts as not set, so opening replaces it with 10. At 7.5 tons the system
  // is above the limit of 6 and gets the valve.
  const equipment = { tonnage_nominal: '7.5', targets: { superheat_non_fixed: 0 } };
  const { records } = profile(equipment, { specialProjectType: 'Sarnell', sarnell: { baselined: true } });
  // Comparing the text also catches fields that were added and not taken away again.
  const before = JSON.stringify([records.project, records.equipment]);
  const undo = openProfile(records);
  expect(records.equipment).toMatchObject({ metering_device: 'TXV', outdoor_dry_bulb_rated: 95, lbsTotal: 0 });
  expect(records.equipment.targets).toMatchObject({ superheat_non_fixed: 10, pressure_static_total_external: 0.5 });
  // Nothing has changed since opening, so the added fields are deleted and the old values, the
  // superheat of 0 among them, come back.
  undo();
  expect(JSON.stringify([records.project, records.equipment])).toBe(before);

  const edited = openProfile(records);
  records.equipment.epr = '5';
  // The edit makes the records differ from what was noted at opening, so the undo returns early
  // and the filled-in targets stay.
  edited();
  expect(records.equipment.targets).toMatchObject({ superheat_non_fixed: 10 });
});

it('judges by the new profile at once, and tells the partner firm’s steps', async () => {
  const system: EquipmentRecord = {
    system_type: 'Package',
    tonnage_nominal: '7',
    efficiency_seasonal: '17+',
    heat_type: 'Electric Strip',
    refrigerant: { name: 'R22' },
    airflow_nominal: '450',
    evaporator_high_efficiency: true,
    targets: { superheat_non_fixed: 11, subcooling_non_fixed: 12, pressure_static_total_external: 0.6 },
  };
  const open = profile(system, { specialProjectType: 'Sarnell' });
  // Adds the metering device, which the system above leaves out: 7 tons are at least 6, hence
  // 'TXV'. The three targets are already set and are kept.
  openProfile(open.records);
  await submitForm(form, open.records, open.services);
  // The engine holds the new tonnage without the project being opened again, because
  // setActiveDisplay is among the submit steps.
  expect(open.engine.tonnage_nominal).toBe('7');
  expect(open.records.project).toMatchObject({
    system_profile_submitted: true,
    sarnell: {
      system_type: 'Package',
      nominal_tonnage: '7',
      metering_device: 'TXV',
      seer: '17+',
      heating_type: 'Electric Strip',
      refrigerant: 'R22',
      nominal_airflow: '450',
      high_eff_evap: true,
      target_superheat: '11.0',
      target_subcool: '12.0',
      target_tesp: '0.60',
      profile_submitted: true,
    },
  });
});

it('tells the partner firm nothing of a target that was emptied', async () => {
  const open = profile({}, { specialProjectType: 'Sarnell' });
  openProfile(open.records);
  // Emptied after opening, so the default of 10 isn't filled in a second time. The superheat keeps
  // its own and goes over as '10.0'.
  open.records.write('equipment.targets.subcooling_non_fixed', '');
  await submitForm(form, open.records, open.services);
  expect(open.records.project.sarnell).toMatchObject({ target_superheat: '10.0', target_subcool: '' });
});

// The two cases lie on either side of the limit: 6 tons already count as large.
it.each([
  ['5', 'Piston', false],
  ['6', 'TXV', true],
])('a system of %s tons is metered by a %s, and fitted out anew: %s', (tons, device, require_retrofit) => {
  const open = profile({}, { specialProjectType: 'Sarnell' });
  const { records } = open;
  // There is no tonnage yet, so opening leaves the metering device alone; what is expected below
  // comes from the row's changed function.
  openProfile(records);
  records.write('equipment.tonnage_nominal', tons);
  const row = shownRows(form, open).find(({ field }) => field === 'equipment.tonnage_nominal');
  row?.changed?.(records, open.services);
  expect(records.equipment.metering_device).toBe(device);
  expect(records.project.sarnell).toMatchObject({ require_retrofit });
});

// The type 'efficiency' names the test itself, so the heat pump doesn't change it. An empty type
// leaves the mode to the equipment, but only in the active project.
it.each([
  [true, '', 'Heat Pump'],
  [true, 'efficiency', 'efficiency'],
  [false, '', 'efficiency'],
])('a heat pump changes the test only where it is under test (%s) and "%s" names none', (active, type, mode) => {
  const open = profile({ heat_type: 'Heat Pump' }, { specialProjectType: type });
  // With the quick tests active, the edited project isn't the one under test.
  if (!active) open.globals.activeProject = 'staging';
  const row = shownRows(form, open).find(({ label }) => label === 'Heat Type');
  row?.changed?.(open.records, open.services);
  expect(open.globals.mode).toBe(mode);
});

// An air conditioner's mode gives way to 'Heat Pump' unless the split of 18 °F shows that the
// system is cooling. A missing, negative or small split doesn't show that. The two nist modes
// stay, and a furnace's mode changes despite the 18.
it.each<[TestMode, split: number | undefined, TestMode]>([
  ['efficiency', undefined, 'Heat Pump'],
  ['efficiency', -25, 'Heat Pump'],
  ['efficiency', 4, 'Heat Pump'],
  ['efficiency', 18, 'efficiency'],
  ['nist-efficiency', 18, 'nist-efficiency'],
  ['nist-efficiency-hp', undefined, 'nist-efficiency-hp'],
  ['Gas Furnace', 18, 'Heat Pump'],
])('in the mode "%s", a heat pump with a split of %s °F is tested in the mode "%s"', (mode, split, expected) => {
  const open = profile({ heat_type: 'Heat Pump' }, { mode });
  // Sets the mode back in both places before each run, since the first run may have changed it.
  const change = () => {
    Object.assign(open.engine, { mode });
    open.globals.mode = mode;
    const row = shownRows(form, open).find(({ label }) => label === 'Heat Type');
    row?.changed?.(open.records, open.services);
    return [open.engine.mode, open.globals.mode];
  };
  open.engine.data.temperature_split = split;
  expect(change()).toEqual([expected, expected]);
  // The instruments have been packed since the test.
  const { project } = open.records;
  // The live readings are emptied next, so the second run has to find the split in the saved
  // snapshot and must come to the same mode.
  project.tests = [{ type: 'A/C System Snapshot', testInfo: { data: { temperature_split: split } } }];
  open.engine.data = {};
  expect(change()).toEqual([expected, expected]);
});

it.each([
  [false, 'Custom', ['Rated Input', 'Custom Rated Input']],
  [false, '75000', ['Rated Input']],
  [true, 'Custom', ['Rated Input']],
])('shows the rated input itself while others are watched: %s, "%s"', (watches, gas_input_rated_selection, rows) => {
  const open = profile({ heat_type: '80+ Furnace', fuel_type: 'Propane', gas_input_rated_selection });
  open.globals.lumetra = watches;
  // The ending also matches 'Custom Rated Input', so both rows are caught by one filter.
  expect(shownLabels(form, open).filter((label) => label.endsWith('Rated Input'))).toEqual(rows);
  const figure = shownRows(form, open).some(({ field }) => field === 'equipment.gas_input_rated');
  // The field for the figure is shown only for 'Custom'. While others are watched, the single row
  // left is therefore the figure itself and not the selection.
  expect(figure).toBe(gas_input_rated_selection === 'Custom');
});
