/*
 * Builds the two fixed lists of metering devices and hands out the one that fits the project.
 */
import type { ListedChoice } from '../../../components/rows/choice-list';

const device = (value: string, text: string): ListedChoice => ({ value, text, icon: 'zv-metering-device' });

/**
 * Shared by both lists, so its value and text are the same in either. The value is what gets
 * stored, the text what is shown.
 */
const TXV = device('TXV', 'TXV (Thermostatic Expansion Valve)');
const PROGRAM_DEVICES = [TXV, device('Fixed Orifice', 'Fixed Orifice')];
const DEVICES = [
  TXV,
  device('Piston', 'Piston (Fixed Metering Device)'),
  device('Cap. Tube', 'Capillary Tube (Fixed Metering Device)'),
  device('EXV', 'EXV (Electronic TXV)'),
  device('AXV', 'AXV (Automatic Expansion Valve)'),
];

/** One utility's programs know two kinds only. */
export const meteringDevices = (inProgram: boolean): readonly ListedChoice[] => (inProgram ? PROGRAM_DEVICES : DEVICES);
