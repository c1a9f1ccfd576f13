/** The pictures of single pages: signs in a frame of 96 by 96, products in one of 340 by 240. */
import { BAR, BLUE, box, disc, FIELD, GREY, INK, line, LINE, ORANGE, PALE, RED, text } from './shapes.mjs';

const FLAME = '#d9480f';

/**
 * Leaving out fill passes undefined on, so text falls back to its own default, INK. Only the
 * weight changes, from the default 600 to 700.
 */
const bold = (x, y, size, words, fill) => text(x, y, size, words, fill, 'middle', 700);

/** The unit outdoors, with its fan. */
const unit = (colour) =>
  box(9, 20, 78, 60, 9, '#fff', GREY, 6) +
  disc(39, 50, 20, PALE, GREY, 5) +
  line('M39 50c-9-3-10-11-5-16M39 50c3-9 11-10 16-5M39 50c9 3 10 11 5 16M39 50c-3 9-11 10-16 5', colour, 5) +
  line('M70 36v28', colour, 6) +
  line('M22 84v4M74 84v4', GREY, 6);

/**
 * Each key is a file name and each value a string of bare shapes, so the svg element around them
 * has to come from the caller. Later shapes cover earlier ones: in the gauge the needle lies over
 * the white disc and the ink disc over the needle's end.
 */
export const SIGNS = {
  'ui-ac.png': unit(BLUE),
  'ui-hp.png': unit(FLAME),
  'halvex-trevask.png': box(4, 4, 88, 88, 20, BAR) + line('M54 16 28 54h18l-5 27 27-39H50Z', ORANGE, 4, ORANGE),
  'zephlon-app-icon.png':
    box(4, 4, 88, 88, 20, GREY) +
    disc(48, 48, 29, '#fff') +
    line('M28 58A22 22 0 1 1 68 58', FIELD, 5) +
    line('M48 50 36 38', RED, 5) +
    disc(48, 50, 5, INK),
};

/**
 * Both control points lie straight below or above their ends, so the curve starts and ends
 * upright.
 */
const hose = (from, to, colour) => line(`M${from} 78C${from} 150 ${to} 120 ${to} 196`, colour, 11);

/**
 * Hoses come first, so that the grey box, down to y 86, hides their upper ends at 78. The three
 * waves share the middle y 157: 140 + 17, 131 + 26 and 122 + 35.
 */
export const PRODUCTS = {
  'nerava-kit.png':
    hose(118, 66, BLUE) +
    hose(222, 274, '#c22f2f') +
    box(94, 42, 152, 44, 12, GREY) +
    [118, 170, 222].map((x) => disc(x, 64, 13, '#fff', FIELD, 4)).join('') +
    box(52, 190, 28, 22, 5, FIELD) +
    box(260, 190, 28, 22, 5, FIELD) +
    line('M170 86v34', ORANGE, 11) +
    disc(170, 150, 36, '#fff', GREY, 7) +
    bold(170, 155, 22, '250') +
    bold(170, 171, 11, 'microns', GREY),

  'idvm-550-lg.png':
    line('M142 96C104 80 108 26 156 12M198 96c38-16 34-70-14-84', ORANGE, 15) +
    box(128, 84, 84, 146, 18, GREY) +
    box(140, 102, 60, 50, 7, '#fff') +
    bold(170, 126, 21, '3.42') +
    bold(170, 144, 13, 'kW', GREY) +
    disc(170, 188, 22, PALE, LINE, 3) +
    line('M170 188v-14', RED, 5) +
    [0, 1, 2]
      .map((wave) =>
        line(`M${232 + wave * 13} ${140 - wave * 9}q${9 + wave * 3} ${17 + wave * 9} 0 ${34 + wave * 18}`, BLUE, 5),
      )
      .join(''),
};
