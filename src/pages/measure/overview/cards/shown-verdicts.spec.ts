/*
 * Checks that four accounts of one quantity agree: the finding in the list, the verdict on the
 * card, the colour under the needle and the words for a screen reader. `engineWith` builds a
 * calculated engine from a set of readings, and `saidOf` collects the four accounts from it. Later
 * tests cover the bands that are saved with a test and those used to judge it again, and a
 * quantity that must stay unjudged. Each case builds its own engine, so no state passes between
 * them.
 */
import { expect, it } from 'vitest';
import { bottomCellsView } from '../../../../components/gauges/view-model/bottom-cells';
import { createEngine } from '../../../../providers/engine/create-engine';
import type { Data } from '../../../../providers/engine/state/families';
import type { DataKey } from '../../../../providers/engine/state/keys';
import { isJudged, targetsToSave } from '../../../../providers/engine/targets/judged';
import { targetsToJudge } from '../../../../providers/engine/targets/wider-bands';
import { cardLines } from '../modal/card-lines';
import { detailCard } from './detail-card';

/** An R410A system of three tons with a valve. °F, psig and % */
const SUMMER: Data = {
  pressure_evaporator: 130,
  pressure_condenser: 363,
  temperature_suction_line_condenser: 55,
  temperature_liquid_line: 97,
  temperature_outdoor_dry_bulb: 88,
  temperature_entering_dry_bulb: 75,
  relative_humidity_entering: 66,
  temperature_leaving_dry_bulb: 59,
  relative_humidity_leaving: 92,
};
/**
 * The outdoor temperature of 47 is more than a reading: `engineWith` recognises heating by it, so
 * variants have to keep it.
 */
const WINTER: Data = {
  pressure_evaporator: 103,
  pressure_condenser: 355,
  temperature_suction_line_condenser: 42,
  temperature_liquid_line: 95,
  temperature_outdoor_dry_bulb: 47,
  temperature_entering_dry_bulb: 70,
  relative_humidity_entering: 38,
  temperature_leaving_dry_bulb: 97,
  relative_humidity_leaving: 16,
};

function engineWith(readings: Data, device = 'TXV') {
  const { engine, globals } = createEngine();
  // Missing or null pressures choose the heating mode that works without gauges.
  const heating = readings.pressure_condenser ? 'Heat Pump' : 'nist-efficiency-hp';
  // Every other outdoor temperature means cooling. Engine and globals must get the same mode,
  // since the cards read both: `explain` the engine's, the list title that of the globals.
  engine.mode = globals.mode = readings.temperature_outdoor_dry_bulb === 47 ? heating : 'efficiency';
  engine.tonnage_nominal = 3;
  engine.metering_device = device;
  engine.makeRefrigerantActive('R410A');
  engine.makeAirflowActive('400');
  engine.makeSEERActive('13-16');
  engine.electrical_capture_type = engine.electrical_capture_type_ahu = 'Power';
  // Laid over the engine's own data after the system is set up and before the first pass. A null
  // in the readings overwrites too, which is how a case takes its gauges away.
  Object.assign(engine.data, readings);
  // What the tests see is the state after the third pass, not the first.
  for (let pass = 0; pass < 3; pass++) engine.runCalculations();
  return engine;
}

/** What the list of small findings, the card, the colour under the needle and a screen reader say of a quantity. */
function saidOf(readings: Data, quantity: DataKey, view: string, device?: string) {
  const engine = engineWith(readings, device);
  // The view has to be set before the points are updated, because the cell is then looked up by
  // the quantity each position displays.
  engine.activeBottomView = view as typeof engine.activeBottomView;
  engine.updatePoints();
  const cell = bottomCellsView(engine).find(({ position }) => engine.activeDisplayFactors[position].value === quantity);
  // Fails with a clear message when a view no longer shows the quantity, and narrows the cell to a
  // dial for the lines below.
  if (cell?.kind !== 'dial') throw new Error(`${view} has no dial of ${quantity}`);
  // An angle of -130 falls in the first third, -90 in the middle and -50 in the last. An angle
  // exactly on a border counts as the middle.
  const { angle } = cell.needle;
  const addresses = { trainingURL: '', weatherAttributionURL: '' };
  // A quantity without a finding gives undefined, which the tables expect for a sound system. The
  // screen reader's verdict is the last part of a list separated by commas.
  return {
    finding: engine.diagnostics.single_point_analysis?.find(({ type }) => type === quantity)?.title,
    card: cardLines(detailCard(engine, cell.position, view, addresses).link, String).verdict,
    // The thirds of the scale meet at these angles.
    colour: cell.bands[angle < -121.75 ? 0 : angle > -58.35 ? 2 : 1],
    read: cell.says.split(', ').at(-1),
  };
}

