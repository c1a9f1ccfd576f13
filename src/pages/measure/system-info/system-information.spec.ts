import { beforeEach, expect, it } from 'vitest';
import { ask, type FormRow, type FormServices } from '../../../components/form/form';
import { EngineAnswers, type EnginePath } from '../../../providers/engine/engine-answers';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { checkHeatingTargets } from '../../../providers/engine/pass/heating-pass';
import { engineInProject } from '../../../providers/engine/fixtures/records.fixture';
import { SYSTEM_INFORMATION_FORM } from './system-information-form';

type All = ReturnType<typeof engineInProject>;
let engine: All['engine'];
let unit: All['unit'];

beforeEach(() => void ({ engine, unit } = engineInProject()));

/** As the form does it: the answer first, then what the row does with it. */
function answer(field: EnginePath, value: unknown): void {
  const answers = new EngineAnswers(engine as unknown as RAVAzedavo);
  const rows: readonly FormRow<EngineAnswers, EnginePath>[] = ask(SYSTEM_INFORMATION_FORM.blocks, answers).flatMap(
    (block) => ask(block.rows, answers),
  );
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

it('what a design airflow gave for each ton goes with it', () => {
  engine.airflow_nominal = 'rated';
  answer('airflow_rated', 900);
  expect(engine.airflow_nominal).toBe('rated');
  answer('airflow_rated', null);
  expect([engine.airflow_nominal, unit.airflow_nominal]).toEqual(['400', '400']);
});
