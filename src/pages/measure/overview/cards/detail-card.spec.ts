/*
 * Checks which card detailCard builds for a view and a cell, with its figures and its explanation.
 * Most cases name a place such as 'info top1' and a situation, from which a fresh engine is made;
 * tests that change the engine between calls keep hold of one themselves. The card's link carries
 * the key, value, target and band, while type and description carry the title and the text. One
 * test compares the cards with the engine's own choice of cells, so the two can't drift apart.
 */
import { describe, expect, it } from 'vitest';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { engineWith, type Setup } from '../../../../providers/engine/fixtures/engine.fixture';
import type { DataKey } from '../../../../providers/engine/state/keys';
import { STAGE_SUFFIXES } from '../../../../providers/engine/state/heating-keys';
import { hasStage } from '../../../../providers/engine/state/heating-stage';
import { cardLines } from '../modal/card-lines';
import { detailCard, type DetailCard } from './detail-card';

const ADDRESSES = { trainingURL: 'https://training', weatherAttributionURL: 'https://weather' };

interface Situation extends Setup {
  globals?: Partial<RAVAzedavo['globalVars']>;
  heatType?: string;
}

/**
 * The order counts: engineWith builds the engine, the globals are laid over it, and the heat type
 * is written last into the equipment record. Without a heatType the record keeps what the fixture
 * gave it.
 */
function engineIn({ globals, heatType, ...setup }: Situation): RAVAzedavo {
  const engine = engineWith(setup);
  Object.assign(engine.globalVars, globals);
  if (heatType) Object.assign(engine.globalVars.equipmentOf() ?? {}, { heat_type: heatType });
  return engine;
}
const cardOf = (place: string, situation: Situation = {}): DetailCard => {
  const [view, position] = place.split(' ');
  return detailCard(engineIn(situation), position, view, ADDRESSES);
};
/**
 * Takes the first bold text of the description, which is its heading; undefined if there is none.
 */
const heading = ({ description }: DetailCard): string | undefined =>
  /<strong>(.*?)<\/strong>/.exec(description ?? '')?.[1];

/**
 * A system with the guided charge view switched on. The metering device and the approach flag then
 * decide what the first cell shows: subcooling or approach for a TXV, superheat for a piston.
 */
const guided = (metering_device: string, showChargeAirflowApproach = false): Situation => ({
  system: { showChargeAirflow: true, metering_device, showChargeAirflowApproach },
});
const furnace: Situation = { globals: { mode: 'Gas Furnace' } };

