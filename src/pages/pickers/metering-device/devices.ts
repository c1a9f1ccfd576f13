import type { PickerOption } from '../../../components/frame/picker-page';

const device = (value: string, text: string): PickerOption => ({ value, text, icon: 'zv-metering-device' });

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
export const meteringDevices = (inProgram: boolean): readonly PickerOption[] => (inProgram ? PROGRAM_DEVICES : DEVICES);
