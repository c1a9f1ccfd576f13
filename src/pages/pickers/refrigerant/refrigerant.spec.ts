/*
 * Checks the rules around choosing a refrigerant: the order of favourites after a drag, what a
 * search finds and in which order, the notice about high glide blends, and which project a choice
 * reaches. Searches run on the engine's own refrigerant table, so a change to that table can make
 * them fail too.
 */
import { expect, it, vi } from 'vitest';
import { createEngine } from '../../../providers/engine/create-engine';
import { moveFavourite } from '../shared/favourites';
import { HighGlide } from './high-glide';
import { programRows, recordsOf, searchRefrigerants } from './refrigerant-rows';
import { takeRefrigerant } from './take-refrigerant';

const { refrigerants } = createEngine().engine;
const [R458A] = recordsOf(refrigerants, ['R458A']);

// Moves count only the three names that have a record. For 0 to 1 the visible order becomes R22,
// R410A, R404A; R410A is therefore put right before R404A in the full list, which leaves 'lost'
// behind R22.
it.each([
  [{ from: 0, to: 1 }, ['gone', 'R22', 'lost', 'R410A', 'R404A']],
  [{ from: 0, to: 2 }, ['gone', 'R22', 'lost', 'R404A', 'R410A']],
  [{ from: 2, to: 0 }, ['gone', 'R404A', 'R410A', 'R22', 'lost']],
])('keeps favourites without a record in their place when rows move %o', (move, expected) => {
  const names = ['gone', 'R410A', 'R22', 'lost', 'R404A'];
  expect(moveFavourite(names, ['R410A', 'R22', 'R404A'], move)).toEqual(expected);
});

// 'kelmo' occurs in the text of the row, and 'high_glide' is the name of a field, found because
// the whole record is searched as JSON. Spaces count: 'R22 ' finds nothing, while a text of spaces
// alone gives the full table.
it.each([
  ['r458a', ['R458A']],
  ['high_glide', refrigerants.filter(({ high_glide }) => high_glide).map(({ name }) => name)],
  ['kelmo', ['R458A']],
  ['R22 ', []],
  ['  ', refrigerants.map(({ name }) => name)],
])('finds refrigerants by "%s"', (text, names) => {
  expect(searchRefrigerants(refrigerants, text).map(({ name }) => name)).toEqual(names);
});

it('shows the refrigerant first whose name was searched for', () => {
  expect(searchRefrigerants(refrigerants, '448')[0].name).toBe('R448A');
  // Only the first seven are compared, since records that match merely in another field may follow
  // the names.
  expect(
    searchRefrigerants(refrigerants, '407')
      .slice(0, 7)
      .map(({ name }) => name),
  ).toEqual(['R407A', 'R407B', 'R407C', 'R407D', 'R407E', 'R407F', 'R407H']);
});

// A permitted name without a record would be left out silently, so this fails if the table loses
// one or spells it differently.
it('has a row for every refrigerant that the programs allow', () => {
  expect(programRows(refrigerants).map(({ value }) => value)).toEqual(['R22', 'R407A', 'R410A']);
});

// The columns are the answer, the partner's address, whether the choice goes on, whether the
// notice is silenced, and how often the browser opens.
it.each([
  ['Dismiss', 'https://partner.example', true, false, 0],
  ['Do Not Show Again', 'https://partner.example', true, true, 0],
  ['Learn More', 'https://partner.example', false, false, 1],
  ['Learn More', 'javascript:alert(1)', false, false, 0],
  [null, 'https://partner.example', false, false, 0],
])('answers the notice of a high glide with %s (%s)', async (answer, partnerURL, accepted, silent, opened) => {
  const vars = { popups_do_not_show: { high_glide_refrigerant_popup: false }, savePopupSettings: vi.fn() };
  const browser = { outside: vi.fn() };
  const dialogs = createEngine().engine.collaborators.dialogs;
  // The dialog is replaced by its answer, so the case does not depend on which buttons were
  // offered.
  vi.spyOn(dialogs, 'ask').mockResolvedValue(answer);
  const notice = new HighGlide(dialogs, vars, browser, { partnerURL });
  expect(await notice.accepted(R458A)).toBe(accepted);
  expect(vars.popups_do_not_show.high_glide_refrigerant_popup).toBe(silent);
  expect(vars.savePopupSettings).toHaveBeenCalledTimes(silent ? 1 : 0);
  expect(browser.outside).toHaveBeenCalledTimes(opened);
});

it('lets the engine follow the active project only, and keeps what its record holds', () => {
  const { engine, globals } = createEngine();
  engine.makeRefrigerantActive('R22');
  globals.projects['other'] = { equipmentKey: 'others' };
  globals.equipment['others'] = {};
  // The record of the inactive project takes the refrigerant while the engine stays on R22.
  takeRefrigerant(engine, globals, 'other', R458A);
  expect(globals.equipment['others'].refrigerant?.name).toBe('R458A');
  expect(engine.refrigerant.name).toBe('R22');

  const record = globals.equipmentOf()!;
  // Entered in the record only, not in the engine. Copying the engine back into the record would
  // lose it, which the last expectation would show.
  record.tonnage_nominal = '4.5';
  takeRefrigerant(engine, globals, globals.activeProject!, R458A);
  expect(engine.refrigerant).toMatchObject({ name: 'R458A', evaporator_upper_bounds: expect.any(Number) });
  expect(record).toMatchObject({ refrigerant: { name: 'R458A' }, tonnage_nominal: '4.5' });
});
