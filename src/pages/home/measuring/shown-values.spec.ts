/*
 * Checks that the cells, the detail cards, the large dials and the trend chart show the reading
 * that their labels promise. A fixture fills the engine, and its `whose` leads a shown value back
 * to the field that owns it, so expectations are written as field names instead of numbers. The
 * first test takes the rows of VIEWS through the bottom cells and their cards, the second takes
 * the two large dials through changes of mode, and the third reads the series handed to a chart.
 * Engines come from engineIn, one for each case; inside a case the same engine is changed step by
 * step, so the order of those steps counts.
 */
import { expect, it } from 'vitest';
import { bottomCellsView, topDialsView } from '../../../components/gauges/view-model';
import { plainText } from '../../../components/gauges/view-model/rich-text';
import { createEngine } from '../../../providers/engine/create-engine';
import type { TrendChart } from '../../../providers/engine/display/trend-chart';
import { showTrendOf } from '../../../providers/engine/display/trend-pairs';
import { fillEngine } from '../../../providers/engine/fixtures/own-values.fixture';
import type { TestMode } from '../../../providers/global-vars/records';
import { detailCard } from '../../measure/overview/cards/detail-card';
import { cellOfFinding } from '../../measure/overview/diagnostics/finding-cells';

/** Label and unit of a cell | title of its card | whose value both show, or the cell's and the card's. */
const VIEWS: [view: string, mode: TestMode, cells: string, heatType?: string][] = [
  [
    'outdoor',
    'efficiency',
    `Suction Line °F | Suction Line Temp. | temperature_suction_line_condenser
     Superheat °F | Superheat | superheat
     Subcooling °F | Subcooling | subcooling
     Liquid Line °F | Liquid Line Temp. | temperature_liquid_line`,
  ],
  [
    'outdoor',
    'nist-efficiency',
    `Suction Line °F | Suction Line Temp. | temperature_suction_line_condenser
     SUPERHEAT | Superheat | target superheat | undefined
     SUBCOOLING | Subcooling | target subcooling | undefined
     Liquid Line °F | Liquid Line Temp. | temperature_liquid_line`,
  ],
  [
    'outdoor2',
    'efficiency',
    `OUTDOOR AIR °F | Outdoor Air | temperature_outdoor_dry_bulb
     Approach °F | Approach | approach
     Comp. Ratio : | Compression Ratio | compression_ratio
     Discharge Line °F | Discharge Line Temp. | temperature_discharge_line`,
  ],
  [
    'outdoor2',
    'Heat Pump',
    `OUTDOOR AIR °F | Outdoor Air | temperature_outdoor_dry_bulb
     APPROACH | Approach | approach
     Comp. Ratio : | Compression Ratio | compression_ratio
     Vapor Line °F | Vapor Line Temp. | temperature_vapor_line`,
  ],
  [
    'indoor',
    'efficiency',
    `Return DB °F | Return Air Dry Bulb | temperature_entering_dry_bulb
     Return WB °F | Return Air Wet Bulb | temperature_entering_wet_bulb
     Supply WB °F | Supply Air Wet Bulb | temperature_leaving_wet_bulb
     Supply DB °F | Supply Air Dry Bulb | temperature_leaving_dry_bulb`,
  ],
  [
    'indoor',
    'Heat Pump',
    `Return DB °F | Return Air Dry Bulb | temperature_entering_dry_bulb
     RETURN WB | Return Air Wet Bulb | temperature_entering_wet_bulb
     SUPPLY WB | Supply Air Wet Bulb | temperature_leaving_wet_bulb
     Supply DB °F | Supply Air Dry Bulb | temperature_leaving_dry_bulb`,
  ],
  [
    'indoor',
    'Refrigeration',
    `Return DB °F | Case Temp Dry Bulb | temperature_entering_dry_bulb
     Return WB °F | Case Wet Bulb | temperature_entering_wet_bulb
     SUPPLY WB | Supply Air Wet Bulb | temperature_leaving_wet_bulb
     SUPPLY DB | Supply Air Dry Bulb | temperature_leaving_dry_bulb`,
  ],
  [
    'indoor2',
    'efficiency',
    `Δ Enthalpy Btu/lb | &Delta; Enthalpy | enthalpy_delta
     Airflow SCFM | Airflow | airflow
     Δ Temp. Split °F | Temperature Split | temperature_split
     DEHUMID. | Dehumidification | dehumidification`,
  ],
  [
    'indoor2',
    'Refrigeration',
    `Δ Enthalpy Btu/lb | &Delta; Enthalpy | enthalpy_delta
     EVAP TD °F | Evaporator TD | temperature_difference_evaporator
     COND TD °F | Condenser TD | temperature_difference_condenser
     DEHUMID. | Dehumidification | dehumidification`,
  ],
  [
    'performance',
    'efficiency',
    `Total Btu/h | Total Capacity | capacity_total
     Sensible Btu/h | Sensible Capacity | capacity_sensible
     Latent Btu/h | Latent Capacity | capacity_latent
     SHR S:T | Sensible Heat Ratio | sensible_heat_ratio`,
  ],
  [
    'performance2',
    'efficiency',
    `EER | EER | efficiency
     ≈ SEER | SEER | efficiency_seasonal
     TESP inH2O | TESP | pressure_static_total_external
     Fan Efficacy W/SCFM | Fan Efficacy | power_fan_draw_ahu`,
  ],
  [
    'performance2',
    'Heat Pump',
    `COP | COP | cop
     POWER W | Power | power_total
     TESP inH2O | TESP | pressure_static_total_external
     Fan Efficacy W/SCFM | Fan Efficacy | power_fan_draw_ahu`,
  ],
  [
    'performance2',
    'Refrigeration',
    `EER | EER | efficiency
     ≈ SEER | SEER | efficiency_seasonal
     COP | COP | cop
     Fan Efficacy W/SCFM | Fan Efficacy | power_fan_draw_ahu`,
  ],
  [
    'environment',
    'efficiency',
    `Outdoor Air | Outdoor Temperature | weather temperature
     Rel. Humidity | Outdoor RH% | weather humidity | 0.57
     Atmos. Press. | Atmospheric Pressure | pressure_atmospheric_actual | pressure_atmospheric
     Elevation (ft) | Elevation | elevation`,
  ],
  [
    'charge_airflow',
    'efficiency',
    `Low Pressure PSIG | Evaporator Saturation | pressure_evaporator
     Superheat °F | Superheat | superheat
     Approach °F | Approach | approach
     High Pressure PSIG | Condenser Saturation | pressure_condenser`,
  ],
  // A furnace has some values for each stage and cell (+s), and some for the low fire only (+f).
  [
    't_p',
    'Gas Furnace',
    `Supply °F | Supply Temperature | temperature_supply+f
     Return °F | Return Temperature | temperature_return+f
     Temp Rise °F | Tempearture Rise | temperature_rise+f
     Airflow SCFM | Airflow | airflow+f`,
  ],
  [
    't_p2',
    'Gas Furnace',
    `Inlet inH2O | Inlet Pressure | pressure_fuel
     Draft inH2O | Draft | draft+f
     CAZ Pa | CAZ Pressure | pressure_caz+f
     TESP inH2O | TESP | pressure_static_total_external+f`,
    '70+ Furnace',
  ],
  [
    't_p2',
    'Gas Furnace',
    `Inlet inH2O | Inlet Pressure | pressure_fuel
     Draft inH2O | Draft | draft+f
     Ind. Draft inH2O | Induced Draft | draft_induced+f
     TESP inH2O | TESP | pressure_static_total_external+f`,
    '80+ Furnace',
  ],
  [
    'combustion',
    'Gas Furnace',
    `CO ppm | Carbon Monoxide (CO, Toxic Gas) | co+s
     Excess Air % | Excess Air | excess_air+s
     Comb. Air °F | Combustion Air | temperature_air+s
     Stack °F | Stack Temperature | temperature_stack+s`,
  ],
  [
    'combustion2',
    'Gas Furnace',
    `Dew Point | Dew Point | dew_point+s
     O2 % | Oxygen (O<sub>2</sub>) | o2+s
     CO2 % | Carbon Dioxide (CO<sub>2</sub>) | co2+s
     Outdoor Air | Outdoor Air | temperature_outdoor_air`,
  ],
  [
    'electrical',
    'Gas Furnace',
    `Eff. Net % | Efficiency (Net) | efficiency_ncv+s
     Eff. Gross % | Efficiency (Gross) | efficiency_gcv+s
     Input Btu/h | Gas Input | gas_input+s
     Output Btu/h | Heat Output | gas_output+s`,
  ],
];

