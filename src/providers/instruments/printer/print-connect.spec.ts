/*
 * Drives PrintConnect against a simulated Bluetooth printer and checks what reaches the paper, in
 * which pieces it was written and what is left running afterwards. Most tests take a fresh world
 * with one printer already switched on, hand over a receipt, move the fake clock on and then read
 * the printer. The clock has to be moved because the print methods return nothing to wait for: the
 * search, the settling time and any failure happen behind them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBench } from '../../../../local/instruments/bench';
import { BluetoothWorld } from '../../../../local/instruments/bluetooth-world';
import { SimulatedPrinter } from '../../../../local/instruments/receipt-printer';
import { loadReceiptWriter } from '../../../platform/receipt-writer/load-receipt-writer';
import { PrintConnect } from './print-connect';

/** Black on the left half, white on the right one. */
function halfBlack(width: number, height: number): HTMLImageElement {
  // Four bytes make a pixel, so the byte at % 4 === 3 is the alpha, kept opaque, and (at >> 2) %
  // width is the column. At a width of 320, columns 0 to 159 are black and 160 to 319 white.
  const data = Uint8ClampedArray.from({ length: width * height * 4 }, (_, at) =>
    at % 4 === 3 || (at >> 2) % width >= width / 2 ? 255 : 0,
  );
  return { width, height, data } as unknown as HTMLImageElement;
}

await loadReceiptWriter();

function printerBench(system: 'android' | 'ios' = 'android', name?: string) {
  const world = new BluetoothWorld();
  const printer = new SimulatedPrinter(name);
  world.add(printer);
  world.power(printer.id, true);
  const loadPicture = vi.fn(async (address: string) =>
    address.startsWith('assets') ? halfBlack(320, 64) : halfBlack(400, 200),
  );
  const webAddress = 'https://example.com/app';
  const print = new PrintConnect({
    ble: world.ble,
    device: { onDevice: true, system },
    webAddress,
    inPlaceOfScans: (work) => work(),
    loadReceiptWriter,
    loadPicture,
  });
  return { world, printer, print, loadPicture };
}

const after = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const RULE = '-'.repeat(32);

it.each(['android', 'ios'] as const)('prints a receipt that can be read, on %s', async (system) => {
  const { print, printer, world } = printerBench(system);
  print.sendToPrinter([
    { type: 'header', value: 'Customer:' },
    { value: 'Zoë Müller' },
    { type: 'newline' },
    { label: 'Make', value: 'X' },
    { label: 'Return (°F):', value: '75.0' },
    { label: 'Condenser:', value: '' },
    { value: '' },
    { label: 'Notes', value: 'Filter\nchanged, \x1b@\x1dV\x00coil cleaned and rinsed' },
  ]);
  await after(20_000);
  const { lines, pictures, codes } = printer.paper;
  const shown = lines.map(({ text }) => text.trimEnd()).join('\n');
  expect(shown.trim()).toBe(
    [
      RULE,
      '',
      'Customer:',
      'Zoë Müller',
      '',
      'Make: X',
      'Return (°F): 75.0',
      'Condenser:',
      'Notes: Filter changed, @Vcoil',
      'cleaned and rinsed',
      '',
      '       Powered by Zelvora',
      RULE,
    ].join('\n'),
  );
  expect(lines.filter(({ bold, underline }) => bold || underline).map(({ text }) => text)).toEqual(['Customer:']);
  expect(codes).toEqual(['https://example.com/app']);
  expect(pictures.map(({ width, rows }) => [width, rows.length])).toEqual([[320, 64]]);
  expect(pictures[0].rows[10]).toBe('#'.repeat(160) + ' '.repeat(160));
  expect(world.isConnected(printer.id)).toBe(false);
});

it('prints a picture above the lines', async () => {
  const { print, printer } = printerBench();
  print.sendToPrinter([{ label: 'Make', value: 'X' }], 'data:image/png;base64,');
  await after(20_000);
  expect(printer.paper.pictures.map(({ width, rows }) => [width, rows.length])).toEqual([
    [320, 64],
    [400, 200],
  ]);
});

