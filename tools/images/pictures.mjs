/** The pictures of the welcome slides, drawn as SVG in a frame of 340 by 240. */
import { BAR, BLUE, box, disc, FIELD, GREY, INK, line, LINE, ORANGE, PALE, RED, text } from './shapes.mjs';

const GREEN = '#3c7a0a';
const IDEAL = '#89c92e';

/**
 * The parts are scaled first and then moved, so x and y count in the units of the surrounding
 * group while the parts draw around their own 0, 0. Calls nest: in slide1 the dial at 42, 46 sits
 * in a phone at 95, 14 whose content starts 38 lower, so its middle lands at 137, 98 and its
 * radius of 40 shrinks to 28.8. Stroke widths shrink along with it.
 */
const at = (x, y, scale, ...parts) => `<g transform="translate(${x} ${y}) scale(${scale})">${parts.join('')}</g>`;

/**
 * Gives a place on a circle around 0, 0 as "x y" for a path. In SVG y grows downward, so 0 degrees
 * points right, 90 down and -90 up: point(-90, 32) is "0.0 -32.0". A dial's needle at -84
 * therefore stands almost upright.
 */
const point = (degrees, r) => {
  const angle = (degrees * Math.PI) / 180;
  // Rounding drops floating-point remainders: the cosine of 90 degrees times 32 would otherwise
  // come out near 2e-15 instead of 0.
  return `${(Math.cos(angle) * r).toFixed(1)} ${(Math.sin(angle) * r).toFixed(1)}`;
};
/**
 * Runs clockwise, so from has to be the smaller angle and the span must stay below 360, where both
 * ends would meet and nothing would be drawn. The flag before the fixed 1 chooses the long way
 * round: -220 to 40 spans 260 and needs it, -110 to -60 spans 50 and does not.
 */
const arc = (from, to, r, stroke, width) =>
  line(`M${point(from, r)}A${r} ${r} 0 ${to - from > 180 ? 1 : 0} 1 ${point(to, r)}`, stroke, width);

/** A dial of radius 40 around 0, 0. */
const dial = (value, needle, rim = '#2d5391') =>
  disc(0, 0, 40, '#fff', rim, 3) +
  arc(-220, 40, 32, PALE, 7) +
  arc(-110, -60, 32, IDEAL, 7) +
  line(`M${point(needle, 22)}L${point(needle, 36)}`, INK, 4) +
  text(0, 9, 22, value, INK, 'middle', 700);

/** An outlined phone of 150 by 212 with a bar; its content starts at 0, 0 below the bar. */
const phone = (title, ...content) =>
  box(0, 0, 150, 212, 20, '#fff', INK, 5) +
  `<path d="M2.5 38V20A17.5 17.5 0 0 1 20 2.5h110A17.5 17.5 0 0 1 147.5 20v18Z" fill="${BAR}"/>` +
  text(75, 28, 14, title, '#fff') +
  at(0, 38, 1, ...content);

/** Where to tap. */
const tapHere = (x, y, r) => disc(x, y, r, 'none', '#ff7a00', 5) + disc(x, y, r + 8, 'none', '#ff7a0066', 4);

/**
 * The outer outline is 6 units larger on each side and, through the last two digits of its colour,
 * 40 percent opaque. Callers add this outside the phone's group, so it takes the coordinates of
 * the whole picture. For a button at 12, 94 in a phone at 95, 14 the corner is 95 + 12 = 107 and
 * 14 + 38 + 94 = 146; a box at 103, 142 of 134 by 36 then leaves 4 units around its 126 by 28.
 */
const tapBox = (x, y, w, h) =>
  box(x, y, w, h, 12, 'none', '#ff7a00', 5) + box(x - 6, y - 6, w + 12, h + 12, 17, 'none', '#ff7a0066', 4);

/**
 * The label is centred but neither measured nor cut, so w has to be wide enough for the words. The
 * baseline at y + 19 sets them near the middle of the fixed height of 28.
 */
const button = (x, y, w, words, fill = BLUE) =>
  box(x, y, w, 28, 8, fill) + text(x + w / 2, y + 19, 12.5, words, '#fff');

/**
 * Tabs count from 0, and a number outside 0 to 4 leaves them all in FIELD. Their places are 29.5
 * apart around 75, the middle of a phone 150 wide. The y values are fixed too, so this belongs
 * directly in the phone's content.
 */
