/** The blank forms, drawn from the very tables that place their answers. */
import { bundled } from '../bundled.mjs';
import { box, edge, line, words } from './shapes.mjs';

const { ENERGY_STAR_PAGES, TITLE_24_PAGES } = await bundled(`
export { ENERGY_STAR_PAGES } from './src/providers/reports/forms/energy-star/energy-star-form';
export { TITLE_24_PAGES } from './src/providers/reports/forms/title24/title24-form';
`);

const BAR = '#143a6b';
const INK = '#34465a';
const FIELD = '#7f8e9d';
const PALE = '#d5dde5';
const GREEN = '#3c7a0a';
/**
 * Inches in a point, as coordinates are in inches and text sizes in points: a title of 17 is 0.236
 * high.
 */
const POINT = 1 / 72;

/** How a form looks: sizes in points, the rest in inches. */
const LETTER_SHEET = {
  title: 17,
  heading: 9.5,
  label: 8,
  small: 7,
  box: 0.17,
  check: 0.2,
  left: 0.45,
  right: 8.05,
  firstUpTo: 3.4,
};
/**
 * Narrower than the letter sheet, with larger labels. `boxShapes` compares with this very object,
 * so a copy of it would put the captions on the other side of their boxes.
 */
const SMALL_SHEET = {
  title: 16,
  heading: 12,
  label: 10,
  small: 9,
  box: 0.29,
  check: 0.25,
  left: 0.25,
  right: 5.25,
  firstUpTo: 4,
};

function labelShapes({ label, x, y, as }, look) {
  if (as === 'title') return words(x, y, look.title * POINT, label, BAR, { weight: 700 });
  if (as === 'heading')
    return (
      words(x, y, look.heading * POINT, label, BAR, { weight: 700 }) +
      line(`M${look.left} ${y + 0.055}H${look.right}`, BAR, 0.012)
    );
  // Only a plain label at the left margin gets the pale rule across the sheet. `as` is also the
  // key of the text size, so a new kind of label needs a size of that name in both looks.
  const rule = as || x !== look.left ? '' : line(`M${x} ${y + 0.045}H${look.right}`, PALE, 0.006);
  return rule + words(x, y, look[as ?? 'label'] * POINT, label, INK);
}

/** The caption of the first line of a row begins at the margin. */
function textShapes({ caption, x, y, length, height }, look) {
  // A field with a height gets no writing line.
  const rule = height === undefined ? line(`M${x} ${y + 0.035}h${length}`, FIELD, 0.008) : '';
  if (!caption) return rule;
  // On the letter sheet a field at 2.5 has its caption start at the margin, 0.45; one at 5 has it
  // end at 4.94, just before its line.
  const isFirst = x < look.firstUpTo;
  const at = isFirst ? look.left : x - 0.06;
  return rule + words(at, y, look.label * POINT, caption, INK, { anchor: isFirst ? 'start' : 'end' });
}

function boxShapes({ caption, x, y }, look) {
  // Centres the square in an area of side `check`: 0.2 and 0.17 give 0.015. On the small sheet the
  // square is the larger, 0.29 against 0.25, so the inset is -0.02 and it reaches beyond that
  // area.
  const inset = (look.check - look.box) / 2;
  const frame = box(x + inset, y + inset, look.box, look.box, '#fff', 0.03, edge(FIELD, 0.012));
  if (!caption) return frame;
  // Text is placed by its baseline, so it goes about a third of its size below the middle of the
  // box to look centred.
  const baseline = y + look.check / 2 + look.label * POINT * 0.35;
  return (
    frame +
    (look === SMALL_SHEET
      ? words(x - 0.08, baseline, look.label * POINT, caption, INK, { anchor: 'end' })
      : words(x + look.check + 0.02, baseline, look.small * POINT, caption, INK))
  );
}

/** Several answers may share a box. */
const isNew = (field, at, fields) =>
  !fields.slice(0, at).some((other) => Math.hypot(other.x - field.x, other.y - field.y) < 0.05);

/** Boxes cover the lines that they touch. */
const blank = (fields, look) =>
  [
    ...fields.filter((field) => 'label' in field).map((field) => labelShapes(field, look)),
    ...fields.filter((field) => 'answer' in field).map((field) => textShapes(field, look)),
    ...fields
      .filter((field) => 'isChecked' in field)
      .filter(isNew)
      .map((field) => boxShapes(field, look)),
  ].join('');

/**
 * Pixels for one inch: a page 8.5 inches wide becomes 1700 pixels wide.
 */
const PIXELS_TO_INCH = 200;
const pages = (all, look) =>
  all.map(({ picture, width, height, fields }) => ({
    pixels: [Math.round(width * PIXELS_TO_INCH), Math.round(height * PIXELS_TO_INCH)],
    frame: [width, height],
    pictures: { [picture]: box(0, 0, width, height, '#fff') + blank(fields, look) },
  }));

const CHECK = line('M5 12.5l4.5 4.5L19.5 6.5', GREEN, 3.4);

/**
 * The check mark comes twice because PNG files are saved with a transparent ground, while JPEG has
 * no transparency and needs the white box beneath.
 */
export const FORM_PICTURES = [
  ...pages(ENERGY_STAR_PAGES, LETTER_SHEET),
  ...pages(TITLE_24_PAGES, SMALL_SHEET),
  {
    pixels: [96, 96],
    frame: [24, 24],
    pictures: { 'check.png': CHECK, 'check.jpg': box(0, 0, 24, 24, '#fff') + CHECK },
  },
];
