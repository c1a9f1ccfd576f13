/*
 * Checks where taps on the measuring screen lead and what the engine and the project hold
 * afterwards. The first block calls `routeOf` with plain values; the others drive the page of a
 * fixture whose navigation and prompt answer with what the test has set. Tests change that state,
 * so they work on a freshly built screen.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { isTonnageAssumed } from '../../../providers/engine/state/assumed-tonnage';
import { measuringScreen } from './measuring.fixture';
import { routeOf } from './routing';

describe('where a tap leads', () => {
  const plain = { activeBottomView: 'info', furnace: false, projectActive: true, lumetra: false };
  // Reduces a route to one word for the table below: the picker, else the page, else the kind
  // itself.
  const kind = (position: string, changes: Partial<typeof plain> = {}, hint?: string): string => {
    const route = routeOf(position, hint, { ...plain, ...changes });
    if (route.kind === 'picker') return route.picker;
    return route.kind === 'subpage' ? route.page : route.kind;
  };

  // The `bottom1` and `bottom2` rows for a furnace without a project, both on a watched stream,
  // differ on purpose: the refrigerant still asks for a project, while the other pickers do
  // nothing.
  it.each([
    ['bottom2', {}, 'airflow'],
    ['bottom2', { activeBottomView: 'outdoor' }, 'card'],
    ['bottom3', {}, 'efficiency'],
    ['metering_device', { activeBottomView: 'charge_airflow' }, 'metering_device'],
    ['bottom4', { furnace: true }, 'EquipmentSystemProfileModal'],
    ['bottom4', { lumetra: true }, 'nothing'],
    ['bottom1', { furnace: true, projectActive: false, lumetra: true }, 'project required'],
    ['bottom2', { furnace: true, projectActive: false, lumetra: true }, 'nothing'],
    ['system_info', { projectActive: false }, 'VozModalSubpageSystemInformationPage'],
    ['list-power', {}, 'nothing'],
  ])('%s with %o: %s', (position, changes, expected) => {
    expect(kind(position, changes)).toBe(expected);
  });

  it('is the refrigerant picker from any view for the header', () => {
    // Without the hint, `bottom1` in this view would be a card.
    expect(kind('bottom1', { activeBottomView: 'performance' }, 'info')).toBe('refrigerant');
  });
});

describe('what a page closes with', () => {
  let screen = measuringScreen();
  beforeEach(() => (screen = measuringScreen()));

  it('makes a picked refrigerant active, and keeps it when nothing was picked', async () => {
    screen.navigation.result = { name: 'R22' };
    await screen.page.showModal('bottom1', 'info');
    expect(screen.engine.refrigerant.name).toBe('R22');
    expect(screen.globalVars.equipmentOf()?.refrigerant?.name).toBe('R22');
    // An undefined result has no name, so the picker returns before it touches the engine.
    screen.navigation.result = undefined;
    await screen.page.showModal('bottom1', 'info');
    expect(screen.engine.refrigerant.name).toBe('R22');
  });

  it('takes the design airflow, but not the word for the rated one', () => {
    screen.page.modalDismiss({ airflow: '350' });
    expect(screen.engine.airflow_nominal).toBe('350');
    // This result matches no kind that `applyResult` knows, so the 350 from before stays.
    screen.page.modalDismiss({ airflow: 'rated' });
    expect(screen.engine.airflow_nominal).toBe('350');
  });
});

it('goes on in the test mode that was chosen on the page of the running test', async () => {
  const { page, engine, globalVars, navigation } = measuringScreen();
  // The page reports through `globalVars` and resolves to undefined, so the mode has to come from
  // there and not from the result.
  navigation.modal = async () => void (globalVars.mode = 'title24');
  await page.showModesModal();
  expect(engine.mode).toBe('title24');
});

describe('entries of the guided charge', () => {
  let screen = measuringScreen();
  beforeEach(() => (screen = measuringScreen()));
  // Goes through the edit button, so the choice of step is tested together with the entry.
  const enter = async (step: number, typed: Record<string, string>): Promise<void> => {
    screen.engine.charge_airflow_current_step = step;
    screen.prompt.typed = typed;
    await screen.page.routeEditButton();
  };

  it('stores a target in the engine and the system, in °F whatever the user reads', async () => {
    screen.globalVars.units.temperature = 'C';
    // A subcooling is a difference between temperatures, so only the scale applies: 5 × 9/5 = 9,
    // without the offset of 32.
    await enter(36, { subcooling: '5' });
    expect(screen.engine.targets.subcooling).toBeCloseTo(9);
    expect(screen.globalVars.equipmentOf()?.targets?.['subcooling']).toBeCloseTo(9);
  });

  it('works without a project', async () => {
    screen.globalVars.activeProject = undefined;
    await enter(41, { tonnage_nominal: '3.5' });
    expect(screen.engine.tonnage_nominal).toBe(3.5);
  });

  it('keeps a single ton as a choice', async () => {
    // The engine also holds 1 while no size is known, so the number alone cannot tell a typed ton
    // from an assumed one.
    await enter(41, { tonnage_nominal: '1' });
    expect(isTonnageAssumed(screen.engine)).toBe(false);
  });

  it('judges the coil by a size at once, beside a design airflow', async () => {
    screen.engine.airflow_rated = 1200;
    await enter(41, { tonnage_nominal: '2.5' });
    // 480 CFM per ton
    expect(screen.engine.targets.temperature_difference_evaporator).toBe(27);
  });

  it('takes no size that nobody has typed, and still tells amounts', async () => {
    const { engine, globalVars, prompt } = screen;
    const shown = vi.spyOn(prompt, 'ask');
    await enter(41, { tonnage_nominal: '' });
    // The field starts empty and does not offer the assumed 1. Submitting it leaves that 1 in the
    // engine and writes no size to the project.
    expect(shown).toHaveBeenCalledWith(expect.anything(), [expect.objectContaining({ value: '' })]);
    expect([engine.tonnage_nominal, globalVars.equipmentOf()?.tonnage_nominal]).toEqual([1, undefined]);
    expect(engine.chargeAirflowUpdateCharge(10)).toBe('4.8oz');
  });

  it('derives the subcooling target from the approach only where the difference is known', async () => {
    const { targets } = screen.engine;
    // With the condenser difference unknown, the target becomes the 10 of `subcooling_non_fixed`;
    // once it is 20, an approach of 6 gives 20 − 6 = 14.
    Object.assign(targets, { temperature_difference_condenser: undefined, subcooling_non_fixed: 10 });
    await enter(43, { approach: '6' });
    expect(targets.subcooling).toBe(10);
    targets.temperature_difference_condenser = '20';
    await enter(43, { approach: '6' });
    expect(targets.subcooling).toBe(14);
  });

  it('takes kilograms as the whole charge, without the ounces of an earlier entry', async () => {
    screen.globalVars.units.weight_units = 'kg';
    // Ounces left over from this entry would add about 0.23 kg to the 3.00 expected below.
    Object.assign(screen.globalVars.equipmentOf()!, { lbsFactoryCharge: 5, ouncesFactoryCharge: 8 });
    await enter(37, { kg: '3' });
    expect(screen.engine.chargeAirflowUpdateCharge(100)).toBe('3.00kg');
  });

  it('takes pounds and ounces together, an empty field as 0', async () => {
    await enter(37, { lbs: '', oz: '12' });
    expect(screen.globalVars.equipmentOf()).toMatchObject({ lbsFactoryCharge: 0, ouncesFactoryCharge: 12 });
  });

  it('refuses what is no number and stays on the step', async () => {
    await enter(41, { tonnage_nominal: 'three' });
    expect(screen.dialogs.said).toEqual(['Invalid entry: Please try again']);
    expect(screen.engine.charge_airflow_current_step).toBe(41);
    // 'NaN' is the text that stands for an unreadable field. One such field refuses the whole
    // entry: the 4 ounces beside it do not count and the 8 pounds stay. The count of 2 includes
    // the message for 'three'.
    Object.assign(screen.globalVars.equipmentOf()!, { lbsFactoryCharge: 8 });
    await enter(37, { lbs: 'NaN', oz: '4' });
    expect([screen.dialogs.said.length, screen.globalVars.equipmentOf()]).toMatchObject([2, { lbsFactoryCharge: 8 }]);
  });
});
