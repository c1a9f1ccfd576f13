import type { TestMode } from '../../global-vars/records';
import type { Side } from '../calculations/refrigerant-table';
import type { EngineState } from '../state/engine-state';
import type { Reading } from '../state/keys';

/** The system heats: the indoor coil condenses, and the air leaves it warmer than it enters. */
export const isHeatPump = (mode: TestMode): boolean => mode === 'Heat Pump' || mode === 'nist-efficiency-hp';

/** No gauges are connected: the refrigerant side works from target pressures. */
export const isNonInvasive = (mode: TestMode): boolean => mode === 'nist-efficiency' || mode === 'nist-efficiency-hp';

/** A metering device that adjusts itself to the load. One that is not known is neither this nor a fixed one. */
export const isAdjustingDevice = (device: string | null | undefined): boolean =>
  device === 'TXV' || device === 'EXV' || device === 'AXV';

/** The pressure of a side, psig: measured, or the one to expect where no gauges are connected. */
export const workingPressure = ({ mode, data }: Pick<EngineState, 'mode' | 'data'>, side: Side): Reading =>
  isNonInvasive(mode) ? data[`pressure_${side}_ghost`] : data[`pressure_${side}`];

/** A metering device that does not adjust itself to the load. */
export const isFixedDevice = (device: string | null | undefined): boolean =>
  device === 'Piston' || device === 'Cap. Tube';
