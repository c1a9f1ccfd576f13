/*
 * Holds the list of test modes and filters it for the active project. Two questions decide:
 * whether the project is for refrigeration, and whether its system heats by heat pump alone. The
 * caller answers the second with `isHeatPumpOnly` and passes the result to `offeredModes`.
 */
import type { GlobalVars } from '../../providers/global-vars/global-vars';
import { STAGING, type TestMode } from '../../providers/global-vars/records';

export interface ModeRow {
  mode: TestMode;
  title: string;
  line: string;
  /** A picture of its own, or an icon. */
  picture?: string;
  icon?: string;
  colour?: string;
}

const FLAME = '#d9480f';

/**
 * The order here is the order on offer, since filtering keeps it.
 */
export const MODES: readonly ModeRow[] = [
  {
    mode: 'efficiency',
    title: 'A/C or Heat Pump: Cooling',
    line: 'Test cooling of systems',
    picture: 'assets/img/ui-ac.png',
  },
  {
    mode: 'Heat Pump',
    title: 'Heat Pump: Heating',
    line: 'Test heating mode of heat pumps',
    picture: 'assets/img/ui-hp.png',
  },
  {
    mode: 'Gas Furnace',
    title: 'Gas Furnace or Boiler',
    line: 'Test gas furnaces and boilers',
    icon: 'flame',
    colour: FLAME,
  },
  {
    mode: 'nist-efficiency',
    title: 'Non-Invasive A/C or Heat Pump: Cooling',
    line: 'Test cooling of systems w/out pressure gauges',
    icon: 'zv-leaf',
  },
  {
    mode: 'nist-efficiency-hp',
    title: 'Non-Invasive Heat Pump: Heating',
    line: 'Test heat pumps w/out pressure gauges',
    icon: 'leaf',
    colour: FLAME,
  },
  { mode: 'Refrigeration', title: 'Refrigeration (BETA)', line: 'Test coolers and freezers', icon: 'snow' },
];

type Records = Pick<GlobalVars, 'projects' | 'activeProject' | 'equipmentOf'>;

/**
 * Without an active project, or with one that has no record, the type is undefined and the answer
 * is false, so the air conditioning modes are offered.
 */
const isRefrigeration = ({ projects, activeProject }: Records): boolean =>
  projects[activeProject ?? '']?.specialProjectType === 'Refrigeration';

/** Air conditioning, heat pumps and furnaces. */
const showACHPGH = (vars: Records): boolean => !isRefrigeration(vars);
/**
 * The staging project is the one place where both groups can appear together.
 */
const showRefrigeration = (vars: Records): boolean => isRefrigeration(vars) || vars.activeProject === STAGING;

/**
 * Looks for the words anywhere in the heat type, so longer names that contain them count too. A
 * missing record or type counts as no heat pump.
 */
export const isHeatPumpOnly = (vars: Records): boolean =>
  String(vars.equipmentOf()?.heat_type ?? '').includes('Heat Pump');

/** The modes that suit the active project and its system. */
export function offeredModes(vars: Records, heatPumpOnly: boolean): ModeRow[] {
  return MODES.filter(({ mode }) => {
    // Comes before the project's type is asked. A refrigeration project with a heat pump therefore
    // ends up with an empty list: this line drops refrigeration and the next drops the rest.
    if (heatPumpOnly && (mode === 'Gas Furnace' || mode === 'Refrigeration')) return false;
    return mode === 'Refrigeration' ? showRefrigeration(vars) : showACHPGH(vars);
  });
}
