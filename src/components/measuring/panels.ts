/*
 * Maps the engine's active bottom view to the buttons, note and scale reading that belong to it.
 * panelOf picks the case and leaves the harder ones to a helper, which reads the engine's flags
 * and stored data and returns a plain object. No tap is carried out here: a button holds a
 * PanelTap that tells the caller what to do. Nothing in this code assigns to the engine or
 * remembers earlier results, so a panel has to be asked for again once the engine's data has
 * changed.
 */
import { hasReading, isEntered } from '../../providers/engine/formulas/presence';
import { isDisplayKind } from '../../providers/engine/units/prettify-data';
import type { RAVAzedavo } from '../../providers/engine/ravazedavo';

/**
 * The field named do tells the members apart, so a switch on it gives access to position,
 * application or stage. Taps that need no further data share the last member.
 */
export type PanelTap =
  | { do: 'open'; position: string }
  | { do: 'testo'; application: 'pressuretemperature' | 'btuh' }
  | { do: 'capture'; stage: 'before' | 'after' | 'low_fire' }
  | { do: 'weather' | 'scan' | 'units' | 'clear log' | 'tare' | 'log and tare' | 'clock back' | 'clock reset' };

interface PanelButton {
  label: string;
  icon?: string;
  /** The number of a step, before the label. */
  step?: number;
  /** The maker whose instrument or app the button works with. */
  maker?: string;
  danger?: boolean;
  tap: PanelTap;
}

export interface Panel {
  buttons: PanelButton[];
  /** Filled buttons under the reading of the refrigerant scale. */
  scale?: { weight: string; total: string };
  note?: string[];
}

const ADD = 'add-circle';
const opens = (label: string, position: string, icon?: string): PanelButton => ({
  label,
  icon,
  tap: { do: 'open', position },
});
/**
 * This object and RESET are shared by the panels that contain them, so a caller must not change a
 * button it receives.
 */
const BACK: PanelButton = { label: 'Back', tap: { do: 'clock back' } };
const RESET: PanelButton = { label: 'Reset All', icon: 'refresh-outline', danger: true, tap: { do: 'clock reset' } };
const capture = (step: number, stage: 'before' | 'after' | 'low_fire'): PanelButton => ({
  label: 'Capture Pressure',
  step,
  tap: { do: 'capture', stage },
});
const measureWithTesto = (application: 'pressuretemperature' | 'btuh'): PanelButton => ({
  label: 'Measure',
  maker: 'Testo',
  tap: { do: 'testo', application },
});

function outdoor({ testoActive, testoActive557 }: RAVAzedavo, watching: boolean): PanelButton[] {
  // Either flag is enough here, while indoor looks at testoActive alone. With only testoActive557
  // set, this panel offers View Outdoor and Measure, but the indoor one still shows its single
  // measurements button.
  if (!testoActive && !testoActive557) return [opens('Outdoor Measurements', 'list-outdoor', ADD)];
  return [opens('View Outdoor', 'list-outdoor'), ...(watching ? [] : [measureWithTesto('pressuretemperature')])];
}

function indoor({ testoActive, mode }: RAVAzedavo, watching: boolean): PanelButton[] {
  // The mode changes only the wording: Refrigeration gives "View Case" where other modes give
  // "View Indoor", and both open list-indoor.
  const place = mode === 'Refrigeration' ? 'Case' : 'Indoor';
  if (!testoActive) return [opens(`${place} Measurements`, 'list-indoor', ADD)];
  return [opens(`View ${place}`, 'list-indoor'), ...(watching ? [] : [measureWithTesto('btuh')])];
}

function environment({ weather }: RAVAzedavo, watching: boolean): PanelButton[] {
  // Replies of the weather service and old records may come without this part.
  const currently = (weather as Partial<RAVAzedavo['weather']> | undefined)?.currently;
  // Without current weather there is no button at all. Get Weather needs this part to exist with a
  // temperature that holds no reading.
  if (!currently) return [];
  if (hasReading(currently.temperature)) return [opens('Weather Conditions', 'list-environment', 'eye')];
  return watching ? [] : [{ label: 'Get Weather', icon: ADD, tap: { do: 'weather' } }];
}

function combustion({ bacharachActive }: RAVAzedavo, watching: boolean): PanelButton[] {
  if (!bacharachActive) return [opens('Combustion Measurements', 'list-combustion', ADD)];
  const scan: PanelButton = { label: 'Scan QR', maker: 'Bacharach', tap: { do: 'scan' } };
  return [opens('Combustion', 'list-combustion', ADD), ...(watching ? [] : [scan])];
}

