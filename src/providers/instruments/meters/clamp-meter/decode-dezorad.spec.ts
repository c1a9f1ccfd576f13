/*
 * Checks the decoding of both packet formats without any link or timer. Packets are built byte by
 * byte or from hex text, go through decode or decode550, and the resulting reading is compared in
 * part. The range table and the iDVM510 cases cover the choice of unit, range and decimals, which
 * both decoders share. The iDVM550 cases concentrate on finding digits, prefix and mode among the
 * display bits, and on joining the two parts of a packet.
 */
import { describe, expect, it } from 'vitest';
import { packet } from '../../instruments.fixture';
import { decode, decode550 } from './decode-dezorad';

/**
 * The ohm sign U+2126, not the Greek capital omega U+03A9. The two look alike but are different
 * strings, so typing the letter here would fail the comparison.
 */
const OHM = '\u2126';

/** The digits 1234 in each mode, from a power of ten on that rises by one, with the end of each range. */
const RANGES = [
  [1, 'V', -4, '123.4 mV of 600, 1.234 V of 6, 12.34 V of 60, 123.4 V of 600, 1234 V of 1000'],
  [2, 'A', -7, '123.4 μA of 600, 1234 μA of 6000, 12.34 mA of 60, 123.4 mA of 600, 1.234 A of 10, 12.34 A of 10'],
  [3, 'Hz', -3, '1.234 Hz of 6, 12.34 Hz of 60, 123.4 Hz of 1000'],
  [3, 'Hz', 0, '1.234 kHz of 6, 12.34 kHz of 66, 123.4 kHz of 600'],
  [3, 'Hz', 3, '1.234 MHz of 6, 12.34 MHz of 60, 123.4 MHz of 600'],
  [5, 'F', -12, '1.234 nF of 10, 12.34 nF of 100, 123.4 nF of 1000'],
  [5, 'F', -9, '1.234 μF of 10, 12.34 μF of 100, 123.4 μF of 1000'],
  [5, 'F', -6, '1.234 mF of 10, 12.34 mF of 100, 123.4 mF of 1000'],
  [6, OHM, -3, `1.234 ${OHM} of 10, 12.34 ${OHM} of 100, 123.4 ${OHM} of 1000`],
  [6, OHM, 0, `1.234 k${OHM} of 10, 12.34 k${OHM} of 100, 123.4 k${OHM} of 1000`],
  [6, OHM, 3, `1.234 M${OHM} of 10, 12.34 M${OHM} of 100`],
  [7, '°C', 0, '1234 °C of 60'],
  [8, '°F', 0, '1234 °F of 140'],
  [9, 'W', -3, '1.234 W of 10, 12.34 W of 100, 123.4 W of 1000'],
  [9, 'W', 0, '1234.000 W of 10, 12340.00 W of 100, 123400.0 W of 1000, 1234000 W of 1000'],
] as const;

it.each(RANGES)('mode %i, in %s from 10^%i on: %s', (mode, unit, lowest, ranges) => {
  // The position in the list gives the power of ten. For volts from -4 on, the third entry has
  // power -2, and 1234 becomes 12.34 V. The range follows from mode and power alone, which is why
  // 1234 may stand beside a smaller maximum such as 60.
  ranges.split(', ').forEach((range, step) => {
    const power = lowest + step;
    // The power travels as a sign bit and a magnitude, not as two's complement: -4 is sent as 0x80
    // + 4 = 0x84. The assertion holds because seven bytes with decimal digits always decode.
    const read = (flags: number, sign: number) =>
      decode(Uint8Array.of(0, mode, flags, power < 0 ? 0x80 - power : power, sign, 0x12, 0x34))!;
    // Flag 0x02 sets ac_dc, which puts the lower end of a voltage or current range at 0. The
    // second packet leaves it clear and sets the sign in bit 7 of its byte.
    const alternating = read(0x02, 0);
    const negative = read(0, 0x80);
    expect(`${alternating.true_value} ${alternating.true_units} of ${alternating.max_range}`).toBe(range);
    // The expected number is parsed from text, as shifted does it. Multiplying 1234 by a power of
    // ten could differ in the last binary places and miss this exact comparison.
    expect(alternating).toMatchObject({ base_value: Number(`1234e${power}`), base_units: unit, min_range: 0 });
    // Only a direct voltage or current has a range below nothing.
    expect(negative.min_range).toBe(mode <= 2 ? -alternating.max_range : 0);
    expect(negative.true_value).toBe(`-${alternating.true_value}`);
  });
});

describe('each sign on the display stands for itself', () => {
  const SIGNS = ['ac_dc', 'hold', 'continuity', 'rel_or_ncv', 'diode', 'low_battery'] as const;
  // Collects all the signs that are lit, so comparing with a list of one also proves that no
  // neighbouring bit is taken for another sign.
  const shown = (reading: ReturnType<typeof decode>) => SIGNS.filter((sign) => reading![sign]);
  const BITS_510 = { ac_dc: 1, hold: 2, continuity: 3, rel_or_ncv: 4, diode: 5, low_battery: 6 };
  // Byte index in the joined packet, then the bit within that byte.
  const BITS_550 = {
    ac_dc: [13, 6],
    hold: [14, 7],
    continuity: [12, 5],
    rel_or_ncv: [14, 2],
    diode: [12, 6],
    low_battery: [12, 7],
  };
  it.each(SIGNS)('%s', (sign) => {
    expect(shown(decode(Uint8Array.of(0, 1, 1 << BITS_510[sign], 0, 0, 0x12, 0x34)))).toEqual([sign]);
    const [at, bit] = BITS_550[sign];
    // No mode bit is lit here, so the value reads as overload. The packet still decodes, and its
    // signs can be checked.
    expect(shown(decode550(...display({ [at]: 1 << bit })))).toEqual([sign]);
  });
});

