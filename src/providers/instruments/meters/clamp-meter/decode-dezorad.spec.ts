import { describe, expect, it } from 'vitest';
import { packet } from '../../instruments.fixture';
import { decode, decode550 } from './decode-dezorad';

describe('iDVM510', () => {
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

  it.each(['', '000102810023', '0001028100a398', '000102810023a8'])('%s cannot be read', (hex) =>
    expect(decode(packet(hex))).toBeNull(),
  );
});

/** A whole packet from single bytes. */
function display(bytes: Record<number, number>, length = 30): [Uint8Array, Uint8Array] {
  const whole = new Uint8Array(length);
  Object.entries({ 0: 0xaa, ...bytes }).forEach(([at, byte]) => (whole[Number(at)] = byte));
  return [whole.slice(0, 20), whole.slice(20)];
}

describe('iDVM550', () => {
  const POWER = { 9: 0x34, 10: 0x12, 11: 0x40, 13: 0x10, 15: 0x01 };
  it.each([
    [
      'voltage',
      display({ 9: 0x98, 10: 0x23, 11: 0x10, 13: 0x60 }, 22),
      { true_value: '239.8', true_units: 'V', ac_dc: 1 },
    ],
    ['power', display(POWER), { mode: 9, exponent: 0, base_value: 1234, true_value: '1234.000', true_units: 'W' }],
    ['the field 00 FF', display({ 9: 0xff, 11: 0x10, 13: 0x20 }), { base_value: 0.1 }],
    ['no mode', display({ 9: 0x98, 10: 0x23 }), { mode: null, true_value: 'OL' }],
  ])('%s', (_name, parts, reading) => expect(decode550(...parts)).toMatchObject(reading));

  it('reads voltage and current beside a power', () => {
    const voltage = { 19: 0x98, 20: 0x23, 21: 0x90, 23: 0x20 };
    const current = { 25: 0x50, 26: 0x01, 27: 0x20, 28: 0x05 };
    expect(decode550(...display({ ...POWER, ...voltage, ...current }))).toMatchObject({
      sub1: { value: -239.8, mode: 1, units: 'V' },
      sub2: { value: 0.0015, mode: 2, units: 'mA' },
    });
    expect(decode550(...display(POWER, 29))).toBeNull();
  });
});
