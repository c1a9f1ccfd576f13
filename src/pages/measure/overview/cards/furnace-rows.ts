/*
 * Describes the furnace cells of each bottom view: which engine key a cell reads, how the figure
 * is formatted and which text explains it. Many entries are functions of the engine, because their
 * key depends on the active heating stage or cell, or on the heat class of the furnace. `ofStage`
 * and `ofFiring` build such functions and differ in how finely they tell the stages apart. All of
 * them end in `furnace`, which puts the row together.
 */
import type { DisplayKind } from '../../../../providers/engine/units/prettify-data';
import { heatClass, manifoldKey } from '../../../../providers/engine/display/gauge-cells';
import type { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { checkForLowFire } from '../../../../providers/engine/state/heating-stage';
import {
  stageKey,
  type CombustionQuantity,
  type FurnaceQuantity,
  type HeatingKey,
} from '../../../../providers/engine/state/heating-keys';
import type { FurnaceRow, ViewRows } from './card-row';
import type { Explanation } from './texts/explanation';
import { FURNACE_TEXTS } from './texts/furnace';

const IDEAL = { targetLabel: 'Ideal', rangeLabel: 'Allowable Range' };
/**
 * The empty label is deliberate in effect: `fill` replaces only a missing label by "Target", so an
 * empty string stays empty.
 */
const NO_IDEAL = { targetLabel: '', rangeLabel: 'Allowable Range' };
/**
 * The unit is a function because other rows look theirs up in the user's settings; this one
 * ignores them.
 */
const IN_PPM = { ...IDEAL, unit: () => 'ppm' };
const IN_PASCAL = { ...IDEAL, unit: () => 'Pa' };
/** Pressures so small that they need three decimals. */
const SMALL: Partial<FurnaceRow> = { ...IDEAL, unit: ({ static_pressure_units }) => static_pressure_units };

/**
 * The labels are spread last and may override any field before them. `ofStage` and `ofFiring` pass
 * on undefined when they got no labels, and the default then still gives `IDEAL`.
 */
const furnace = (
  title: string,
  key: HeatingKey | undefined,
  kind: DisplayKind | '',
  text: Explanation,
  labels: Partial<FurnaceRow> = IDEAL,
): FurnaceRow => ({ source: 'furnace', title, key, kind, text, ...labels });

/**
 * The engine comes in as late as possible, so a change of stage between two lookups leads to
 * another key.
 */
type Choice = (engine: RAVAzedavo) => FurnaceRow;

/** Read for every stage and cell. */
const ofStage =
  (
    title: string,
    quantity: CombustionQuantity | 'gas_input' | 'gas_output',
    kind: DisplayKind,
    text: Explanation,
    labels?: Partial<FurnaceRow>,
  ): Choice =>
  ({ active_heating_stage_or_cell: stage }) =>
    furnace(title, stageKey(quantity, stage), kind, text, labels);

/** Read once for all cells: only the low fire has its own. */
const ofFiring =
  (
    title: string,
    quantity: FurnaceQuantity,
    kind: DisplayKind,
    text: Explanation,
    labels?: Partial<FurnaceRow>,
  ): Choice =>
  ({ active_heating_stage_or_cell: stage }) =>
    furnace(title, stageKey(quantity, checkForLowFire(stage)), kind, text, labels);

const texts = FURNACE_TEXTS;

/**
 * Also the low-side cell of a furnace, as gross efficiency is its high-side cell; a change here
 * shows in both places.
 */
export const coaf = ofStage('COaf', 'coaf', '0', texts.coaf, IN_PPM);
export const grossEfficiency = ofStage('Efficiency (Gross)', 'efficiency_gcv', 'percent', texts.efficiencyGross);

/** The pressure that the cell shows: while the gas meter is clocked, that before or after the adjustment. */
const manifold =
  (text: Explanation): Choice =>
  (engine) =>
    furnace('Manifold Pressure', manifoldKey(engine), 'pressurestatic', text);
/**
 * The same reading as in the input view, with a text of its own for its second place among the
 * pressures.
 */
const manifoldAgain = manifold(texts.manifoldAgain);
/**
 * Built once and called from `PRESSURE_ROWS`, where the heat class decides whether draft, induced
 * draft or the zone pressure appears.
 */
const draft = ofFiring('Draft', 'draft', 'pressurestatic3', texts.draft, SMALL);
const inducedDraft = ofFiring('Induced Draft', 'draft_induced', 'pressurestatic3', texts.inducedDraft, SMALL);
const combustionAirZone = ofFiring('CAZ Pressure', 'pressure_caz', '1', texts.caz, IN_PASCAL);

/**
 * All four follow the active stage or cell, so moving to another cell changes the whole view at
 * once.
 */
export const COMBUSTION_ROWS: ViewRows<FurnaceRow> = {
  bottom1: ofStage('Carbon Monoxide (CO, Toxic Gas)', 'co', '0', texts.co, IN_PPM),
  bottom2: ofStage('Excess Air', 'excess_air', 'percent', texts.excessAir),
  bottom3: ofStage('Combustion Air', 'temperature_air', 'temperature', texts.combustionAir),
  bottom4: ofStage('Stack Temperature', 'temperature_stack', 'temperature', texts.stack),
};

/**
 * Three cells belong to the active stage. The outdoor air has one fixed key, since it is the same
 * for the whole furnace.
 */
export const COMBUSTION2_ROWS: ViewRows<FurnaceRow> = {
  bottom1: ofStage('Dew Point', 'dew_point', 'temperature', texts.dewPoint, NO_IDEAL),
  bottom2: ofStage('Oxygen (O<sub>2</sub>)', 'o2', 'percent', texts.oxygen),
  bottom3: ofStage('Carbon Dioxide (CO<sub>2</sub>)', 'co2', 'percent', texts.carbonDioxide),
  bottom4: furnace('Outdoor Air', 'temperature_outdoor_air', 'temperature', texts.outdoorAir, NO_IDEAL),
};

/**
 * The first and last cells have no key: `readRow` gives them neither value nor band, and the empty
 * labels keep the default captions away. Their cards come down to the text.
 */
export const INPUT_ROWS: ViewRows<FurnaceRow> = {
  bottom1: furnace('Target Manifold Pressure', undefined, '1', texts.targetManifold, {
    targetLabel: '',
    rangeLabel: '',
  }),
  bottom2: manifold(texts.manifold),
  bottom3: ofStage('Gas Input', 'gas_input', 'capacity', texts.gasInput),
  bottom4: furnace('Rated Input', undefined, '', texts.ratedInput, { targetLabel: '', rangeLabel: '' }),
};

/**
 * The stage goes through `checkForLowFire` before the key is made, so cells that share a firing
 * rate share these readings.
 */
export const TEMPERATURE_ROWS: ViewRows<FurnaceRow> = {
  bottom1: ofFiring('Supply Temperature', 'temperature_supply', 'temperature', texts.supply),
  bottom2: ofFiring('Return Temperature', 'temperature_return', 'temperature', texts.return),
  bottom3: ofFiring('Tempearture Rise', 'temperature_rise', 'temperature_differential', texts.rise),
  bottom4: ofFiring('Airflow', 'airflow', 'airflow', texts.airflow),
};

export const PRESSURE_ROWS: ViewRows<FurnaceRow> = {
  bottom1: furnace('Inlet Pressure', 'pressure_fuel', 'pressurestatic3', texts.inlet, SMALL),
  // The class settles this cell and the next. With "90+" they show manifold pressure and induced
  // draft, with "80+" draft and induced draft, with anything else draft and zone pressure.
  bottom2: (engine) => (heatClass(engine) === '90+' ? manifoldAgain(engine) : draft(engine)),
  bottom3: (engine) => {
    const heat = heatClass(engine);
    // A class that is not known falls to the zone pressure too, because just the two named classes
    // are tested.
    return heat === '90+' || heat === '80+' ? inducedDraft(engine) : combustionAirZone(engine);
  },
  bottom4: ofFiring('TESP', 'pressure_static_total_external', 'pressurestatic', texts.tesp),
};

/**
 * Gas input and gross efficiency also appear in other places. The input keeps its key and gets
 * another text; the efficiency is the very same choice.
 */
export const ELECTRICAL_ROWS: ViewRows<FurnaceRow> = {
  bottom1: ofStage('Efficiency (Net)', 'efficiency_ncv', 'percent', texts.efficiencyNet),
  bottom2: grossEfficiency,
  bottom3: ofStage('Gas Input', 'gas_input', 'capacity', texts.gasInputMeasured),
  bottom4: ofStage('Heat Output', 'gas_output', 'capacity', texts.output),
};
