/*
 * Checks that GasRating derives the third furnace figure while another is typed key by key, and
 * that separate entries build on each other. A helper plays the keyboard: it writes each longer
 * prefix into the record, reports it, then closes the entry.
 */
import { describe, expect, it } from 'vitest';
import type { EquipmentRecord } from '../../global-vars/records';
import { GAS_FIELDS, GasRating, type GasFigure } from './gas-rating';

/** Types a figure digit by digit and leaves its entry. */
function type(equipment: EquipmentRecord, figure: GasFigure, text: string, rating = new GasRating()): EquipmentRecord {
  for (let length = 1; length <= text.length; length++) {
    // The field must be written before edit runs, since edit reads the new text from the record.
    equipment[GAS_FIELDS[figure]] = text.slice(0, length);
    rating.edit(equipment, figure);
  }
  // Drops the figures remembered from before the first key, so the next entry with the same rating
  // starts from the record as it now stands.
  rating.finish();
  return equipment;
}

describe('the rated input, efficiency and output of a furnace', () => {
  it.each<[string, EquipmentRecord, GasFigure, string, EquipmentRecord]>([
    ['output from both', { gas_input_rated: 100000 }, 'efficiency', '80', { gas_output_rated: '80000' }],
    ['input from both', { gas_efficiency_rated: '80' }, 'output', '64000', { gas_input_rated: '80000' }],
    ['efficiency from both', { gas_input_rated: '100000' }, 'output', '75000', { gas_efficiency_rated: '75.0' }],
    [
      'a changed output against the efficiency',
      { gas_input_rated: '100000', gas_efficiency_rated: '80', gas_output_rated: '80000' },
      'output',
      '90000',
      { gas_input_rated: '100000', gas_efficiency_rated: '90.0' },
    ],
    ['nothing while two are missing', {}, 'output', '90000', { gas_output_rated: '90000' }],
    ['nothing from a zero', { gas_efficiency_rated: 0 }, 'input', '90000', { gas_efficiency_rated: 0 }],
    [
      "nothing beside the maker's own output",
      { gas_input_rated: '100000', gas_output_rated_custom: true, gas_calculated: 'output' },
      'efficiency',
      '80',
      { gas_calculated: null },
    ],
  ])('give %s, typed digit by digit', (_what, before, figure, text, after) => {
    // The helper changes its record in place, hence the copy; only the fields listed in the
    // expectation are compared.
    expect(type({ ...before }, figure, text)).toMatchObject(after);
  });

  it('follow the entries one after the other', () => {
    const rating = new GasRating();
    const equipment = type({ gas_efficiency_rated: '80' }, 'output', '64000', rating);
    // The efficiency is known and its rule comes first, so the output is replaced: 80 / 100 *
    // 100000 = 80000.
    type(equipment, 'input', '100000', rating);
    expect(equipment).toMatchObject({
      gas_efficiency_rated: '80',
      gas_output_rated: '80000',
      gas_calculated: 'output',
    });
  });
});