/**
 * The mode is set on the engine and on the globals, because the two are separate properties, and
 * the test of the large dials later changes them one at a time. Filling comes first, so
 * refrigerant, mode and heat type are laid over whatever the fixture put there.
 */
const engineIn = (mode: TestMode, heat_type?: string) => {
  const { engine, globals } = createEngine();
  const own = fillEngine(engine);
  engine.makeRefrigerantActive('R22');
  engine.mode = globals.mode = mode;
  // If equipmentOf() gives nothing, the heat type goes to a throwaway object and no record
  // changes. Without a heat type the key is still written, as undefined, and so replaces a type
  // the record may have held.
  Object.assign(globals.equipmentOf() ?? {}, { heat_type });
  return { engine, own };
};

// The two placeholders of the title take the first two items of a row, view and mode. The two t_p2
// rows differ only in later items and therefore run under the same title.
it.each<(typeof VIEWS)[number]>(VIEWS)(
  'each cell of the view %s and its card show their own value: %s',
  (view, mode, cells, heatType) => {
    const { engine, own } = engineIn(mode, heatType);
    // The value is turned into text before the lookup, so a card without a value is looked up as
    // the text 'undefined'.
    const whose = (value: unknown): string => own.whose(String(value));
    // A furnace row is checked three times: without a stage, at low fire and for cell 3. Other
    // modes need one round, and the empty suffix leaves their field names as written.
    for (const stage of mode === 'Gas Furnace' ? (['', '_low_fire', '_cell_3'] as const) : ([''] as const)) {
      // The markers become suffixes for the round: at `_low_fire`, `co+s` turns into co_low_fire
      // and `draft+f` into draft_low_fire. At `_cell_3`, `co+s` gives co_cell_3, but `draft+f`
      // falls back to plain draft.
      const wanted = cells.split('\n').map((line) => {
        // A line with three parts expects the same owner from cell and card, as 'Superheat °F |
        // Superheat | superheat' does. A fourth part replaces the card's: for 'Rel. Humidity' the
        // cell owns weather humidity while the card shows 0.57. The written word undefined is text
        // too, so it does not bring back the default.
        const [label, title, value, ofCard = value] = line
          .replaceAll('+s', stage)
          .replaceAll('+f', stage === '_low_fire' ? stage : '')
          .split('|')
          .map((part) => part.trim());
        return [label, title, value, ofCard];
      });
      // The same engine serves each round, so view and stage are set anew before the points are
      // updated and the cells are read.
      Object.assign(engine, { activeBottomView: view, active_heating_stage_or_cell: stage });
      engine.updatePoints();
      const shown = bottomCellsView(engine).map((cell) => {
        const { type, link } = detailCard(engine, cell.position, view, { trainingURL: '', weatherAttributionURL: '' });
        // The owner of a target has to be the beginning of 'target ' plus the link's name. A link
        // named temperature_stack_low_fire would thus pass with 'target temperature_stack' as well
        // as with its own full name.
        const target = whose(link.target);
        const { name = '' } = link;
        // Looking up the name on the card must lead back to the cell it was opened from.
        // charge_airflow stays out: it shows superheat and approach, which outdoor and outdoor2
        // show too, and a lookup that gives one position cannot name both places.
        if (['efficiency', 'Heat Pump'].includes(mode) && !['environment', 'charge_airflow'].includes(view))
          expect(cellOfFinding(name, engine), name).toEqual([cell.position, view]);
        // The flue of all stages and cells has one target.
        if (link.target !== undefined) expect(`target ${link.name}`.startsWith(target), target).toBe(true);
        // Dials are compared by label and unit, where trim drops the space left by an empty unit.
        // Other cells have a caption, and their lines of text are looked up as the value.
        return cell.kind === 'dial'
          ? [`${plainText(cell.label)} ${plainText(cell.unit)}`.trim(), type, whose(cell.value), whose(link.value)]
          : [plainText(cell.caption), type, whose(plainText(cell.lines)), whose(link.value)];
      });
      // Comparing the whole list also pins down the number of cells and their order.
      expect(shown).toEqual(wanted);
    }
  },
);