/** The steps of clocking the gas meter, one after the other. */
function clockMeter({ data_heating: data, active_heating_stage_or_cell: stage }: RAVAzedavo): Panel {
  // The step on offer is worked out from stored data on each call, so leaving the view and coming
  // back resumes at the same point.
  const before = Boolean(data.pressure_manifold_before_captured);
  const after = Boolean(data.pressure_manifold_after_captured);
  const clocked = isEntered(data.gas_input);
  // Low fire comes after high fire. Its capture, step 4, is offered only once the after pressure
  // of step 3 is held; until then the note stands in its place.
  if (stage === '_low_fire') {
    if (data.pressure_manifold_low_fire_captured)
      return { buttons: [BACK, RESET], ...(after ? {} : { note: HIGH_FIRE_FIRST }) };
    return after ? { buttons: [capture(4, 'low_fire')] } : { buttons: [], note: HIGH_FIRE_FIRST };
  }
  // In the usual order the buttons run: Capture 1; then Back and Clock Meter 2; then, with a gas
  // input entered, Back and Capture 3; then, with the after pressure held, Back and Reset All.
  const buttons: PanelButton[] = [before ? BACK : capture(1, 'before')];
  if (before && !clocked) buttons.push({ ...opens('Clock Meter', 'list-input'), step: 2 });
  if (clocked && !after) buttons.push(capture(3, 'after'));
  if (after) buttons.push(RESET);
  return { buttons };
}
/**
 * clockMeter stands above this constant but reads it only when called, by which time the module
 * has to be evaluated.
 */
const HIGH_FIRE_FIRST = ['Clock Meter in 2nd Stage', '(High Fire)'];

function refrigerantScale(engine: RAVAzedavo): Panel {
  const { data, units } = engine;
  // A weight unit that is not a display kind is passed on as undefined instead of being forced
  // into the type.
  const kind = isDisplayKind(units.weight) ? units.weight : undefined;
  // Decides two things together: the total in brackets and the Clear button appear only when a log
  // total has been entered.
  const logged = isEntered(data.refrigerant_charge_log_total);
  return {
    scale: {
      weight: engine.prettifyData(data.weight_refrigerant, kind),
      total: logged ? `(T: ${engine.prettifyData(data.refrigerant_charge_log_total, kind)})` : '',
    },
    buttons: [
      { label: 'Units', tap: { do: 'units' } },
      ...(logged ? [{ label: 'Clear', tap: { do: 'clear log' } } as const] : []),
      { label: 'Zero/Tare', tap: { do: 'tare' } },
      { label: 'Log+Tare', tap: { do: 'log and tare' } },
    ],
  };
}

const SYSTEM: Panel = {
  buttons: [opens('System ID', 'system_information', 'finger-print'), opens('System Info', 'system_info', ADD)],
};

/** The buttons under the bottom cells. `watching` another user's stream leaves out all that measures. */
export function panelOf(engine: RAVAzedavo, watching: boolean): Panel | undefined {
  switch (engine.activeBottomView) {
    case 'outdoor':
    case 'outdoor2':
      return { buttons: outdoor(engine, watching) };
    case 'indoor':
    case 'indoor2':
      return { buttons: indoor(engine, watching) };
    case 'environment':
      return { buttons: environment(engine, watching) };
    case 'performance':
    case 'performance2':
      return { buttons: [opens('Electrical', 'list-electrical', ADD), opens('Performance', 'performance', 'eye')] };
    case 'charge_airflow':
      // The scale needs both the passed precheck and a source for the refrigerant weight. If
      // either is missing, this view shows the same buttons as info.
      return engine.charge_airflow_precheck && engine.source.weight_refrigerant ? refrigerantScale(engine) : SYSTEM;
    case 'info':
    case 'info_heating':
      return SYSTEM;
    case 'combustion':
    case 'combustion2':
      return { buttons: combustion(engine, watching) };
    case 'input':
      // A watcher gets a panel with no buttons here, which differs from the undefined returned for
      // a view that has no panel.
      return watching ? { buttons: [] } : clockMeter(engine);
    case 't_p':
    case 't_p2':
      return {
        buttons: [
          opens('CO', 'list-ambient-co', ADD),
          opens('Temps', 'list-temperatures', ADD),
          opens('Pres.', 'list-pressures', ADD),
        ],
      };
    case 'electrical':
      return { buttons: [opens('Electrical', 'list-electrical-gas', ADD)] };
  }
  return undefined;
}
