import type { TestMode } from '../../global-vars/records';
import type { Side } from '../formulas/refrigerant-table';
import type { EngineState } from './engine-state';
import { circuitKey, type Reading } from './keys';

/**
 * Whether the mode is that of a heat pump that heats: the indoor coil condenses, and the air leaves it warmer than it
 * enters.
 */
export const isHeatPumpHeating = (mode: TestMode): boolean => mode === 'Heat Pump' || mode === 'nist-efficiency-hp';

/** Whether no gauges are connected, so that the refrigerant side works from target pressures. */
export const isNonInvasive = (mode: TestMode): boolean => mode === 'nist-efficiency' || mode === 'nist-efficiency-hp';

/** A metering device that adjusts itself to the load. One that is not known is neither this nor a fixed one. */
export const isAdjustingDevice = (device: string | null | undefined): boolean =>
  device === 'TXV' || device === 'EXV' || device === 'AXV';

/** What tells a reading, in the engine or in a saved test, which has only one circuit. */
export type Readings = Pick<EngineState, 'mode' | 'data'> & Partial<Pick<EngineState, 'circuit_number'>>;

/** The pressure that a side's gauge shows, psig, in the circuit on the screen. */
export const gaugePressure = ({ data, circuit_number = '' }: Omit<Readings, 'mode'>, side: Side): Reading =>
  data[circuitKey(`pressure_${side}`, circuit_number)];

/** The pressure of a side, psig: measured, or the one to expect where no gauges are connected. */
export const workingPressure = (readings: Readings, side: Side): Reading =>
  isNonInvasive(readings.mode) ? readings.data[`pressure_${side}_ghost`] : gaugePressure(readings, side);

/** A metering device that does not adjust itself to the load. */
export const isFixedDevice = (device: string | null | undefined): boolean =>
  device === 'Piston' || device === 'Cap. Tube' || device === 'Fixed Orifice';

type Metered = Pick<EngineState, 'mode' | 'metering_device'>;

/** The superheat of a fixed device follows the weather by a chart, which is made for air conditioners. */
export const followsChart = ({ mode, metering_device }: Metered): boolean =>
  isFixedDevice(metering_device) && mode !== 'Refrigeration' && !isHeatPumpHeating(mode);

/** No chart tells the superheat of a fixed device in winter. */
export const isWithoutChart = ({ mode, metering_device }: Metered): boolean =>
  isFixedDevice(metering_device) && isHeatPumpHeating(mode);
