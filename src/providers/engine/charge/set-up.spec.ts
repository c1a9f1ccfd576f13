/*
 * Drives a simulated charge through the engine and checks the steps shown, the wording of
 * refrigerant amounts and what remains in the project at the end. simulatedCharge supplies the
 * engine, its globals and the functions or lists that reveal what the user sees; its argument maps
 * a dialog's title to the choice made there. Plain step changes are read right after the call,
 * while results that wait for a prompt, a dialog or the store are polled with vi.waitFor.
 */
import { describe, expect, it, vi } from 'vitest';
import type { ProjectRecord } from '../../global-vars/records';
import { chargeAmount } from '../formulas/charge-amount';
import { simulatedCharge } from '../fixtures/charge.fixture';
import type { ChargeAnswer } from './set-up-steps';

describe('the questions of the guided charge', () => {
  // Each answer is paired with the step shown after it, starting from step 0. 'edit' stays on its
  // step, the piston jumps from 2 to 4 and back again, and going back from 0 stays at 0.
  it.each<[string, string, boolean, (ChargeAnswer | 'back')[], number[]]>([
    [
      'TXV by subcooling',
      'TXV',
      false,
      ['confirm', 'edit', 'confirm', 'confirm', 'yes', 'confirm'],
      [1, 1, 2, 3, 36, 4],
    ],
    ['TXV by approach', 'TXV', true, ['confirm', 'confirm', 'confirm', 'no', 'skip', 'back'], [1, 2, 3, 43, 4, 36]],
    [
      'a piston',
      'Piston',
      false,
      ['confirm', 'confirm', 'confirm', 'back', 'back', 'back', 'back'],
      [1, 2, 4, 2, 1, 0, 0],
    ],
  ])('follow %s', (_name, metering_device, showChargeAirflowApproach, answers, steps) => {
    const { engine, shown } = simulatedCharge();
    Object.assign(engine, { metering_device, showChargeAirflowApproach });
    const went = answers.map((answer) => {
      if (answer === 'back') engine.calculateChargeAirflowStep('cancel', true);
      else engine.calculateChargeAirflowStep(answer);
      // Read without waiting, so these answers must change the step before the call returns.
      return shown()[0];
    });
    expect(went).toEqual(steps);
  });

  // Only a system that isn't filled yet gets a first charge. Of a 6 lb nameplate, 80 % is 76.8 oz,
  // shown as 4 lbs and 12.8 oz; without a nameplate the text names the percentage instead. An
  // airflow that is no number keeps step 9.
  it.each([
    { filled: 'no', motor: 'psc', nameplate: 6, then: [10, 'Add 4lbs, 12.8oz refrigerant to liquid line'] },
    { filled: 'no', motor: 'ecm', nameplate: '', then: [10, 'Add 80% nameplate charge refrigerant to liquid line'] },
    { filled: 'yes', motor: 'ecm', nameplate: 6, then: [11, 'Start the system'] },
    {
      filled: 'no',
      motor: 'ecm',
      typed: 'x',
      then: [9, 'Blower motor type'],
      told: ['Invalid entry: Please try again'],
    },
  ] as const)('set up a $motor blower', async ({ filled, motor, then, ...others }) => {
    const { engine, unit, shown, told } = simulatedCharge({ 'Choose Blower Speed': 'Medium Low' });
    // The rows have different keys, so the cast gives them one type, and the defaults fill in what
    // a row leaves out.
    const {
      typed = '1200',
      nameplate = '',
      told: expected = [],
    } = { typed: undefined, ...others } as {
      typed?: string;
      nameplate?: number | string;
      told?: string[];
    };
    engine.entryPrompt = { ask: async () => ({ cfm: typed }) };
    unit['lbsFactoryCharge'] = nameplate;
    engine.charge_airflow_procedure[5].result = filled;
    engine.charge_airflow_current_step = 9;
    engine.calculateChargeAirflowStep(motor);
    // Both values are compared together because the invalid entry ends on the step where it began:
    // only the message shows that the answer has been handled.
    await vi.waitFor(() => expect([shown(), told]).toEqual([then, expected]));
    // The speed chosen in the dialog is kept in lower case, and the typed '1200' as a number;
    // toMatchObject would not accept the string.
    const speed = motor === 'psc' ? 'medium low' : 1200;
    if (then[0] !== 9) expect(engine.charge_airflow_procedure[9]).toMatchObject({ result: motor, speed });
  });

  it('ask before they leave a running check', async () => {
    const { engine, shown } = simulatedCharge({ Warning: 'Continue' });
    Object.assign(engine, {
      charge_airflow_current_step: 40,
      charge_airflow_precheck: true,
      charge_airflow_timer_in_range_on: true,
    });
    engine.calculateChargeAirflowStep('cancel', true);
    // The warning is still open at this point, so the step must not have changed yet.
    expect(shown()[0]).toBe(40);
    await vi.waitFor(() => expect(shown()[0]).toBe(11));
    // Leaving stops the timer but keeps the precheck mark.
    expect(engine).toMatchObject({ charge_airflow_precheck: true, charge_airflow_timer_in_range_on: false });
  });
});