const tabs = (chosen) =>
  line('M3 134h144', LINE, 2) +
  [16, 45.5, 75, 104.5, 134]
    .map((x, tab) => {
      const colour = tab === chosen ? BLUE : FIELD;
      // All five paths are built for each tab and the index picks one, so their order must match
      // the places above. A sixth place without a sixth path would put the word undefined into the
      // drawing.
      const signs = [
        `M${x - 8} 149l8-4 8 4-8 4Z`,
        `M${x - 6} 155v-7M${x} 155v-11M${x + 6} 155v-5`,
        `M${x - 7} 150l7-6 7 6M${x - 5} 150v6h10v-6`,
        `M${x - 7} 146h14M${x - 7} 151h14M${x - 7} 156h14`,
        `M${x - 6} 156l9-9M${x + 1} 143l6 6M${x - 6} 144l12 12`,
      ];
      return line(signs[tab], colour, 2.6);
    })
    .join('');

/** A pressure probe: a fitting, a body with a light. About 40 by 90. */
const pressureProbe = (colour) =>
  box(12, 0, 16, 14, 3, FIELD) +
  box(4, 14, 32, 66, 10, GREY) +
  box(4, 34, 32, 10, 0, colour) +
  disc(20, 62, 6, IDEAL, '#fff', 2);
/** A clamp for a line's temperature. */
const clampProbe = (colour) =>
  line('M12 4c-10 10-8 22 4 28M28 4c10 10 8 22-4 28', FIELD, 6) +
  box(8, 30, 24, 52, 9, GREY) +
  box(8, 44, 24, 9, 0, colour) +
  disc(20, 67, 5, IDEAL, '#fff', 2);
/** A hygrometer with its long tip. */
const airProbe = (colour) =>
  box(16, 0, 8, 40, 4, FIELD) +
  box(6, 36, 28, 46, 9, GREY) +
  box(6, 48, 28, 9, 0, colour) +
  disc(20, 68, 5, IDEAL, '#fff', 2);

/**
 * The arcs open to the right; callers that want them to open upward wrap the result in a rotation
 * by -90. With radii 10 apart and strokes 4 wide, gaps of 6 stay between them.
 */
const waves = (x, y, scale = 1, colour = BLUE) =>
  at(
    x,
    y,
    scale,
    disc(0, 0, 4, colour),
    arc(-45, 45, 13, colour, 4),
    arc(-45, 45, 23, colour, 4),
    arc(-45, 45, 33, colour, 4),
  );

/**
 * Has to come first among the parts of its group, because its white fill covers whatever was drawn
 * there before.
 */
const paper = (w, h) => box(0, 0, w, h, 8, '#fff', GREY, 4);
/**
 * Draws a stroke for each length, 14 units apart, in place of real text: words(16, 52, [70, 54,
 * 64]) puts them at y 52, 66 and 80. Round ends add 2.5 units on either side of a length.
 */
const words = (x, y, lengths) =>
  lengths.map((length, row) => line(`M${x} ${y + row * 14}h${length}`, '#b9c5d1', 5)).join('');
/**
 * The tick is laid out for a radius of 14 and scaled with the disc: at r = 10 its stroke of 3.6
 * becomes about 2.6.
 */
const check = (x, y, r = 14) => disc(x, y, r, GREEN) + at(x, y, r / 14, line('M-6 0l4.5 5L7-5', '#fff', 3.6));
/**
 * One unbroken stroke: the number pairs that follow M without a letter count as lines. It reaches
 * 10 units above and below x, y.
 */
const bluetooth = (x, y, colour = '#31c3ff') => at(x, y, 1, line('M-5-5 5 5 0 10V-10L5-5-5 5', colour, 2.2));

/**
 * The probe's middle, 20 units in, lands at 15 + 20 * 0.4 = 23, which is also the middle of its
 * tile. The action is a finished piece of SVG placed in the phone's coordinates, not the row's;
 * the empty string keeps a missing one from being written as undefined.
 */
const kitRow = (y, action) =>
  box(10, y, 26, 26, 6, PALE) +
  at(15, y + 3, 0.4, airProbe(IDEAL)) +
  text(42, y + 12, 11, 'Fieldpiece', INK, 'start') +
  text(42, y + 24, 9, 'Bluetooth Tool Kit', GREY, 'start', 500) +
  (action ?? '');

/**
 * Keys are file names and values bare shapes without an svg element. Order is depth, so marks for
 * tapping come after the phone. They do not move with it: tapHere(229, 201, 17) meets the last tab
 * because 95 + 134 = 229 and 14 + 38 + 149 = 201, and a phone that moves needs its marks moved as
 * well. In slide7 the knob of row 1 sits 13 units from the left end of its switch, at 283, the
 * others 13 from the right end, at 303.
 */
