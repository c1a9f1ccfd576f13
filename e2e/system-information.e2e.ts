/*
 * Checks that what is entered about a system ends up in its record. The first test fills the long
 * form from the tables below, stores, opens the app again and compares the result with two more
 * tables, one for the equipment and one for the project. The input tables go by the labels on
 * screen and the expected ones by field names, so a new row needs an entry on both sides. The
 * second test leaves a shorter profile without submitting it and checks that the engine does not
 * overwrite it.
 */
import type {} from '../src/main.local';
import { expect, test } from './app';

/** By the rows of the page, from top to bottom; those that are picked on a page of their own come first. */
const PICKED = { Refrigerant: 'R22', 'Nominal Airflow': '450 SCFM', SEER: '10-12 SEER', 'Metering Device': 'EXV' };

const TYPED = {
  'Design Airflow': 1150,
  'Superheat Target': 11,
  'Subcooling Target': 9,
  'TESP Target': 0.6,
  Outdoor: 96,
  'Return Dry Bulb': 81,
  'Return Wet Bulb': 68,
  'Rated Capacity': 35000,
  'Rated Sensible': 26000,
  'Rated Latent': 9000,
  'Rated SHR': 0.74,
  'Line Set Equiv Length': 40,
  'Line Set Lift': 12,
  Efficiency: 90,
  Input: 100000,
  Output: 90000,
};

/**
 * Labels, not stored values: "460/480" is picked here and `480` is expected in the record.
 */
const CHOSEN = {
  'Nominal Tonnage': '3',
  'Condensing Unit Phase': 'Three',
  'Condensing Unit Voltage': '460/480',
  'Air Handler Phase': 'Three',
  'Air Handler Voltage': '208',
  'Blower Motor Type': 'Three Phase',
  'Line Set Location': 'Basement',
  'Liquid Line Diameter': '1/2',
  'Suction Line Diameter': '1-1/8',
  // Last, since the line set belongs to a split system.
  'System Type': 'Package',
};

/**
 * These are opened before anything else is tapped or typed, since the fields inside them cannot be
 * reached while they are closed.
 */
const SECTIONS = [
  'New or Existing',
  'Exemptions',
  'Electrical',
  'Extended Performance Ratings',
  'Installation Information',
];

/**
 * Tapped in this order, with "Furnace" ahead of "New Furnace".
 */
const TAPPED = ['Custom Extended', 'Furnace', 'New Furnace', 'Existing Condenser', 'New Coil', 'Existing Ducts'];

const EXEMPTIONS = [
  'No cooling system present or inoperable',
  'Asbestos',
  'Less than 40 linear feet unconditioned space',
  'New but non accessible',
];

/**
 * Units are dropped on the way into the record: "450 SCFM" becomes `450` and "10-12 SEER" becomes
 * `10-12`. Typed entries are expected as numbers, picked ones as strings.
 */
const RECORDED = {
  system_type: 'Package',
  tonnage_nominal: '3',
  refrigerant: { name: 'R22' },
  airflow_nominal: '450',
  airflow_rated: 1150,
  efficiency_seasonal: '10-12',
  metering_device: 'EXV',
  evaporator_high_efficiency: true,
  targets: { superheat_non_fixed: 11, subcooling_non_fixed: 9, pressure_static_total_external: 0.6 },
  phase: 'Three',
  voltage_nominal: '480',
  phase_ahu: 'Three',
  voltage_nominal_ahu: '208',
  blower_motor_type: 'Three Phase',
  extended_performance_conditions: 'Custom',
  outdoor_dry_bulb_rated: 96,
  temperature_entering_dry_bulb_rated: 81,
  temperature_entering_wet_bulb_rated: 68,
  capacity_rated: 35000,
  capacity_sensible_rated: 26000,
  capacity_latent_rated: 9000,
  sensible_heat_ratio_rated: 0.74,
  line_set_length: 40,
  line_set_lift: 12,
  line_set_location: 'Basement',
  line_set_liquid_line_diameter: '1/2',
  line_set_suction_line_diameter: '1-1/8',
};

/**
 * These answers are kept with the project, in `title24_system_information`, and not with the
 * equipment.
 */
const FACTS = {
  furnace_or_heat_pump: 'furnace',
  furnace_new_or_existing: 'new',
  furnace_efficiency: 90,
  furnace_input: 100000,
  furnace_output: 90000,
  condenser_new_or_existing: 'existing',
  coil_new_or_existing: 'new',
  ducts_new_or_existing: 'existing',
  no_cooling_system_present: true,
  asbestos: true,
  less_than_40_feet_unconditioned: true,
  new_but_non_accessible: true,
};

