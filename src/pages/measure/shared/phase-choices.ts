/*
 * Gives the voltages and blower types that can be chosen for a phase. The lists are built once on
 * loading, and the functions only pick among them. For an unset or unknown phase, the voltages are
 * those that both phases have in common.
 */
import type { Choice } from '../../../components/entries/choices';

export const PHASES = ['Single', 'Three'];

const TEXTS: Record<string, string> = {
  120: '115/120',
  208: '200/208',
  240: '230/240',
  480: '460/480',
  575: '575/600',
};
/**
 * The value is the nominal voltage, the text its usual pair: 480 shows as 460/480. A voltage
 * missing from the table above would get no text.
 */
const choices = (...voltages: string[]): Choice<string>[] => voltages.map((value) => ({ value, text: TEXTS[value] }));

const ANY = choices('208', '240');
const SINGLE = choices('120', '208', '240');
const THREE = choices('208', '240', '480', '575');
/** The fan's meter rows offer 460 V at any phase. */
const FAN_ANY = choices('208', '240', '480');
const FAN_SINGLE = choices('120', '208', '240', '480');

/** The nominal voltages that a phase leaves to choose from. */
export function voltagesFor(phase: string | null | undefined, ofFan = false): readonly Choice<string>[] {
  // Comes first because a fan makes no difference at three phases.
  if (phase === 'Three') return THREE;
  if (phase === 'Single') return ofFan ? FAN_SINGLE : SINGLE;
  return ofFan ? FAN_ANY : ANY;
}

const THREE_PHASE_BLOWERS = ['Three Phase'];
const BLOWERS = ['PSC', 'ECM', 'X13'];
export const blowersFor = (phase: string | null | undefined): readonly string[] =>
  phase === 'Three' ? THREE_PHASE_BLOWERS : BLOWERS;
