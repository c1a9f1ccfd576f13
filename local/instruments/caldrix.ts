/*
 * Collects written pieces into commands, checks them, and either changes the analyzer's state or
 * sends a register back in checksummed pieces. Mode, channel and list of measures live in the
 * closure, and later reads pick their values from the fixed tables by that state and by where
 * probes and hose are. A test has to be chosen, by a write or a key, before values are read: while
 * stopped, every measure reads as without a value.
 */
import { crc16modbus } from '../../src/providers/engine/formulas/crc';
import type { AirConditioner } from './air-conditioner';
import type { Instrument, Send } from './bluetooth-world';
import { hex, letters, low16 } from './bytes';
import type { Place } from './places';
import { celsius } from './units';

const REPLIES = '82a395cc-94e7-11e5-8994-feff819cdc9f';
const PIECE = 20;
/** ms; an answer comes when the command has been confirmed. */
const ANSWERING = 60;
/** ms; a command that pauses longer than this is over. */
const SILENCE = 300;
/**
 * Four bytes, as many as a float takes, so that the values after it in the list keep their places.
 */
const NO_VALUE = hex('997696fe');

const DEVICE_INFO = 1800;
const MEASURE_INFO = 1842;
const DEVICE_STATUS = 1844;
const DICTIONARY = 2000;
const MEASURE_LIST = 3000;

const STOPPED = 0;
const COMBUSTION = 1;
const PRESSURE = 3;
const GAS = 4;

const float = (value: number): number[] => [...new Uint8Array(Float32Array.of(value).buffer)];
const low32 = (value: number): number[] => [...low16(value & 0xffff), ...low16(value >>> 16)];

const CO = 24;

/** By measure id: a gas furnace that burns well; °C, %, ppm, hPa. */
const FLUE: Record<number, number> = {
  54: 175.2,
  56: 21.4,
  308: 55.1,
  20: 6.8,
  22: 7.9,
  310: 7.6,
  312: 92.4,
  316: 83.3,
  306: 1.48,
  326: 48,
  318: 0.03,
  24: 24,
  154: 35,
  214: 36,
  124: 37,
  92: 38,
  276: 39,
  58: -0.05,
};
/** With the probe out of the flue. */
const AIR: Record<number, number> = { 54: 21.4, 56: 21.4, 20: 20.9, 22: 0, 24: 0, 58: 0 };
/** In the room and in the ducts. */
const ROOM: Record<number, number> = { 24: 9, 54: 52.3, 56: 21.1 };
const PRESSURES: Record<number, number> = { 58: -0.05, 60: 1.24, 70: 8.71 };
const DECIMALS: Record<number, number> = { 54: 1, 56: 1, 308: 1, 306: 2, 318: 2, 58: 3, 60: 3, 70: 3, 24: 0, 154: 0 };

/** hPa at the manifold, as the gas valve is set: 3.5, 3.3 and 1.7 inH2O. */
const VALVE = { 'Manifold 3.5 inH2O': 8.71, 'Manifold 3.3 inH2O': 8.21, 'Manifold 1.7 inH2O': 4.23 };