describe('an amount of refrigerant', () => {
  // Without a factory charge the rows count 3 lb per ton: 3 tons at 80 % give 7.2 lb, or 7 lbs and
  // 3.2 oz. Where pounds are known, small amounts come out in tenths of a pound: 5 % of 7 lb is
  // 0.35 lb, shown as 0.4 lb or 6.4 oz. With ounces alone, 1 % of 40 oz is 0.4 oz, shown as 0.5
  // oz.
  it.each([
    [{ tonnage_nominal: 2 }, 10, '9.6oz'],
    [{ tonnage_nominal: '3' }, 80, '7lbs, 3.2oz'],
    [{ tonnage_nominal: 5 }, 10, '1lbs, 8oz'],
    [{ tonnage_nominal: 2, lbsFactoryCharge: 6 }, 80, '4lbs, 12.8oz'],
    [{ lbsFactoryCharge: '5', ouncesFactoryCharge: '8' }, 5, '4.8oz'],
    [{ lbsFactoryCharge: 7 }, 5, '6.4oz'],
    [{ ouncesFactoryCharge: 90 }, 10, '9oz'],
    [{ ouncesFactoryCharge: 40 }, 1, '0.5oz'],
    [{ tonnage_nominal: 1 }, 1, '0.5oz'],
    [{ tonnage_nominal: 3 }, 5, '0.20kg', 'kg'],
    [{ lbsFactoryCharge: 6, ouncesFactoryCharge: 8 }, 10, '10.5oz', 'oz'],
    [{}, 10, ''],
  ] as const)('of %o at %d %% is "%s"', (equipment, percent, text, unit?: 'kg' | 'oz') => {
    expect(chargeAmount(equipment, percent, unit)).toBe(text);
  });
});

describe('the end of a guided charge', () => {
  const charged = (project?: ProjectRecord) => {
    const simulated = simulatedCharge();
    const { engine, globals } = simulated;
    if (project) globals.projects['job'] = { equipmentKey: 'unit', ...project };
    // Without a project this is undefined, which is the case where the snapshot has to make one.
    globals.activeProject = project && 'job';
    engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -2.5, tank: null }];
    engine.finishChargeAirflow();
    return simulated;
  };

  it.each(['RAZ', 'Title 24 - AOR'])('is stored in a project of %s, which takes no snapshot', async (type) => {
    const { engine } = charged({ specialProjectType: type });
    // The store is read anew on each try, as saving may go on after finishChargeAirflow has
    // returned. The -2.5 is stored as a text without its sign.
    await vi.waitFor(async () =>
      expect(await engine.collaborators.store.get('project_list')).toMatchObject({
        job: { lbsAdjustment: '2.50' },
      }),
    );
  });

  it('lies in the project that the snapshot makes when there is none', async () => {
    const { engine, globals } = charged();
    // The live log is emptied, yet the saved test must still hold the entry, so the test may not
    // share the list that is cleared.
    await vi.waitFor(() => expect(engine.data.refrigerant_charge_log).toEqual([]));
    expect(globals.projects[globals.activeProject!]).toMatchObject({
      lbsAdjustment: '2.50',
      tests: [{ testInfo: { data: { refrigerant_charge_log: [{ value: -2.5 }] } } }],
    });
  });

  it("is handed to the partner firm's workflow", () => {
    const { globals } = charged({ specialProjectType: 'Sarnell', sarnell: {} });
    expect(globals.projects['job']['sarnell']).toEqual({ charge_submitted: true });
    // A project of this type may lack the partner's record, and finishing must cope with that.
    expect(() => charged({ specialProjectType: 'Sarnell' })).not.toThrow();
  });
});

it('a running charge stays with its project, and goes on there', () => {
  const { engine, globals, shown } = simulatedCharge();
  // The project is made active first, because initChargeAirflow has to pick up the state that
  // belongs to it.
  const open = (project: string) => {
    globals.activeProject = project;
    engine.initChargeAirflow();
    engine.setActiveDisplay();
  };
  for (const name of ['first', 'second']) {
    globals.projects[name] = { equipmentKey: name };
    globals.equipment[name] = { tonnage_nominal: 3 };
  }
  open('first');
  engine.showChargeAirflowApproach = true;
  engine.charge_airflow_current_step = 5;
  engine.calculateChargeAirflowStep('yes');
  engine.charge_airflow_current_step = 11;
  engine.data.refrigerant_charge_log = [{ type: 'charge_adjustment', value: -1.25, tank: null }];
  // Confirming step 11 leads to 12, the step that must be found again when the first project is
  // reopened.
  engine.calculateChargeAirflowStep('confirm');

  open('second');
  // Nothing of the first charge may leak into the second: neither its step, its log nor its choice
  // of approach.
  expect([shown()[0], engine.data.refrigerant_charge_log, engine.showChargeAirflowApproach]).toEqual([0, [], false]);
  open('first');
  expect(engine).toMatchObject({
    // By subcooling it would ask for another amount.
    showChargeAirflowApproach: true,
    charge_airflow_current_step: 12,
    charge_airflow_precheck: true,
    data: { refrigerant_charge_log_total: -1.25 },
  });
  expect(engine.charge_airflow_procedure[5].result).toBe('yes');
  // Finishing also drops the kept state, so reopening the same project starts at step 0 with an
  // empty log.
  engine.finishChargeAirflow();
  open('first');
  expect([shown()[0], engine.data.refrigerant_charge_log]).toEqual([0, []]);
});
