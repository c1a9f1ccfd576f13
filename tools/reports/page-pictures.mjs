/** What the pages of a system report are decorated with: bands, logos, section pictures and icons. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { bundled } from '../bundled.mjs';
import { arc, box, disc, edge, line, moved, spoke, words } from './shapes.mjs';

/**
 * The instrument icons take their names and letters from the table that the report uses, so an
 * instrument added there is drawn here too.
 */
const { INSTRUMENTS } = await bundled("export { INSTRUMENTS } from './src/providers/reports/system-test/badges';");

const BAR = '#143a6b';
const ON_BAR = '#21497e';
const IDEAL = '#89c92e';
const GREY = '#34465a';
const FIELD = '#7f8e9d';
const GREEN = '#3c7a0a';
const BOLD = { weight: 700 };
/**
 * Inches in a point, for the frames measured in inches. The section pictures and icons have frames
 * of 100 and 24 units and give their text sizes in those.
 */
const POINT = 1 / 72;

/** The dial of the measuring screen, faint enough to be printed over. */
function dial(x, y, r, ...marks) {
  // Steps of 5.6 degrees make 51 ticks over the 280 degrees from -230 to 50. Every fifth is longer
  // and twice as thick: at a radius of 2 it runs from 1.56 to 1.76, the others from 1.66.
  const ticks = [];
  for (let step = 0; step <= 50; step++)
    ticks.push(spoke(-230 + step * 5.6, r * 0.88, r * (step % 5 ? 0.83 : 0.78), ON_BAR, r * (step % 5 ? 0.005 : 0.01)));
  // The marks come last, so that they lie over the ring, and are given relative to the dial's
  // centre, as `moved` shifts them with it.
  return moved(x, y, arc(-230, 50, r, ON_BAR, r * 0.12), ...ticks, ...marks);
}

/**
 * The rule takes the lowest 0.06 of the band, from 0.94 to 1, so a change of its height needs a
 * change of its start.
 */
const programHeader = (name, ground, rule, ink) =>
  box(0, 0, 8.5, 1, ground) + box(0, 0.94, 8.5, 0.06, rule) + words(0.25, 0.42, 17 * POINT, name, ink, BOLD);

/** The sign-in mark with the app's name, flush right in a frame of 2.15625 by 0.5 in. */
function logo(ink, rest) {
  // The faint strokes must be replaced first: their pattern begins with the same white, and once
  // that had become a dark ink it would no longer be found. The pattern ends before the closing
  // quote, so `rest` takes the place of colour and opacity together.
  const mark = readFileSync(join(import.meta.dirname, '../../src/assets/img/logo.svg'), 'utf8')
    .replaceAll('#ffffff" stroke-opacity="0.28', rest)
    .replaceAll('#ffffff', ink)
    .replace('<svg', '<svg x="0.62" width="0.5" height="0.5"');
  return mark + words(2.156, 0.35, 21 * POINT, 'Zelvora', ink, { weight: 600, anchor: 'end' });
}

/**
 * `y` is the baseline of the words, and only the width is used to centre them.
 */
const nameAlone = (width, y, size, name) => words(width / 2, y, size * POINT, name, BAR, { ...BOLD, anchor: 'middle' });

/** White on the panels' grey; the edge stays empty, so that no seam shows. */
const GROUND = '#f2f2f2';
/**
 * The ground comes first, as later shapes cover earlier ones.
 */
const onPanel = (...parts) => box(0, 0, 100, 100, GROUND) + parts.join('');
/**
 * A line in the colour of the ground looks cut out of the white shape beneath it, so it has to
 * follow that shape.
 */
const cut = (path, width) => line(path, GROUND, width);

/**
 * In weather.jpg the cloud is drawn twice, 9.5 wide in the ground's colour and then 2 wide in
 * white. That leaves a gap of 4.75 - 1 = 3.75 between the cloud and the sun behind it.
 */
const SECTIONS = {
  'dial.jpg': onPanel(
    disc(50, 50, 47, '#fff'),
    moved(
      50,
      50,
      arc(-230, 50, 38, GROUND, 7),
      ...Array.from({ length: 9 }, (_, tick) => spoke(-202 + tick * 28, 34, 42, '#fff', 1.2)),
      disc(0, 0, 28, 'none', edge(GROUND, 1.5)),
      spoke(-48, 27, 40, '#fff', 2.2),
    ),
  ),
  'house.jpg': onPanel(
    line('M50 8.5 94 48H83V94H17V48H6Z', '#fff', 5, '#fff'),
    cut('M29 56h30a7.2 7.2 0 1 0-7.2-7.2', 4.6),
    cut('M29 67h42a7.2 7.2 0 1 1-7.2 7.2M29 78h19', 4.6),
  ),
  'weather.jpg': onPanel(
    line('M61 4v6M37 14.5l4 4M85 14.5l-4 4M89 38h6', '#fff', 5),
    disc(61, 38, 21.5, '#fff'),
    line('M24 85a13.5 13.5 0 0 1 1.5-27A21.5 21.5 0 0 1 66 53a16 16 0 0 1 8 32Z', GROUND, 9.5, GROUND),
    line('M24 85a13.5 13.5 0 0 1 1.5-27A21.5 21.5 0 0 1 66 53a16 16 0 0 1 8 32Z', '#fff', 2, '#fff'),
  ),
  'leaf.jpg': onPanel(
    line('M91 7.5C58 8 22 27 21.5 60c0 4 .8 7 2.5 9.5C30 78 40 81.5 50 81 74 80 91 50 91 7.5Z', '#fff', 1, '#fff'),
    line('M10 94C19 74 40 48 66 33', '#fff', 6),
    cut('M24 72C33 58 48 43.5 66 33', 4.6),
  ),
};