/** The combustion analyzer: it answers for its registers and takes the test that it is to run. */
export function caldrix(system: AirConditioner): Instrument {
  let ids: number[] = [54, 56, 308, 20, 22, 310, 312, 316, 306, 326, 318, 24, 154, 214, 124, 92, 276, 58, 60, 70];
  let mode = STOPPED;
  let channel = 255;
  let pressures = PRESSURES;
  let command: number[] = [];
  let heard = 0;

  const { places } = system;
  const holdProbe = (place: Place) => (): void => places.put('Analyzer probe', place, -Infinity);

  const reading = (id: number): number | undefined => {
    if (mode === COMBUSTION) return places.shown('Analyzer probe', (place) => (place === 'taken off' ? AIR : FLUE)[id]);
    // Must come before the check of the room's table, which holds this id too: it follows the
    // analyzer's own probe, 24 in the flue and 9 elsewhere.
    if (mode === GAS && id === CO)
      return places.shown('Analyzer probe', (place) => (place === 'in the flue' ? FLUE : ROOM)[id]);
    if (mode === GAS && id in ROOM)
      return places.shown('Air probes', (place) => (place === 'in place' ? ROOM[id] : celsius(system.vanAir)));
    // In the pressure test only the chosen channel has a value.
    if (mode !== PRESSURE || id !== channel) return undefined;
    return places.shown('Analyzer hose', (place) => (place === 'in place' ? pressures[id] : 0));
  };

  const registers: Record<number, () => number[]> = {
    [DEVICE_INFO]: () => [
      ...low16(11077),
      0,
      0,
      ...letters('CX' + '01' + 'A0012345' + 'LAB' + '0624'),
      0,
      ...[1234, 1_700_000_000, 10203, 102, 100, 1_750_000_000].flatMap(low32),
      ...Array.from({ length: 36 }, () => 0),
    ],
    [MEASURE_INFO]: () => [mode === PRESSURE ? channel : 3, 4, mode, 100],
    [DEVICE_STATUS]: () => low32(ids.length),
    // The decimals sit from bit 9 up: 3 becomes 1536, sent as 0 and 6. An id without an entry gets
    // one decimal.
    [DICTIONARY]: () => ids.flatMap((id) => [...low16(id), ...low16((DECIMALS[id] ?? 1) << 9)]),
    [MEASURE_LIST]: () =>
      ids.flatMap((id) => {
        const value = reading(id);
        return value === undefined ? NO_VALUE : float(value);
      }),
  };

  // The checksum covers header and payload, but not the zeros that fill the last piece. Twenty
  // measures make 4 + 80 + 2 = 86 bytes, filled up to 100 and sent as five pieces.
  const answer = (address: number, send: Send): void => {
    const bytes = [0, 4, 0, 0, ...(registers[address]?.() ?? [])];
    bytes.push(...low16(crc16modbus(bytes)));
    while (bytes.length % PIECE > 0) bytes.push(0);
    for (let at = 0; at < bytes.length; at += PIECE) send(REPLIES, Uint8Array.from(bytes.slice(at, at + PIECE)));
  };

  const obey = (address: number, payload: readonly number[]): void => {
    if (address === MEASURE_INFO) [channel, , mode] = payload;
    // Each id takes four bytes, of which the last two are ignored: 52, 1, 0, 0 is 308. Their order
    // is also that of the values read later.
    if (address === MEASURE_LIST)
      ids = Array.from({ length: payload.length / 4 }, (_, place) => payload[4 * place] + 256 * payload[4 * place + 1]);
  };

  return {
    id: 'CALDRIX',
    name: 'Caldrix',
    uuids: ['7c8208b2-94de-11e5-8994-feff819cdc9f'],
    keys: {
      'Combustion test': () => void (mode = COMBUSTION),
      Stop: () => void (mode = STOPPED),
      // At once, as if it had been there for minutes.
      'Probe in the air': holdProbe('taken off'),
      'Probe in the flue': holdProbe('in place'),
      ...Object.fromEntries(
        Object.entries(VALVE).map(([text, hPa]) => [text, () => void (pressures = { ...PRESSURES, 70: hPa })]),
      ),
    },
    onWrite: (_characteristic, piece, send) => {
      // What was left unfinished counts no more.
      if (Date.now() - heard > SILENCE) command = [];
      heard = Date.now();
      command.push(...piece);
      // Byte 0 tells a write from a read, bytes 4 and 5 hold the address, byte 8 the payload's
      // length in pairs of bytes. A read takes 12 + 2 bytes; a write of 20 ids has length 40 and
      // takes 12 + 80 + 2 = 94.
      const [writes, , , , low, high, , , length] = command;
      const end = 12 + (writes ? 2 * length : 0);
      if (command.length < end + 2) return;
      const [payload, address] = [command.slice(12, end), low + 256 * high];
      const isSound = crc16modbus(command.slice(0, end)) === command[end] + 256 * command[end + 1];
      command = [];
      // A wrong checksum gets no answer. A sound write gets none either; its effect shows in later
      // reads.
      if (!isSound) return;
      if (writes) obey(address, payload);
      else setTimeout(() => answer(address, send), ANSWERING);
    },
  };
}