test('whatever is entered about a system stands in its record after a restart', async ({ app, page }) => {
  await app.start();
  // The system of the quick tests begins anew with every start.
  await page.evaluate(() => {
    if (!window.zelvora) throw new Error('The local build offers its state.');
    const { vars, engine } = window.zelvora;
    vars.projects['job'] = { name: 'Job', equipmentKey: 'unit' };
    // A copy, so that the new unit does not share its object with the system it is taken from.
    vars.equipment['unit'] = { ...vars.equipmentOf() };
    engine.activateProject('job');
    vars.mode = 'title24';
  });

  const footer = await page.locator('#checklistRecord').boundingBox();
  if (!footer) throw new Error('The measuring screen has a footer.');
  // Pulls the footer up by 150 pixels, from 30 below its upper edge to 120 above it, to bring
  // "System Information" into reach.
  await page.mouse.move(footer.x + 20, footer.y + 30);
  await page.mouse.down();
  await page.mouse.move(footer.x + 20, footer.y - 120, { steps: 5 });
  await page.mouse.up();
  await page.getByRole('button', { name: 'System Information' }).click();

  const form = page.locator('page-system-information');
  for (const [row, choice] of Object.entries(PICKED)) {
    await form.getByRole('button', { name: row }).click();
    await page.locator('ion-modal').getByRole('button', { name: choice }).first().click();
    // Only the first word is compared, such as "450" of "450 SCFM". Waiting for it also makes sure
    // that the choice has arrived before the next row is opened.
    await expect(form.getByRole('button', { name: row })).toContainText(choice.split(' ')[0]);
  }
  await form.getByRole('switch').click();
  for (const section of SECTIONS) await form.getByRole('button', { name: section }).click();
  for (const name of TAPPED) await form.getByRole('radio', { name, exact: true }).click();
  for (const name of EXEMPTIONS) await form.getByRole('checkbox', { name }).check();
  for (const [row, value] of Object.entries(TYPED)) await form.getByLabel(row, { exact: true }).fill(String(value));
  for (const [row, label] of Object.entries(CHOSEN))
    await form.getByLabel(row, { exact: true }).selectOption({ label });
  await form.getByRole('button', { name: 'Submit' }).first().click();
  await expect(form).toHaveCount(0);

  // Stores at once and waits for it, because opening the app anew drops whatever is only in
  // memory.
  await page.evaluate(() => window.zelvora?.vars.storeProjectStructure());
  await app.open();
  await page.waitForFunction(() => window.zelvora?.vars.equipment['unit']);
  const stored = await page.evaluate(() => {
    const { projects, equipment } = window.zelvora!.vars;
    return { unit: equipment['unit'], facts: projects['job'].title24_system_information };
  });
  // Fields beyond those in the tables are allowed; those listed must match in value and type.
  expect(stored).toMatchObject({ unit: RECORDED, facts: FACTS });
});

test('a profile that is left without "Submit" counts, and the wiring stays empty until it is chosen', async ({
  app,
  page,
}) => {
  await app.start();
  await page.getByRole('tab', { name: 'Project' }).click();
  await page.locator('page-test-modes').getByRole('button', { name: 'A/C' }).first().click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await page.locator('page-special-tests').getByRole('button', { name: 'Equipment Information' }).click();
  await page.locator('page-equipment').getByRole('button', { name: 'System Profile' }).click();
  const profile = page.locator('page-system-profile');
  // An answer hides a row above its entry only once the entry is left: nothing moves while the technician types.
  const nominal = profile.getByRole('button', { name: 'Nominal Airflow' });
  await profile.getByLabel('Design Airflow').fill('900');
  // The entry reaches the record while the cursor is still in its field. Waiting for that makes
  // the next check meaningful: the row is still there although the answer is already known.
  await page.waitForFunction(() => window.zelvora?.vars.equipmentOf()?.airflow_rated);
  await expect(nominal).toBeVisible();
  // Leaving the field is what lets the row go.
  await profile.getByLabel('Design Airflow').blur();
  await expect(nominal).toHaveCount(0);
  const tonnage = profile.getByLabel('Nominal Tonnage');
  await tonnage.selectOption('2.5');
  // The profile is left by way of another tab, with no "Submit", just after the tonnage was
  // chosen.
  await page.getByRole('tab', { name: 'Home' }).click();

  // When a page over the measuring screen closes, the engine writes its system into the record.
  await page.getByRole('button', { name: 'Outdoor unit' }).click();
  await page.getByRole('button', { name: 'Outdoor Measurements' }).click();
  const readings = page.locator('page-outdoor-measurements');
  await readings.getByRole('button', { name: 'Submit' }).first().click();
  await expect(readings).toHaveCount(0);
  const system = await page.evaluate(() => ({ ...window.zelvora?.vars.equipmentOf() }));
  // The engine's write must carry the tonnage chosen in the profile and not put an older one back.
  expect(system.tonnage_nominal).toBe('2.5');
  // A missing field counts as not chosen, like an empty one. The second argument names the field
  // if the check fails.
  for (const field of ['phase', 'voltage_nominal', 'phase_ahu', 'blower_motor_type'] as const)
    expect(system[field] ?? '', field).toBe('');
});