const LETTERS = { ...BOLD, anchor: 'middle', font: 'Barlow Semi Condensed' };
/** Plain letters in place of a logo, which belongs to its maker. */
const badge = (letters) =>
  box(2, 2, 20, 20, '#fff', 5, edge(FIELD, 1.2)) +
  words(12, letters.length > 2 ? 15.9 : 16.8, letters.length > 2 ? 11 : 13.5, letters, GREY, LETTERS);
/**
 * The green ring tells a target from the grey square of an instrument; the size suits two letters.
 */
const target = (letters) => disc(12, 12, 10, '#fff', edge(GREEN, 1.9)) + words(12, 15.8, 10.5, letters, GREY, LETTERS);

/**
 * The instruments are spread in last, so one whose icon had a name used above would replace that
 * picture, and those that share a name give one file.
 */
const ICONS = {
  'low.png': line('M4.5 6.5h15L12 18Z', '#0060c0', 1.5, '#0060c0'),
  'normal.png': line('M5 12.5l4.5 4.5L19.5 7', GREEN, 3.2),
  'high.png': line('M4.5 17.5h15L12 6Z', '#b3261e', 1.5, '#b3261e'),
  'calculated.png': line('M6.5 9.2h11M6.5 14.8h11', GREY, 2.7),
  'non-invasive.png': disc(12, 12, 8.3, 'none', edge(GREY, 2.1)) + line('M6.4 17.6 17.6 6.4', GREY, 2.1),
  'superheat-target.png': target('SH'),
  'subcooling-target.png': target('SC'),
  ...Object.fromEntries(Object.values(INSTRUMENTS).map(({ icon, letters }) => [icon, badge(letters)])),
};

/** Each picture with its size in pixels and the frame that its shapes are drawn in. */
export const PAGE_PICTURES = [
  {
    pixels: [2550, 300],
    frame: [8.5, 1],
    pictures: {
      'dark-header.jpg': box(0, 0, 8.5, 1, BAR) + dial(5.45, 1.22, 0.98, arc(-78, -46, 0.98, IDEAL, 0.98 * 0.12)),
      'evacuation-banner.jpg':
        box(0, 0, 8.5, 1, BAR) +
        dial(5.45, 1.22, 0.98, arc(-78, -46, 0.98, IDEAL, 0.98 * 0.12)) +
        words(0.5, 0.44, 17 * POINT, 'Evacuation Report', '#fff', BOLD) +
        moved(5.84, 0.25, logo('#ffffff', '#5d769a')),
      'vuzo-header.jpg': programHeader('VUZO', '#eaf1f8', '#2b69ca', '#003353'),
      'sarnell-header.jpg': programHeader('Sarnell', '#eef5e8', '#3b7410', '#1f3253'),
    },
  },
  {
    pixels: [1700, 900],
    frame: [8.5, 4.5],
    pictures: {
      'dark-footer.jpg':
        box(0, 0, 8.5, 4.5, BAR) +
        dial(7.9, 3.22, 2.05) +
        [2.82, 5.86].map((x) => line(`M${x} 0.2V2.72`, ON_BAR, 0.01)).join(''),
      'evacuation-panel.jpg': box(0, 0, 8.5, 4.5, BAR) + dial(7.9, 3.22, 2.05),
    },
  },
  {
    pixels: [1294, 300],
    frame: [2.15625, 0.5],
    pictures: {
      'logo-light.png': logo(BAR, '#c3cfdd'),
      'logo-dark.png': logo('#ffffff', '#5d769a'),
      'program-logo.png': nameAlone(2.15625, 0.35, 23, 'DozidadUzede'),
    },
  },
  { pixels: [950, 511], frame: [1.584, 0.852], pictures: { 'zevar-logo.png': nameAlone(1.584, 0.55, 30, 'Zevar') } },
  { pixels: [600, 600], frame: [100, 100], pictures: SECTIONS },
  { pixels: [96, 96], frame: [24, 24], pictures: ICONS },
];