export const PICTURES = {
  'slide1.png':
    at(
      95,
      14,
      1,
      phone(
        'Zelvora',
        at(42, 46, 0.72, dial('118', -84)),
        at(108, 46, 0.72, dial('350', -50, RED)),
        box(12, 88, 126, 34, 10, '#fff', LINE),
        words(24, 100, [50, 36]),
        check(118, 105, 10),
        tabs(2),
      ),
    ) +
    [
      [48, 60],
      [292, 60],
      [38, 160],
      [302, 160],
    ]
      .map(([x, y]) => disc(x, y, 26, '#fff', LINE))
      .join('') +
    line('M38 62l7 8 14-17', GREEN, 5) +
    at(280, 60, 0.62, waves(0, 0)) +
    line('M28 170v-12M38 170v-20M48 170v-8', BLUE, 5) +
    line('M292 154h6l3-5h6l3 5h4v15h-22Z', GREY, 3.4) +
    disc(303, 161, 4, 'none', GREY, 3),

  'slide3.png':
    at(
      40,
      40,
      1,
      paper(104, 150),
      box(0, 0, 104, 30, 8, BAR),
      text(52, 21, 14, 'Job', '#fff'),
      words(16, 52, [70, 54, 64]),
      box(16, 100, 72, 34, 7, PALE),
      line('M28 117h48', BLUE, 5),
    ) +
    line('M162 96h26m-9-9 9 9-9 9', BLUE, 5) +
    line('M188 140h-26m9-9-9 9 9 9', GREEN, 5) +
    at(
      204,
      40,
      1,
      paper(104, 150),
      text(52, 27, 14, 'ZV Report'),
      at(52, 68, 0.72, dial('10.2', -85)),
      words(16, 116, [72, 50]),
      check(94, 142),
    ),

  'slide4.png':
    line('M46 118 118 60l72 58M174 108v92H62v-92', GREY, 6, '#fff') +
    box(104, 150, 28, 50, 4, PALE, GREY, 4) +
    box(196, 150, 56, 50, 8, '#fff', GREY, 4) +
    disc(224, 175, 16, 'none', BLUE, 4) +
    line('M224 159v32M208 175h32', BLUE, 3) +
    at(224, 138, 0.9, `<g transform="rotate(-90)">${waves(0, 0)}</g>`) +
    at(
      226,
      20,
      1,
      box(0, 0, 92, 62, 10, '#fff', LINE),
      line('M12 44 28 34l14 6 16-18 20 6', IDEAL, 5),
      disc(78, 28, 5, GREEN),
    ) +
    line('M28 202h284', FIELD, 4),

  'slide5.png':
    at(26, 26, 0.88, phone('Home', at(75, 52, 0.95, dial('118', -84)), words(35, 108, [80]), tabs(2))) +
    at(172, 110, 0.8, waves(0, 0)) +
    at(
      212,
      56,
      1,
      box(0, 0, 112, 84, 8, '#fff', INK, 5),
      at(34, 42, 0.62, dial('118', -84)),
      at(80, 42, 0.62, dial('350', -50, RED)),
      line('M56 86v18M34 106h44', INK, 5),
    ),

  'slide6.png':
    `<g transform="rotate(-7 110 110)">${box(34, 40, 130, 106, 6, '#fff', LINE)}${box(44, 50, 110, 74, 3, '#dbe7f7')}${box(74, 74, 50, 44, 5, '#fff', GREY, 4)}${disc(99, 96, 14, 'none', BLUE, 4)}${line('M99 82v28M85 96h28', BLUE, 3)}</g>` +
    `<g transform="rotate(6 220 130)">${box(160, 70, 130, 106, 6, '#fff', LINE)}${box(170, 80, 110, 74, 3, '#e6f1dc')}${box(196, 90, 58, 54, 4, '#fff', GREY, 4)}${words(204, 104, [42, 30, 36])}</g>` +
    line(
      'M118 166h20l9-14h34l9 14h20a8 8 0 0 1 8 8v46a8 8 0 0 1-8 8h-92a8 8 0 0 1-8-8v-46a8 8 0 0 1 8-8Z',
      INK,
      5,
      '#fff',
    ) +
    disc(164, 196, 20, PALE, INK, 5) +
    disc(164, 196, 9, BLUE),

  'slide7.png':
    at(
      104,
      14,
      1,
      paper(140, 212),
      box(14, 14, 50, 28, 6, '#fff', BLUE, 3),
      text(39, 33, 12, 'LOGO', BLUE),
      words(78, 21, [46, 34]),
      box(14, 56, 112, 10, 3, GREEN),
      at(42, 102, 0.6, dial('10.0', -85)),
      at(98, 102, 0.6, dial('11.9', -70, RED)),
      words(14, 148, [112, 90, 104, 60]),
    ) +
    [BAR, GREEN, RED].map((colour, row) => disc(52, 72 + row * 46, 16, colour, '#fff', 4)).join('') +
    disc(52, 118, 22, 'none', GREEN, 3) +
    [0, 1, 2]
      .map(
        (row) =>
          box(270, 58 + row * 46, 46, 26, 13, row === 1 ? FIELD : GREEN) +
          disc(row === 1 ? 283 : 303, 71 + row * 46, 9, '#fff'),
      )
      .join(''),

  'joblink-set.png':
    [
      [20, pressureProbe(BLUE)],
      [72, pressureProbe('#ff3232')],
      [124, clampProbe(BLUE)],
      [174, clampProbe('#ff3232')],
      [224, airProbe(BLUE)],
      [274, airProbe('#ff3232')],
    ]
      .map(([x, probe]) => at(x, 76, 1.15, probe))
      .join('') +
    at(170, 58, 1, `<g transform="rotate(-90)">${waves(0, 0)}</g>`) +
    line('M20 190h300', LINE, 5),

  'welcome-1.png':
    at(
      95,
      14,
      1,
      phone(
        'Air Conditioning',
        at(42, 48, 0.74, dial('118', -84)),
        at(108, 48, 0.74, dial('350', -50, RED)),
        box(12, 90, 126, 32, 10, '#fff', LINE),
        words(28, 106, [94]),
        tabs(2),
      ),
    ) + tapHere(229, 201, 17),

  'welcome-2.jpg': at(128, 30, 2.1, airProbe(BLUE)) + tapHere(170, 173, 22) + at(224, 172, 1, waves(0, 0)),

  'welcome-3.png':
    at(
      95,
      14,
      1,
      phone(
        'Toolbox',
        at(75, 38, 1.2, bluetooth(0, 0, GREY)),
        text(75, 72, 10.5, 'No Bluetooth Devices Saved', GREY),
        button(12, 94, 126, '+  Add New Tools'),
        tabs(4),
      ),
    ) + tapBox(103, 142, 134, 36),

  'welcome-4.png':
    at(
      95,
      14,
      1,
      phone(
        'Add New Tools',
        kitRow(14),
        check(130, 26, 9),
        text(75, 66, 10.5, 'Job Link probes found', GREY),
        button(12, 94, 126, 'Save', GREEN),
        tabs(4),
      ),
    ) + tapBox(103, 142, 134, 36),

  'welcome-5.png':
    at(
      95,
      14,
      1,
      phone(
        'Toolbox',
        kitRow(14),
        button(12, 52, 126, 'Connect'),
        button(12, 90, 126, 'Probe Manager', GREEN),
        tabs(4),
      ),
    ) +
    box(104, 101, 132, 34, 11, 'none', '#ff7a00', 5) +
    box(104, 139, 132, 34, 11, 'none', '#ff7a00', 5) +
    disc(266, 118, 13, ORANGE) +
    text(266, 124, 17, '1') +
    disc(266, 156, 13, ORANGE) +
    text(266, 162, 17, '2'),

  'welcome-6.png':
    at(
      95,
      14,
      1,
      phone(
        'Probe Manager',
        box(10, 12, 26, 26, 6, PALE),
        at(15, 15, 0.4, pressureProbe(BLUE)),
        text(42, 22, 10.5, 'Pressure', INK, 'start'),
        text(42, 36, 11.5, 'Low Pressure', '#00007a', 'start', 700),
        text(138, 26, 13, '118.0', INK, 'end', 700),
        line('M8 48h134', LINE, 2),
        box(10, 58, 26, 26, 6, PALE),
        at(15, 61, 0.4, clampProbe(BLUE)),
        text(42, 68, 10.5, 'Line Temperature', INK, 'start'),
        text(42, 82, 11.5, 'Tap to Map', GREY, 'start', 700),
        line('M8 94h134', LINE, 2),
        box(10, 102, 26, 26, 6, PALE),
        at(15, 105, 0.4, airProbe(BLUE)),
        text(42, 112, 10.5, 'Hygrometer', INK, 'start'),
        text(42, 126, 11.5, 'Return Air', '#00007a', 'start', 700),
        tabs(4),
      ),
    ) + tapBox(99, 104, 142, 40),
};