// One engine passes through four states, each laid over the one before. Moving a step changes what
// the later ones check.
it('the large dials show the pressure and the saturation of their sides', () => {
  const { engine, own } = engineIn('efficiency');
  // A function and not a constant, so that each call builds the dials from the engine's present
  // state.
  const sides = () =>
    Object.values(topDialsView(engine)).map(({ readout }) => {
      // Both numbers are looked up in one text, and their owners come back joined by a slash,
      // pressure first.
      if (readout.display === 'pressure') return own.whose(`${readout.pressure} ${readout.temperature}`);
      return `${own.whose(readout.value)} ${'label' in readout ? readout.label : readout.caption}`;
    });
  expect(sides()).toEqual([
    'pressure_evaporator / temperature_saturation_evaporator',
    'pressure_condenser / temperature_saturation_condenser',
  ]);
  // Only the pressures change their owner here, to the ghost fields; the saturations stay those of
  // the measured sides.
  engine.mode = 'nist-efficiency';
  expect(sides()).toEqual([
    'pressure_evaporator_ghost / temperature_saturation_evaporator',
    'pressure_condenser_ghost / temperature_saturation_condenser',
  ]);
  engine.showChargeAirflow = true;
  expect(sides()).toEqual(['subcooling SUBCOOLING', 'temperature_leaving_dry_bulb SUPPLY AIR TEMP']);
  // showChargeAirflow is still true and the engine's own mode still 'nist-efficiency', so this
  // step also shows that the furnace mode of the globals wins over both.
  engine.globalVars.mode = 'Gas Furnace';
  engine.active_heating_stage_or_cell = '_cell_2';
  expect(sides()).toEqual(['coaf_cell_2 COaf', 'efficiency_gcv_cell_2 Efficiency']);
});

