/*
 * Gives each instrument service a type and a value under one name, so that a single import serves
 * both in annotations and where the service is asked for. The types come from `import()` types,
 * which are gone at run time, so these tokens do not load the modules of the drivers. The values
 * come from `laterService`, which is told the name as text.
 */
import { laterService } from '../later-services';

export type FPConnect = import('./probes/fieldpiece/fp-connect').FPConnect;
/**
 * A type and a constant may share a name, since TypeScript keeps the two apart. The type argument
 * is written out because the text alone tells the compiler nothing about the class.
 */
export const FPConnect = laterService<FPConnect>('FPConnect');

export type UEIConnect = import('./probes/uei/uei-connect').UEIConnect;
export const UEIConnect = laterService<UEIConnect>('UEIConnect');

export type SporlanProConnect = import('./probes/sporlan-pro/sporlan-pro-connect').SporlanProConnect;
export const SporlanProConnect = laterService<SporlanProConnect>('SporlanProConnect');

export type TestoConnect = import('./probes/testo/testo-connect').TestoConnect;
export const TestoConnect = laterService<TestoConnect>('TestoConnect');

export type SporlanLegacyConnect = import('./probes/sporlan-legacy/sporlan-legacy-connect').SporlanLegacyConnect;
export const SporlanLegacyConnect = laterService<SporlanLegacyConnect>('SporlanLegacyConnect');

export type VelnorConnect = import('./hub/velnor-connect').VelnorConnect;
export const VelnorConnect = laterService<VelnorConnect>('VelnorConnect');

export type TECConnect = import('./meters/manometer/dg1000-connect').TECConnect;
export const TECConnect = laterService<TECConnect>('TECConnect');

export type DezoradConnect = import('./meters/clamp-meter/dezorad-connect').DezoradConnect;
export const DezoradConnect = laterService<DezoradConnect>('DezoradConnect');

export type CaldrixConnect = import('./meters/analyzer/caldrix-connect').CaldrixConnect;
export const CaldrixConnect = laterService<CaldrixConnect>('CaldrixConnect');

export type BluetoothConnect = import('./connection/bluetooth-connect').BluetoothConnect;
export const BluetoothConnect = laterService<BluetoothConnect>('BluetoothConnect');

export type GlobalFuncs = import('./probes/mapping-options').GlobalFuncs;
export const GlobalFuncs = laterService<GlobalFuncs>('GlobalFuncs');
