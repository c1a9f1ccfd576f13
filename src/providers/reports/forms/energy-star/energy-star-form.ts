/*
 * Puts the checklist's two sheets together and draws them for one test. For each page drawForm
 * lays down the picture of the blank form, then the marks for its answers. The second sheet holds
 * only labels and pen lines with empty answers, so nothing is printed over its picture.
 */
import { LETTER, type Page } from '../../paper/drawing';
import type { Typeface } from '../../paper/typeface';
import type { TestRecords } from '../../report-records';
import { drawForm, type FormPage, type FormStyle } from '../form';
import { AIRFLOW } from './airflow';
import { CHARGE } from './charge';
import { heading, line, MARGIN, type Field } from './fields';
import { HOUSE } from './house';

const STYLE: FormStyle = {
  paper: LETTER,
  type: { size: 8, style: 'bold' },
  check: { picture: 'check.png', size: 0.2 },
};

/** A line for a pen. */
const penLine = (caption: string, x: number, y: number, length: number): Field => line(caption, x, y, length, () => '');

/**
 * The twenty lines for remarks run from 2 to 2 + 19 * 0.34 = 8.46, which leaves them clear of the
 * heading at 9.1.
 */
const BY_HAND: Field[] = [
  { label: 'HVAC commissioning checklist', x: MARGIN, y: 0.8, as: 'title' },
  { label: 'Energy Star project, page 2', x: MARGIN, y: 1.08 },
  heading('5  Remarks', 1.6),
  ...Array.from({ length: 20 }, (_, row) => penLine('', MARGIN, 2 + row * 0.34, 7.6)),
  heading('6  Signatures', 9.1),
  penLine('Contractor', 1.625, 9.6, 3.4),
  penLine('Date', 6, 9.6, 2.05),
  penLine('Customer', 1.625, 10.1, 3.4),
  penLine('Date', 6, 10.1, 2.05),
];

export const ENERGY_STAR_PAGES: readonly FormPage<TestRecords>[] = [
  {
    picture: 'energy-star-1.jpg',
    ...LETTER,
    fields: [...HOUSE, ...CHARGE, ...AIRFLOW],
  },
  { picture: 'energy-star-2.jpg', ...LETTER, fields: BY_HAND },
];

/** The checklist of an Energy Star project, in the engine's own units. */
export const energyStarForm = (face: Typeface, records: TestRecords): Page[] =>
  ENERGY_STAR_PAGES.map((page) => drawForm(face, STYLE, page, records));