it('prints nothing when the picture does not load', async () => {
  const { print, printer, loadPicture } = printerBench();
  loadPicture.mockRejectedValue(new Error('no such file'));
  print.sendToPrinter([{ value: 'a' }], 'missing.png');
  await after(20_000);
  expect(printer.writes).toEqual([]);
  // No search has begun, so the one timer left belongs to the simulated printer that is switched
  // on; the last test finds none once it is off.
  expect(vi.getTimerCount()).toBe(1);
});

// Android gets ceil(length / 500) pieces, the last one ending at the length: 1234 makes three, and
// 1000 makes two without an empty third. iOS gets everything in one write after the settling
// second.
it.each([
  ['android', 1234, [500, 500, 234]],
  ['android', 1000, [500, 500]],
  ['ios', 1234, [1234]],
] as const)('writes on %s %i bytes in pieces of %j', async (system, length, pieces) => {
  const { print, printer } = printerBench(system);
  const bytes = Uint8Array.from({ length }, (_, at) => at % 251);
  print.print(bytes);
  await after(5000);
  expect(printer.writes.map((piece) => piece.length)).toEqual(pieces);
  expect(printer.bytes).toEqual(bytes);
});

it('two receipts come out one after the other', async () => {
  const { print, printer } = printerBench();
  // Neither call waits for the other, so the order rests on the promise chain in print. Each
  // receipt makes pieces of 500 and 100 bytes, and those of the second must not slip between those
  // of the first.
  print.print(new Uint8Array(600).fill(1));
  print.print(new Uint8Array(600).fill(2));
  await after(10_000);
  expect(printer.writes.map(([first]) => first)).toEqual([1, 1, 2, 2]);
});

it('stops at the piece that fails, and prints the next receipt', async () => {
  const { print, printer, world } = printerBench();
  // The first write drops the link instead of being recorded. Of the three pieces that 1200 bytes
  // make, one is tried, and the queue stays usable for the next receipt.
  const onWrite = vi.spyOn(printer, 'onWrite').mockImplementationOnce(() => world.dropLink(printer.id));
  print.print(new Uint8Array(1200));
  await after(5000);
  expect(onWrite).toHaveBeenCalledTimes(1);
  print.print(new Uint8Array(300));
  await after(5000);
  expect(printer.writes.map((piece) => piece.length)).toEqual([300]);
});

it('prints while probes stream, and lets them stream on', async () => {
  const { bluetooth, engine, simulation, stream } = createBench();
  const { world } = simulation;
  await bluetooth.loaded;
  simulation.power('Fieldpiece probes');
  stream('fp');
  await after(14_900);
  simulation.power('Receipt printer');
  const print = new PrintConnect({
    ble: world.ble,
    device: { onDevice: true, system: 'android' },
    webAddress: '',
    inPlaceOfScans: (work) => bluetooth.inPlaceOfScans(work),
    loadReceiptWriter,
    loadPicture: vi.fn(),
  });
  print.print(new Uint8Array(10));
  await after(2000);
  const printer = world.instruments.find((instrument) => instrument instanceof SimulatedPrinter);
  expect(printer?.writes).toHaveLength(1);
  // Emptied by hand, so that a value found later must come from a packet received after printing.
  engine.data.pressure_condenser = null;
  await after(2000);
  expect(engine.data.pressure_condenser).toBeGreaterThan(100);
});

it('leaves a printer of another name alone, and ends its search', async () => {
  const { print, printer, world } = printerBench('android', 'ZV Printer 2');
  const connect = vi.spyOn(world.ble, 'connect');
  print.print(new Uint8Array(10));
  await after(16_000);
  // Switching the printer off ends its own timer, so a count of zero shows that the search limit
  // left none behind.
  world.power(printer.id, false);
  expect(connect).not.toHaveBeenCalled();
  expect(vi.getTimerCount()).toBe(0);
});
