/*
 * Checks what an answer on the system information form does to the engine, to its equipment record
 * and to the diagnostics. Each test gets a fresh engine, and `answer` plays the part of the form
 * by writing a value and then running the deed of its row. The last group swaps in an engine with
 * a full set of measurements, to see when a measured airflow is judged against a target.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { airflowPerTon } from '../../../components/gauges/view-model/airflow-per-ton';
import { ask, type FormRow, type FormServices } from '../../../components/form/form';
import { EngineAnswers, type EnginePath } from '../../../providers/engine/engine-answers';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { checkHeatingTargets } from '../../../providers/engine/pass/heating-pass';
import { takeEntries } from '../../../providers/engine/equipment/active-system';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { answerCall } from '../../../providers/engine/fixtures/service-call.fixture';
import { SYSTEM_INFORMATION_FORM } from './system-information-form';

type All = ReturnType<typeof engineInProject>;
let engine: All['engine'] | RAVAzedavo;
let unit: All['unit'];

beforeEach(() => void ({ engine, unit } = engineInProject()));

/** As the form does it: the answer first, then what the row does with it. */
function answer(field: EnginePath, value: unknown): void {
  // Built anew for each call, because `engine` is reassigned before every test and once more by
  // the nested group. Blocks and rows are then resolved against the present answers, so an earlier
  // answer can alter which rows are found.
  const answers = new EngineAnswers(engine as unknown as RAVAzedavo);
  const rows: readonly FormRow<EngineAnswers, EnginePath>[] = ask(SYSTEM_INFORMATION_FORM.blocks, answers).flatMap(
    (block) => ask(block.rows, answers),
  );
  // A row acts either on each change or when its entry is left; `changed` wins where both exist. A
  // field that is not on the form, or a row with neither deed, makes the test throw.
  const { changed, left } = rows.find((row) => row.field === field)!;
  answers.write(field, value);
  (changed ?? left)!(answers, { vars: engine.globalVars } as FormServices);
}

it.each([
  ['PSC', 0.95],
  ['ECM', 0.65],
])("a fan's motor tells its power factor: %s", (motor, factor) => {
  answer('blower_motor_type', motor);
  engine.setActiveDisplay();
  expect([engine.blower_motor_type, engine.data.power_factor_ahu]).toEqual([motor, factor]);
});

it('a fan with three phases can be measured, also after the system was loaded anew', () => {
  answer('phase_ahu', 'Three');
  engine.setActiveDisplay();
  // The one answer about the phase has to bring the voltage, the capture type and the motor along,
  // and all of them must still hold after setActiveDisplay.
  const { phase_ahu, voltage_nominal_ahu, electrical_capture_type_ahu, blower_motor_type } = engine;
  expect([phase_ahu, voltage_nominal_ahu, electrical_capture_type_ahu, blower_motor_type]).toEqual([
    'Three',
    '240',
    'Phase to Phase',
    'Three Phase',
  ]);
});

it('another voltage leaves the motor as it was chosen', () => {
  answer('blower_motor_type', 'ECM');
  answer('voltage_nominal_ahu', '240');
  expect(engine.blower_motor_type).toBe('ECM');
});

it('the target of the static pressure is also that of the furnace', () => {
  answer('targets.pressure_static_total_external', 0.7);
  checkHeatingTargets(engine);
  expect(engine.targets_heating.pressure_static_total_external).toBe(0.7);
});

it('a size counts as soon as it is chosen, however the page is closed', () => {
  // No setActiveDisplay or closing of the page comes between the answer and the check. Three tons
  // give 3 × 12,000 = 36,000 BTU/hr and 3 × 400 = 1200 CFM, and the equipment record has the size
  // as well.
  answer('tonnage_nominal', '3');
  expect([engine.capacity_nominal, engine.targets.airflow, unit.tonnage_nominal]).toEqual([36_000, 1200, '3']);
});

it("a chosen size counts at once beside the system's design airflow and rated capacity, too", () => {
  engine.airflow_rated = 1200;
  answer('tonnage_nominal', '2.5');
  // 480 CFM per ton
  expect(engine.targets.temperature_difference_evaporator).toBe(27);
  // A function, so that the ratio is read from the engine again after each answer: first for 4
  // tons, then for 2.5, with the same rated capacity.
  const ratio = () => engine.sensible_heat_ratio;
  Object.assign(engine, { airflow_rated: null, capacity_rated: 34_000 });
  answer('tonnage_nominal', '4');
  const ofFour = ratio();
  answer('tonnage_nominal', '2.5');
  expect(ratio()).toBeLessThan(Number(ofFour));
});

it('what a design airflow gave for each ton goes with it', () => {
  // The choice 'rated' only makes sense while there is a rated airflow. Entering 900 keeps it;
  // clearing the entry puts '400' in its place, in the engine and in the record.
  engine.airflow_nominal = 'rated';
  answer('airflow_rated', 900);
  expect(engine.airflow_nominal).toBe('rated');
  answer('airflow_rated', null);
  expect([engine.airflow_nominal, unit.airflow_nominal]).toEqual(['400', '400']);
});

describe('the quick tests, as first opened, at a sound system of 3 tons', () => {
  beforeEach(() => {
    // Takes the place of the engine from the outer beforeEach, which has already run. The default
    // project is set before takeEntries, so the entries are taken with that project in place.
    engine = answerCall({
      outdoor: 95,
      supplyAir: 57,
      gauges: [118, 378],
      suctionLine: 52,
      liquidLine: 103,
      airflow: 1200,
    });
    engine.globalVars.setDefaultProject();
    takeEntries(engine);
  });
  /** The flag of the measured airflow, and whether it is among the faults. */
  const judged = () => {
    // The diagnostics are read only after three passes of the calculations. An undefined flag
    // means that the airflow was not judged at all, whereas 0 means judged and found in order.
    for (let pass = 0; pass < 3; pass++) engine.runCalculations();
    const { airflow, multi_point_analysis: faults = [] } = engine.diagnostics;
    return [airflow?.target_ref, faults.some(({ type }) => type === 'high_airflow')];
  };

  it('do not judge the airflow by a size that nobody has chosen, whatever page is submitted', () => {
    expect(judged()).toEqual([undefined, false]);
    engine.setProjectFromActive();
    takeEntries(engine);
    expect(judged()).toEqual([undefined, false]);
  });

  it('do not take a design airflow for that of a single ton', () => {
    // The measured 1200 CFM equals the design airflow entered, so the flag is 0. Were 1200 read as
    // the airflow of one ton, the per-ton figure could not stay at '400'.
    answer('airflow_rated', 1200);
    takeEntries(engine);
    expect(judged()).toEqual([0, false]);
    expect(engine.diagnostics.multi_point_analysis).toEqual([]);
    expect(airflowPerTon(engine as RAVAzedavo)).toBe('400');
  });

  // The measured airflow is 1200 CFM. One ton at 400 CFM calls for 400, so it is flagged high and
  // listed as a fault; three tons call for exactly 1200, so it passes.
  it.each([
    ['1', 1, true],
    ['3', 0, false],
  ])('judge it by the size that is chosen: %s', (tons, flag, isListed) => {
    // A list that shows it as chosen already offers no way to choose it.
    expect(new EngineAnswers(engine as RAVAzedavo).read('tonnage_nominal')).toBeUndefined();
    answer('tonnage_nominal', tons);
    takeEntries(engine);
    expect(judged()).toEqual([flag, isListed]);
  });
});