const GOOD = 'var(--zv-ideal)';
const YELLOW = '#f7db0c';
/**
 * Only the supply air differs from `WINTER`: it is 86 instead of 97, so the air warms by 16
 * degrees instead of 27.
 */
const WEAK: Data = { ...WINTER, temperature_leaving_dry_bulb: 86 };
/**
 * The blower's power comes to 336 and goes with the airflow of 1200 that the cases add; the two
 * should be changed together.
 */
const POWER: Data = { power_ahu: 0.28 * 1200, power_condenser: 1300 };

// Each entry gives a name, the readings, the quantity and its view, and then the expected finding,
// card verdict and colour. The expected words for the screen reader are not listed but follow from
// the colour.
it.each<[string, Data, DataKey, string, finding: string | undefined, card: string | undefined, colour: string]>([
  ['a sound heat pump', WINTER, 'capacity_total', 'performance', undefined, 'inside', GOOD],
  ['a sound heat pump', WINTER, 'capacity_sensible', 'performance', undefined, 'inside', GOOD],
  [
    'more heat than expected',
    { ...WINTER, airflow: 1500 },
    'capacity_sensible',
    'performance',
    undefined,
    'inside',
    GOOD,
  ],
  // The needle rests below its scale.
  ['a weak heat pump', WEAK, 'capacity_total', 'performance', 'Total Capacity Low', 'below', YELLOW],
  ['a weak heat pump', WEAK, 'capacity_sensible', 'performance', 'Sensible Capacity Low', 'below', YELLOW],
  ['a humid house', SUMMER, 'pressure_condenser', 'charge_airflow', undefined, 'inside', GOOD],
  [
    'a humid house and a low charge',
    { ...SUMMER, pressure_condenser: 300 },
    'pressure_condenser',
    'charge_airflow',
    'Head Pressure Low',
    'below',
    'var(--zv-low)',
  ],
  [
    'a new blower',
    { ...SUMMER, ...POWER, airflow: 1200 },
    'power_fan_draw_ahu',
    'performance2',
    undefined,
    'inside',
    GOOD,
  ],
  ['little power', { ...SUMMER, ...POWER, airflow: 1200 }, 'efficiency', 'performance2', undefined, undefined, GOOD],
  ['little power in winter', { ...WINTER, ...POWER, airflow: 1200 }, 'cop', 'performance2', undefined, 'inside', GOOD],
])('list, card and needle agree on %s: %s', (_, readings, quantity, view, finding, card, colour) => {
  // Any colour but the good one is read as below target, so this table can hold only sound and low
  // cases. The high ones are in the table for the liquid line.
  const read = colour === GOOD ? 'on target' : 'below target';
  expect(saidOf(readings, quantity, view)).toEqual({ finding, card, colour, read });
});

/** Less subcooled than its target asks for, but its head pressure and its subcooling are right. */
const WARM_LIQUID: Data = {
  ...WINTER,
  pressure_evaporator: 107,
  pressure_condenser: 337,
  temperature_suction_line_condenser: 45,
  temperature_liquid_line: 93.5,
  temperature_leaving_dry_bulb: 97.5,
};
/**
 * Null replaces the pressures of the set it is spread over, so it must come after that set. It
 * also moves `engineWith` to the heating mode without gauges.
 */
const WITHOUT_GAUGES: Data = { pressure_evaporator: null, pressure_condenser: null };
/**
 * The liquid is 12.5 degrees warmer than in the set above, 106 instead of 93.5, and everything
 * else stays the same.
 */
const WARMER: Data = { ...WARM_LIQUID, temperature_liquid_line: 106 };