describe('the card of a cell', () => {
  // An undefined key marks a card that is about no single value, such as Information, the fallback
  // for a cell without a row. An empty key belongs to a row that has a title but reads nothing.
  // Some cells also depend on readings: with a capillary tube the last outdoor cell shows the
  // approach until a condenser pressure is there, then the liquid line temperature.
  it.each<[place: string, situation: Situation, title: string, key: string | undefined]>([
    ['info top1', {}, 'Evaporator Saturation', 'pressure_evaporator'],
    ['info top1', furnace, 'COaf', 'coaf'],
    ['combustion top2', furnace, 'Efficiency (Gross)', 'efficiency_gcv'],
    ['outdoor top1', guided('TXV'), 'Information', undefined],
    ['charge_airflow top1', guided('TXV'), 'Subcooling', 'subcooling'],
    ['charge_airflow top1', guided('TXV', true), 'Approach', 'approach'],
    ['charge_airflow top1', guided('Piston'), 'Superheat', 'superheat'],
    ['charge_airflow bottom2', guided('Piston'), 'Approach', 'approach'],
    ['charge_airflow bottom4', guided('Piston'), 'Condenser Saturation', 'pressure_condenser'],
    ['outdoor bottom4', { system: { metering_device: 'Cap. Tube' } }, 'Approach', 'approach'],
    [
      'outdoor bottom4',
      { system: { metering_device: 'Cap. Tube' }, data: { pressure_condenser: 250 } },
      'Liquid Line Temp.',
      'temperature_liquid_line',
    ],
    ['outdoor2 bottom2', { system: { metering_device: 'Piston', mode: 'Heat Pump' } }, 'Approach', 'approach'],
    ['outdoor2 bottom2', { system: { metering_device: 'Piston' } }, 'Liquid Line Temp.', 'temperature_liquid_line'],
    [
      'indoor bottom2',
      { globals: { mode: 'Refrigeration', airMoistureIndicators: 'DP' } },
      'Case Dew Point',
      'dew_point_entering',
    ],
    ['indoor bottom2', { globals: { airMoistureIndicators: 'other' } }, 'Information', undefined],
    ['indoor2 bottom2', { data: { airflow: 0 } }, 'Airflow', 'airflow_estimated'],
    ['indoor2 bottom4', { data: { dehumidification: -2.5 } }, 'Humidification', 'dehumidification'],
    ['indoor2 bottom4', { data: { dehumidification: 0 } }, 'Dehumidification', 'dehumidification'],
    ['performance2 bottom3', { system: { mode: 'Refrigeration' } }, 'COP', 'cop'],
    ['t_p2 bottom2', { ...furnace, heatType: '90+ Boiler' }, 'Manifold Pressure', 'pressure_manifold_before'],
    ['t_p2 bottom2', { ...furnace, heatType: '80+ Boiler' }, 'Draft', 'draft'],
    ['t_p2 bottom3', { ...furnace, heatType: '80+ Boiler' }, 'Induced Draft', 'draft_induced'],
    ['t_p2 bottom3', { ...furnace, heatType: '70+ Boiler' }, 'CAZ Pressure', 'pressure_caz'],
    ['input bottom1', furnace, 'Target Manifold Pressure', ''],
    ['sarnell_tune bottom1', {}, 'Information', undefined],
    ['info list', {}, 'A/C System Data', undefined],
  ])('%s (%j) is %s', (place, situation, title, key) => {
    const { type, link } = cardOf(place, situation);
    expect([type, link.name]).toEqual([title, key]);
  });

  // A suffix is added only where the quantity exists per stage or per cell. Excess air in
  // '_cell_4' becomes excess_air_cell_4, but the supply temperature is shared by the cells and
  // keeps its plain key, as the fuel pressure does at low fire.
  it.each([
    ['combustion bottom2', '_cell_4', 'excess_air_cell_4'],
    ['t_p bottom1', '_low_fire', 'temperature_supply_low_fire'],
    ['t_p bottom1', '_cell_3', 'temperature_supply'],
    ['t_p2 bottom1', '_low_fire', 'pressure_fuel'],
  ] as const)('%s in stage "%s" reads %s', (place, stage, key) => {
    expect(cardOf(place, { ...furnace, system: { active_heating_stage_or_cell: stage } }).link.name).toBe(key);
  });

  it.each(['90+ Furnace', '90+ Boiler', '80+ Furnace', '80+ Boiler', '70+ Furnace', '70+ Boiler', undefined])(
    'of a %s tells of the reading in the cell, in all stages and cells',
    (heatType) => {
      const engine = engineIn({ ...furnace, heatType });
      // Gives the furnace a low fire, so that hasStage lets that suffix through.
      Object.assign(engine.globalVars.equipmentOf()!, { multi_stage_heat_system: true });
      // The flags are never taken back, so undefined must come first, and the last round runs with
      // both pressures captured.
      for (const captured of [undefined, 'pressure_manifold_before_captured', 'pressure_manifold_after_captured'])
        for (const stage of STAGE_SUFFIXES.filter((one) => hasStage(engine, one))) {
          if (captured) Object.assign(engine.data_heating, { [captured]: true });
          engine.active_heating_stage_or_cell = stage;
          for (const view of ['combustion', 'combustion2', 'input', 't_p', 't_p2', 'electrical']) {
            // Fills activeDisplayFactors for this view and stage, so it has to run before the cell
            // is read.
            engine.getActiveDisplayFactors(view);
            for (const cell of ['bottom1', 'bottom2', 'bottom3', 'bottom4'] as const) {
              const { value } = engine.activeDisplayFactors[cell];
              const { name } = detailCard(engine, cell, view, ADDRESSES).link;
              // Cells that hold an icon have no key to compare. View, cell and stage are part of
              // the comparison so that a failure tells where it happened.
              if (value !== 'icon') expect([view, cell, stage, name]).toEqual([view, cell, stage, value]);
            }
          }
        }
    },
  );

  it('shows the saturation card even over the information view', () => {
    expect(cardOf('info top1').activeBottomView).toBe('outdoor');
  });
});