// A row holds the view, then title and field of the first line, then title and field of the
// second. Everything after the view is at once the expected result, so its order has to match the
// arguments of setSeriesSource.
it.each([
  ['info', 'High Pressure', 'pressure_condenser', 'Low Pressure', 'pressure_evaporator'],
  ['outdoor', 'Superheat', 'superheat', 'Subcooling', 'subcooling'],
  [
    'outdoor2',
    'Suction Line Temp',
    'temperature_suction_line_condenser',
    'Liquid Line Temp',
    'temperature_liquid_line',
  ],
  ['indoor', 'Return Air', 'temperature_entering_dry_bulb', 'Supply Air', 'temperature_leaving_dry_bulb'],
  ['indoor2', 'Temperature Split', 'temperature_split', 'ΔEnthalpy', 'enthalpy_delta'],
  ['performance', 'Total Capacity', 'capacity_total', 'Sensible Capacity', 'capacity_sensible'],
  ['performance2', 'EER', 'efficiency', 'SEER', 'efficiency_seasonal'],
  ['environment', 'Outdoor Air', 'temperature_outdoor_dry_bulb', 'Atmospheric Pressure', 'pressure_atmospheric'],
  ['info_heating', 'COaf', 'coaf', 'CO', 'co'],
  ['combustion', 'Excess Air', 'excess_air', 'Stack Temperature', 'temperature_stack'],
  ['combustion2', 'O2', 'o2', 'CO2', 'co2'],
  ['input', 'Inlet Pressure', 'pressure_fuel', 'Manifold Pressure', 'pressure_manifold'],
  ['t_p', 'Supply Temp', 'temperature_supply', 'Return Temp', 'temperature_return'],
  ['t_p2', 'Draft (Pa)', 'draft', 'Induced Draft (Pa)', 'draft_induced'],
  ['electrical', 'Net Efficiency', 'efficiency_ncv', 'Gross Efficiency', 'efficiency_gcv'],
])('the trend of %s draws %s from %s, and %s from %s', (view, ...lines) => {
  // The mode is the same for all rows, those of the furnace included, so what differs between them
  // is the view. The 80+ type suits the induced draft expected of t_p2, which the cells above show
  // for that type too.
  const { engine } = engineIn('efficiency', '80+ Furnace');
  // Each series is replaced by its own key, so that log.superheat holds the text 'superheat'. What
  // reaches the chart as data then tells which field it was taken from.
  for (const log of [engine.datalog, engine.datalog_heating])
    for (const series of Object.keys(log)) Object.assign(log, { [series]: series });
  const drawn: unknown[] = [];
  // showTrendOf gets an object with this one method, hence the cast by way of unknown below. Only
  // the first four arguments are kept, title and series of both lines; whatever follows them is
  // not checked.
  const chart = { setSeriesSource: (...all: unknown[]) => void drawn.push(...all.slice(0, 4)) };
  showTrendOf(engine, chart as unknown as TrendChart, view);
  expect(drawn).toEqual(lines);
});