describe('iDVM510', () => {
  // In the first case 81 is the power -1 and 2398 the digits, giving 239.8. Mode 0 reduces its
  // value to 0 or 1, so even eeee reads 0 there instead of OL. An unknown mode, or a power without
  // a range, keeps its number but gets no unit and a maximum of 0.
  it.each([
    ['00010281002398', { mode: 1, ac_dc: 1, base_value: 239.8, true_value: '239.8', true_units: 'V', min_range: 0 }],
    ['00210081001234', { ac_dc: 0, true_value: '123.4', min_range: -600, max_range: 600, rounding: 1 }],
    ['00010084800123', { sign: -1, base_value: -0.0123, true_value: '-12.3', true_units: 'mV' }],
    ['0002008400ffff', { base_value: 'OL', true_value: 'OL', true_units: 'mA' }],
    ['0000008000eeee', { base_value: 0, true_value: '0', true_units: 'NCV', trend_min_range: 1 }],
    ['000b0081001234', { mode: null, true_value: '123.4', true_units: '', max_range: 0 }],
    ['00010001001234', { base_value: 12340, true_units: '', rounding: 1, max_range: 0 }],
    ['0005008c001005', { true_value: '1.005', true_units: 'nF', base_value: 1.005e-9 }],
  ])('%s', (hex, reading) => expect(decode(packet(hex))).toMatchObject(reading));

  // The first two are shorter than seven bytes; the others have a half-byte of a, which is no
  // decimal digit.
  it.each(['', '000102810023', '0001028100a398', '000102810023a8'])('%s cannot be read', (hex) =>
    expect(decode(packet(hex))).toBeNull(),
  );
});

/** A whole packet from single bytes. */
function display(bytes: Record<number, number>, length = 30): [Uint8Array, Uint8Array] {
  const whole = new Uint8Array(length);
  Object.entries({ 0: 0xaa, ...bytes }).forEach(([at, byte]) => (whole[Number(at)] = byte));
  // The cut comes after 20 bytes, so index 20 of the whole packet is the first byte of the second
  // part.
  return [whole.slice(0, 20), whole.slice(20)];
}

describe('iDVM550', () => {
  // The low pair of digits comes first: 0x34 at 9 and 0x12 at 10 read as 1234.
  const DIGITS = { 9: 0x34, 10: 0x12 };
  // Byte 11 gives three decimals (-3) and byte 13 the prefix kilo (+3), so the exponent is 0 and
  // 1234 stands for 1234 W.
  const POWER = { 9: 0x34, 10: 0x12, 11: 0x40, 13: 0x10, 15: 0x01 };
  // For the current, 0x10 in byte 11 means -1 and 0x08 in byte 12 means -6. Together they give
  // 1234e-7 A, shown as 123.4 μA. The field 00 FF counts as the digit 1, and one decimal makes it
  // 0.1.
  it.each([
    [
      'voltage',
      display({ 9: 0x98, 10: 0x23, 11: 0x10, 13: 0x60 }, 22),
      { true_value: '239.8', true_units: 'V', ac_dc: 1 },
    ],
    ['power', display(POWER), { mode: 9, exponent: 0, base_value: 1234, true_value: '1234.000', true_units: 'W' }],
    ['the field 00 FF', display({ 9: 0xff, 11: 0x10, 13: 0x20 }), { base_value: 0.1 }],
    // Digits, decimal point, prefix and mode are lit one by one.
    ['current', display({ ...DIGITS, 11: 0x10, 12: 0x08 | 0x01 }), { true_value: '123.4', true_units: 'μA' }],
    ['small current', display({ ...DIGITS, 11: 0x20, 12: 0x04 | 0x01 }), { true_value: '12.34', true_units: 'mA' }],
    ['frequency', display({ ...DIGITS, 11: 0x20, 13: 0x10 | 0x02 }), { true_value: '12.34', true_units: 'kHz' }],
    ['capacitance', display({ ...DIGITS, 11: 0x40, 12: 0x10 | 0x02 }), { true_value: '1.234', true_units: 'nF' }],
    ['resistance', display({ ...DIGITS, 11: 0x20, 13: 0x08 | 0x04 }), { true_value: '12.34', true_units: `M${OHM}` }],
    ['a field nearby', display({ ...DIGITS, 14: 0x40 }), { mode: 0, true_value: '1', true_units: 'NCV' }],
    ['a negative voltage', display({ ...DIGITS, 11: 0x90, 13: 0x20 }), { true_value: '-123.4', min_range: -600 }],
    ['no mode', display({ 9: 0x98, 10: 0x23 }), { mode: null, true_value: 'OL' }],
  ])('%s', (_name, parts, reading) => expect(decode550(...parts)).toMatchObject(reading));

  it('reads voltage and current beside a power', () => {
    // The digits of the voltage lie across the cut, at 19 and 20, so they read correctly only once
    // the parts are joined. 0x90 holds both the sign and one decimal: -239.8.
    const voltage = { 19: 0x98, 20: 0x23, 21: 0x90, 23: 0x20 };
    // Digits 0150 with two decimals and the prefix milli: 150e-5 = 0.0015 A. The value stays in
    // amperes although the unit shown is mA.
    const current = { 25: 0x50, 26: 0x01, 27: 0x20, 28: 0x05 };
    expect(decode550(...display({ ...POWER, ...voltage, ...current }))).toMatchObject({
      sub1: { value: -239.8, mode: 1, units: 'V' },
      sub2: { value: 0.0015, mode: 2, units: 'mA' },
    });
    // A power needs all 30 bytes because the second reading beside it ends there; other modes
    // manage with fewer.
    expect(decode550(...display(POWER, 29))).toBeNull();
  });
});