describe('its figures', () => {
  it('adds a benchmarked target and its band as numbers', () => {
    // The ideal figures are distances from the target, not limits: 20 - 3 = 17 and 20 + 3 = 23.
    // The target comes as a string, so adding without conversion would join the digits. A reading
    // of 25 is 125 percent of 20.
    const targets = { subcooling: '20.0', subcooling_ideal_low: 3, subcooling_ideal_high: 3 };
    const { link } = cardOf('outdoor bottom3', { data: { pressure_condenser: 330, subcooling: 25 }, targets });
    expect(link).toMatchObject({ target: 20, target_ideal_low: 17, target_ideal_high: 23, percent_from_target: 125 });
  });

  it('compares the fan draw in whatever unit it is shown', () => {
    const engine = engineIn({
      data: { power_fan_draw_ahu: 0.45 },
      targets: { power_fan_draw_ahu: 0.5, power_fan_draw_ahu_ideal_low: 0.135, power_fan_draw_ahu_ideal_high: 0.08 },
    });
    // Before conversion 0.45 lies between 0.5 - 0.135 = 0.365 and 0.5 + 0.08 = 0.58. It must still
    // lie inside in the other unit, which holds only if value and band are converted alike.
    engine.globalVars.units.airflow_units = 'L/s';
    const { value, target_ideal_low, target_ideal_high } = detailCard(
      engine,
      'bottom4',
      'performance2',
      ADDRESSES,
    ).link;
    expect(value).toBeGreaterThan(Number(target_ideal_low));
    expect(value).toBeLessThan(Number(target_ideal_high));
  });

  it('judges the flue of further cells by the first one, but nothing else', () => {
    const engine = engineIn({ ...furnace, system: { active_heating_stage_or_cell: '_cell_2' } });
    const { targets_heating: targets } = engine;
    // The targets are stored without a suffix, while the second cell is active. Oxygen borrows
    // them, giving 6 - 2 = 4 and 6 + 3 = 9; the gas input of 80,000 must not be borrowed.
    Object.assign(targets, { o2: 6, o2_ideal_low: 2, o2_ideal_high: 3, gas_input: 80_000 });
    const linkOf = (view: string, cell: string) => detailCard(engine, cell, view, ADDRESSES).link;
    expect(linkOf('combustion2', 'bottom2')).toMatchObject({ target: 6, target_ideal_low: 4, target_ideal_high: 9 });
    expect(linkOf('input', 'bottom3').target).toBeUndefined();
  });

  it("advises no manifold pressure that a gas valve can't be set to", () => {
    const engine = engineIn(furnace);
    const ideal = (pressure_manifold: number) => {
      // The low figure is again a distance, so the lower edge is 3.2 in both cases and only the
      // target differs: 3.6 is shown, 12.7 becomes dashes.
      Object.assign(engine.targets_heating, {
        pressure_manifold_before: pressure_manifold,
        pressure_manifold_before_ideal_low: pressure_manifold - 3.2,
      });
      return cardLines(detailCard(engine, 'bottom2', 'input', ADDRESSES).link, (value) =>
        engine.prettifyData(value, '2'),
      ).target;
    };
    expect([3.6, 12.7].map(ideal)).toEqual(['3.60', '--']);
  });

  // The value must stay undefined in each case, even where the data holds a superheat of 9 or an
  // estimated airflow of 1200. The same ghost pressure is explained in one mode and passed over in
  // the other.
  it.each([
    ['info top1', 'nist-efficiency', { pressure_evaporator_ghost: 118 }, 'the dial shows the pressure to expect'],
    ['info top1', 'efficiency', { pressure_evaporator_ghost: 118 }, undefined],
    ['outdoor bottom2', 'nist-efficiency', { pressure_evaporator_ghost: 118, superheat: 9 }, 'shows the target'],
    ['indoor2 bottom2', 'efficiency', { airflow_estimated: 1200 }, 'the app uses the design airflow'],
  ] as const)('%s in mode %s tells that nobody has measured it', (place, mode, data, says) => {
    const { link } = cardOf(place, { system: { mode }, data, targets: { pressure_evaporator: 118, airflow: 1200 } });
    expect(link.value).toBeUndefined();
    if (says) expect(link.missing_text).toContain(says);
    else expect(link.missing_text).toBeUndefined();
  });

  // In plain arithmetic null - 3 is -3, so a missing target has to be caught before the band is
  // worked out.
  it('has no band without a target', () => {
    const { link } = cardOf('outdoor bottom3', { targets: { subcooling: null, subcooling_ideal_low: 3 } });
    expect(link.target_ideal_low).toBeUndefined();
  });
});

describe('its explanation', () => {
  // Only -1 and 1 change the heading here. The verdict -10 reads like none at all, so a test for
  // below zero would choose the wrong text.
  it.each([
    [-10, 'COP:'],
    [-1, 'Low COP:'],
    [0, 'COP:'],
    [1, 'High COP:'],
    [undefined, 'COP:'],
  ] as const)('with the verdict %s is "%s"', (target_ref, title) => {
    const engine = engineIn({ system: { mode: 'Heat Pump' } });
    engine.diagnostics.cop = target_ref === undefined ? undefined : { type: 'cop', target_ref, score: 0 };
    expect(heading(detailCard(engine, 'bottom1', 'performance2', ADDRESSES))).toBe(title);
  });

  it('speaks of no house where a cooler or freezer is tested', () => {
    // Both modes are set because the row choices consult one or the other.
    const engine = engineIn({ globals: { mode: 'Refrigeration' }, system: { mode: 'Refrigeration' } });
    const places = ['info top1', 'info top2', 'indoor bottom1', 'indoor bottom2', 'outdoor bottom1', 'outdoor bottom2'];
    for (const place of [...places, 'performance bottom4', 'performance2 bottom4'])
      for (const target_ref of [-1, 1] as const) {
        const [view, position] = place.split(' ');
        const describe = () => detailCard(engine, position, view, ADDRESSES);
        // The first call finds out which key the card is about; the verdict is then filed under
        // it, and the second call gets the text for that verdict.
        const type = describe().link.name as DataKey;
        engine.diagnostics[type] = { type, target_ref, score: 0 };
        const { description } = describe();
        // Demands a paragraph of some length, since an empty description would pass the next
        // check.
        expect(description, place).toMatch(/<p>.{50}/);
        // The lookahead lets 'filter dryer' through, a part of the refrigerant circuit, but not
        // other filters followed by a space or comma.
        expect(description, place).not.toMatch(/house|indoor|attic|filter[ ,](?!dryer)|registers|windows|region/);
      }
  });
});