// The quantity follows the fourth cell of the outdoor view: with gauges or a valve it is the
// liquid line, with a piston and no gauges the approach. Asking for the other one would make
// `saidOf` throw.
it.each<[string, string, Data, DataKey, finding: string | undefined]>([
  ['a piston', 'Piston', WARM_LIQUID, 'temperature_liquid_line', undefined],
  [
    'a valve and a warm condenser',
    'TXV',
    { ...WINTER, pressure_condenser: 378, temperature_liquid_line: 103 },
    'temperature_liquid_line',
    undefined,
  ],
  [
    'a valve and a cool condenser',
    'TXV',
    { ...WINTER, pressure_condenser: 300, temperature_liquid_line: 85 },
    'temperature_liquid_line',
    undefined,
  ],
  ['a piston and no gauges', 'Piston', { ...WARM_LIQUID, ...WITHOUT_GAUGES }, 'approach', undefined],
  ['hardly any subcooling', 'Piston', WARMER, 'temperature_liquid_line', 'Liquid Line Temperature High'],
  ['the same without gauges', 'Piston', { ...WARMER, ...WITHOUT_GAUGES }, 'approach', 'Approach High'],
])(
  'list, card and needle agree on the liquid of a heat pump that heats with %s',
  (_, device, readings, key, finding) => {
    // The finding alone decides the other three: with one they all say "above", without one they
    // all say the value is right.
    expect(saidOf(readings, key, 'outdoor', device)).toEqual(
      finding
        ? { finding, card: 'above', colour: 'var(--zv-high)', read: 'above target' }
        : { finding, card: 'inside', colour: GOOD, read: 'on target' },
    );
    // Looks past the cell on the screen. The liquid line and the approach must both be reported or
    // both be left out, hence two findings or none; the default covers an analysis that is absent.
    const { single_point_analysis: findings = [] } = engineWith(readings, device).diagnostics;
    const ofLiquid = findings.filter(({ type }) => type === 'temperature_liquid_line' || type === 'approach');
    expect(ofLiquid).toHaveLength(finding ? 2 : 0);
  },
);

it('a test is saved with the band that was shown, and judged anew by that of the diagnosis', () => {
  const engine = engineWith(SUMMER);
  const saved = targetsToSave(engine);
  // The saved band holds a distance, so the lower limit is the target minus that distance.
  const lowest = Number(saved.pressure_condenser) - Number(saved.pressure_condenser_ideal_low);
  expect(lowest).toBeLessThan(363);
  // The diagnosis puts the same pressure of 363 on the low side, though it lies above the lower
  // limit that was shown.
  expect(engine.diagnostics.pressure_condenser?.target_ref).toBe(-1);
  // Judging again has to bring back the engine's own distance in place of the saved one, or a
  // later look would be milder than the diagnosis.
  expect(targetsToJudge(engine, saved).pressure_condenser_ideal_low).toBe(engine.targets.pressure_condenser_ideal_low);
});

it('so is the liquid line of a heat pump that heats', () => {
  const engine = engineWith(WARM_LIQUID, 'Piston');
  const saved = targetsToSave(engine);
  // The upper limit is the target plus the distance, and the liquid at 93.5 lies below it, as it
  // did on the card.
  expect(Number(saved.temperature_liquid_line) + Number(saved.temperature_liquid_line_ideal_high)).toBeGreaterThan(
    93.5,
  );
  // Both upper distances return to 5, the approach with the liquid line, so that the pair is
  // judged alike.
  expect(targetsToJudge(engine, saved)).toMatchObject({
    temperature_liquid_line_ideal_high: 5,
    approach_ideal_high: 5,
  });
});

it.each([
  ['measures', false],
  ['watches', true],
])('whoever %s a mini-split that cools sees its thin line unjudged', (_, lumetra) => {
  // Built without `engineWith`, and no calculation is run: the answer has to follow from the
  // system type, the mode and the readings alone.
  const { engine, globals } = createEngine();
  globals.lumetra = lumetra;
  // The equipment record names the mini-split in both cases, so the watching case must find the
  // type there while the engine itself says "Split".
  Object.assign(globals.equipmentOf()!, { system_type: 'Mini-split' });
  // A live stream has the type only in the system's record.
  engine.system_type = lumetra ? 'Split' : 'Mini-split';
  // Replaces the whole data object, so no other reading can take part in the answer.
  engine.data = { temperature_outdoor_dry_bulb: 88, temperature_entering_dry_bulb: 75, temperature_liquid_line: 49 };
  expect(isJudged(engine, 'temperature_liquid_line')).toBe(false);
});
