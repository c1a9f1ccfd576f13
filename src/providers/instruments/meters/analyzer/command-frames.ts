import { crc16modbus } from '../../../engine/formulas/crc';

/** The blocks of registers that the analyzer answers for; each names its reply. */
export const BLOCKS = {
  deviceinfo: { address: 1800, registers: 42 },
  measureinfo: { address: 1842, registers: 2 },
  devicestatus: { address: 1844, registers: 2 },
  measureiddictionary: { address: 2000, registers: 40 },
  measurelist: { address: 3000, registers: 40 },
} as const;
export type ReplyLabel = keyof typeof BLOCKS;

/** What the measure list is to hold. The readings come back in this order. */
const MEASURE_IDS: readonly number[] = [
  54, 56, 308, 20, 22, 310, 312, 316, 306, 326, 318, 24, 154, 214, 124, 92, 276, 58, 60, 70,
];

function frame(isWrite: boolean, block: ReplyLabel, payload: readonly number[] = []): Uint8Array {
  const { address, registers } = BLOCKS[block];
  const bytes = [Number(isWrite), 4, 0, 0, address & 0xff, address >> 8, 0, 0, registers, 0, 0, 0, ...payload];
  const crc = crc16modbus(bytes);
  return Uint8Array.of(...bytes, crc & 0xff, crc >> 8);
}

export const readFrame = (block: ReplyLabel): Uint8Array => frame(false, block);

/** What the analyzer is told to do, and what it reports of itself. */
export const MODE = { stopped: 0, combustion: 1, pressure: 3, gas: 4, zero: 7 } as const;
export const CHANNEL = { draft: 58, differential: 60, pressure: 70 } as const;

const NO_CHANNEL = 255;

export const measureInfoFrame = (mode: number, channel = NO_CHANNEL): Uint8Array =>
  frame(true, 'measureinfo', [channel, 255, mode, 255]);

export const measureListFrame = (): Uint8Array =>
  frame(
    true,
    'measurelist',
    MEASURE_IDS.flatMap((id) => [id & 0xff, id >> 8, 0, 0]),
  );

/** No write carries more bytes. */
const PIECE = 20;
export const inPieces = (bytes: Uint8Array): Uint8Array[] =>
  Array.from({ length: Math.ceil(bytes.length / PIECE) }, (_, piece) =>
    bytes.slice(piece * PIECE, (piece + 1) * PIECE),
  );
