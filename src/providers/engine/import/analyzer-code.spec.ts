/*
 * Checks how an analyzer's QR text is cut into a test and how the engine stores it. The first
 * cases call the reader alone; the others pass the text through the engine's decoder and
 * controller, and look at the values, their sources and what was told.
 */
import { describe, expect, it } from 'vitest';
import { demoEngine } from '../fixtures/demo.fixture';
import { readAnalyzerCode } from './analyzer-code';

const READINGS = 'B23C5.3H3D47E92F56G7.3I20J150';

describe('the QR code of a combustion analyzer', () => {
  // The two digits before the units pick the fuel from the analyzer's own list: 02 is a different
  // oil for each, and 06 lies past the end of the shorter one. The next digit leaves 20 and 150 as
  // texts, or has them converted to 68 and 302.
  it.each([
    [
      `00093015P0317200200${READINGS}K0.1`,
      {
        analyzer_type: 'Insight Plus',
        record_type: 'Combustion',
        time: '09:30:15 PM',
        date: '03/17/20',
        fuel_type: 'Oil #4',
        units_pressure: 'inH2O',
        temperature_air: 68,
        temperature_stack: 302,
        pressure: '0.1',
      },
    ],
    [
      `10093015Z0317200210${READINGS}`,
      {
        analyzer_type: 'Intech',
        time: '09:30:15 ',
        fuel_type: 'Oil #6',
        units_pressure: '',
        temperature_air: '20',
        temperature_stack: '150',
      },
    ],
    [`10093015A0317200610${READINGS}`, { time: '09:30:15 AM', fuel_type: undefined, co: '23', o2_ref: '3', o2: '7.3' }],
  ])('is read: %s', (text, test) => expect(readAnalyzerCode(text)).toMatchObject(test));

  it('fills the cell on the screen, and leaves out what is no number', () => {
    const { engine, told } = demoEngine();
    engine.active_heating_stage_or_cell = '_cell_3';
    engine.data_heating.co = 5;
    engine.decodedDataController(engine.qrDecoder(`10093015Z0317200010${READINGS.replace('B23', 'B---')}`));
    expect(engine.data_heating).toMatchObject({ co: 5, o2_cell_3: '7.3', efficiency_gcv_cell_3: '92' });
    expect([engine.data_heating.co_cell_3, engine.source_heating.co_cell_3]).toEqual([undefined, undefined]);
    expect(engine.source_heating.temperature_stack_cell_3).toBe('Bacharach');
    expect(told).toEqual([]);
  });

  // The first marker must stand right after the 19 characters of the header; in the second text it
  // comes one place late. In the fourth, two markers have changed places.
  it.each([
    'https://example.com/products/BCHDEFGIJ',
    `https://example.com/${READINGS}`,
    READINGS,
    `00093015P0317200200${READINGS.replace('G7.3I20', 'I20G7.3')}`,
    '',
  ])('refuses another code: %s', (text) => {
    const { engine, told } = demoEngine();
    // A copy, since comparing the object with itself would hide a change.
    const before = { ...engine.data_heating };
    engine.decodedDataController(engine.qrDecoder(text));
    expect(engine.data_heating).toEqual(before);
    expect(engine.source_heating).toEqual({});
    expect(told).toHaveLength(1);
  });
});
