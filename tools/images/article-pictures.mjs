/** The pictures of the articles: figures in a frame of 340 by 212, signs of 60 by 60. */
import { BLUE, box, disc, FIELD, GREY, INK, line, LINE, ORANGE, PALE, RED, text } from './shapes.mjs';

const LOW_SIDE = '#2d5391';
const COPPER = '#b87333';
const FLAME = '#2f7de1';
const CORE = '#9cc7ff';

/**
 * The white box fills the whole frame and comes first, because later parts of an SVG cover earlier
 * ones.
 */
const onWhite = (...parts) => box(0, 0, 340, 212, 0, '#fff') + parts.join('');
const label = (x, y, words, anchor = 'middle', fill = GREY) => text(x, y, 16, words, fill, anchor, 500);

/**
 * The edges of the plot within the frame, 276 wide and 142 high. What is left around it holds the
 * unit, the values and the times.
 */
const LEFT = 50;
const RIGHT = 326;
const TOP = 36;
const BOTTOM = 178;

/** One curve over the time. `at` gives the value at each moment; the end is marked by a disc or a square. */
function chart({ unit, values, times, timeUnit, at, until, colour, says, saysAt }) {
  // Both scales start at zero, and the last entry of `times` is the right edge: 7.5 of 15 minutes
  // lands at 50 + 0.5 × 276 = 188.
  const x = (time) => LEFT + (time / times.at(-1)) * (RIGHT - LEFT);
  // SVG counts downwards, so a value is taken off the bottom edge: 1000 of 2000 microns lands at
  // 178 - 71 = 107. A value above the last entry of `values` would leave the plot at the top.
  const y = (value) => BOTTOM - (value / values.at(-1)) * (BOTTOM - TOP);
  // 121 points make 120 equal steps, so the last point is exactly `until`, where the end mark
  // sits.
  const steps = Array.from({ length: 121 }, (_, step) => (step / 120) * until);
  const curve = steps
    .map((time, step) => `${step ? 'L' : 'M'}${x(time).toFixed(1)} ${y(at(time)).toFixed(1)}`)
    .join('');
  const [endX, endY] = [x(until), y(at(until))];
  // The order is that of the layers: grid, axes, curve, end mark and then the words. The last time
  // carries the unit and ends at the right edge, where a centred label would run out of the frame.
  // Red also chooses the disc; any other colour gets the square, so the two kinds of curve differ
  // in shape too.
  return onWhite(
    label(8, 20, unit, 'start'),
    values
      .map(
        (value) =>
          line(`M${LEFT} ${y(value)}H${RIGHT}`, LINE, 1) +
          label(LEFT - 7, y(value) + 5.5, value.toLocaleString('en-US'), 'end'),
      )
      .join(''),
    line(`M${LEFT} ${TOP}V${BOTTOM}H${RIGHT}`, FIELD, 1.6),
    times
      .map((time, i) =>
        i < times.length - 1 ? label(x(time), 200, time) : label(RIGHT + 6, 200, `${time} ${timeUnit}`, 'end'),
      )
      .join(''),
    line(curve, colour, 5),
    colour === RED ? disc(endX, endY, 8, colour, '#fff', 2) : box(endX - 7, endY - 7, 14, 14, 2, colour, '#fff', 2),
    text(...saysAt, 18, says, colour, 'middle', 600),
  );
}

/**
 * Shared by both decay curves, so that they can be compared on equal scales. The curve stops at 14
 * of 15 minutes, which leaves room for the end mark at about x = 308.
 */
const decay = {
  unit: 'microns',
  values: [0, 500, 1000, 1500, 2000],
  times: [0, 5, 10, 15],
  timeUnit: 'min',
  until: 14,
};
/** Amps of a compressor while it starts, and then while it runs. */
const start = (seconds) => (time) => 14 + 76 / (1 + Math.exp((time - seconds) * 45));
/**
 * The scale up to 100 holds the highest current of `start`, about 90 amps at time 0. It passes 52
 * amps at the given second and settles at 14.
 */
const current = { unit: 'amps', values: [0, 25, 50, 75, 100], times: [0, 0.5, 1], timeUnit: 's', until: 1 };

/**
 * The point given is the middle of the flame's foot, and the shape grows upwards from it. The
 * outer flame is 74 high before scaling, so at size 1.25 it rises 92.5.
 */
const flame = (x, y, size) =>
  `<path transform="translate(${x} ${y}) scale(${size})" fill="${FLAME}" d="M0 0C-22-14-20-42-6-62-2-50 4-48 6-74 22-52 26-18 0 0Z"/>` +
  `<path transform="translate(${x} ${y}) scale(${size})" fill="${CORE}" d="M0-2C-11-10-9-26 0-38 11-26 12-10 0-2Z"/>`;

/** The end that goes into the gas valve, pointing right: the tube, the nut and the button. */
const thermocoupleEnd = (x, y) =>
  line(`M0 ${y}H${x}`, COPPER, 12) +
  box(x, y - 20, 34, 40, 5, ORANGE, GREY, 3) +
  box(x + 34, y - 8, 18, 16, 5, FIELD, GREY, 3);

/** A belt on its two pulleys, with the three measures that its length follows from. */
const belt = () => {
  // The radii of the two pulleys, and the height on which both centres lie.
  const [small, large, centre] = [34, 62, 100];
  const [left, right] = [74, 246];
  // The belt touches both pulleys where its straight parts stand at a right angle to their radii.
  const lean = Math.asin((large - small) / (right - left));
  // Sine and cosine of the lean: (62 - 34) / 172 gives about 0.163 along the line of centres and
  // 0.987 across it.
  const [along, across] = [Math.sin(lean), Math.cos(lean)];
  // Where the belt touches a pulley, above the centre for side -1 and below it for side 1. Both
  // points shift towards the small pulley: on the small one to 68.5 and 66.5, on the large one to
  // 235.9 and 38.8.
  const at = (x, radius, side) => `${(x - radius * along).toFixed(1)} ${(centre + side * radius * across).toFixed(1)}`;
  // The belt wraps more than half of the large pulley, about 199°, and less than half of the small
  // one, about 161°. Hence the large-arc flag is 1 in the first arc and 0 in the second. Both run
  // clockwise.
  const around =
    `M${at(left, small, -1)}L${at(right, large, -1)}A${large} ${large} 0 1 1 ${at(right, large, 1)}` +
    `L${at(left, small, 1)}A${small} ${small} 0 0 1 ${at(left, small, -1)}Z`;
  return onWhite(
    disc(left, centre, small - 4, PALE, FIELD),
    disc(right, centre, large - 4, PALE, FIELD),
    line(around, INK, 7),
    line(`M${left} ${centre}H${right}`, BLUE, 3),
    disc(left, centre, 5, BLUE),
    disc(right, centre, 5, BLUE),
    label((left + right) / 2 - 12, centre - 10, 'Center to Center', 'middle', BLUE),
    label(left, 160, 'Small Pulley'),
    label(right, 190, 'Large Pulley'),
  );
};

/**
 * The keys are the names of the files that get written, and their endings decide between JPEG and
 * PNG.
 */
export const FIGURES = {
  'belt-and-pulley-diagram.png': belt(),
  'decay-leaking.jpg': chart({
    ...decay,
    // The square term makes the rise steeper with time: from 260 microns to about 1876 after 14
    // minutes, still below the 2000 of the scale.
    at: (time) => 260 + 58 * time + 4.1 * time ** 2,
    colour: RED,
    says: 'Keeps rising',
    saysAt: [166, 84],
  }),
  'decay-moisture.jpg': chart({
    ...decay,
    // Starts at 1420 - 1170 = 250 microns and nears 1420 without reaching it; after 14 minutes it
    // is at about 1409.
    at: (time) => 1420 - 1170 * Math.exp(-time / 3),
    colour: LOW_SIDE,
    says: 'Levels off',
    saysAt: [236, 66],
  }),
  'currentWithHALVEX.png': chart({
    ...current,
    at: start(0.2),
    colour: LOW_SIDE,
    says: 'With hard start kit',
    saysAt: [218, 84],
  }),
  'currentWithoutHALVEX.png': chart({
    ...current,
    at: start(0.7),
    colour: RED,
    says: 'Without hard start kit',
    saysAt: [140, 84],
  }),

  'Thermocouple_HVACSCHOOL.jpg': onWhite(
    flame(62, 132, 1.25),
    box(44, 132, 36, 40, 4, GREY),
    line('M88 172V84', FIELD, 11),
    line('M88 92V74', RED, 11),
    line('M88 172C88 206 190 206 190 160S236 108 262 108', COPPER, 7),
    box(262, 94, 24, 28, 4, ORANGE, GREY, 3),
    box(286, 102, 14, 12, 4, FIELD, GREY, 3),
    label(104, 68, 'Hot tip', 'start', INK),
    label(206, 186, 'Copper lead', 'start', INK),
    label(280, 82, 'To the valve', 'middle', INK),
  ),
  'Test_Thermocouple_HVACSCHOOL.png': onWhite(
    thermocoupleEnd(96, 150),
    line('M56 150C56 90 120 100 214 110', INK, 5),
    line('M148 150C176 150 176 140 214 132', '#c22f2f', 5),
    disc(56, 150, 6, INK),
    disc(148, 150, 6, '#c22f2f'),
    box(210, 26, 104, 162, 14, GREY),
    box(222, 40, 80, 50, 7, '#fff'),
    text(262, 68, 27, '28.0', INK, 'middle', 700),
    text(262, 85, 15, 'mV DC', GREY, 'middle', 600),
    disc(262, 142, 24, PALE, LINE, 3),
    line('M262 142 250 126', RED, 5),
    label(40, 196, 'Tube', 'middle', INK),
    label(152, 196, 'Button', 'middle', INK),
  ),
  'Flame_Sensing_Rod_HVACSCHOOL.jpg': onWhite(
    box(10, 142, 150, 34, 6, GREY),
    flame(46, 142, 1),
    flame(88, 142, 1.25),
    flame(130, 142, 1),
    line('M76 92H214', FIELD, 7),
    box(196, 78, 62, 28, 8, '#fff', GREY, 3),
    box(214, 62, 14, 82, 3, FIELD, GREY, 2),
    line('M258 92h22c24 0 24 40 48 40', BLUE, 5),
    label(84, 198, 'Burner', 'middle', INK),
    label(176, 74, 'Rod', 'middle', INK),
    label(226, 48, 'Ceramic', 'middle', INK),
    label(300, 160, 'To board', 'middle', INK),
  ),
};

/**
 * Places of the air bubbles inside the pipe. Their order matters, since a stage takes them from
 * the front.
 */
const AIR = [
  [18, 22],
  [30, 14],
  [42, 20],
  [24, 34],
  [38, 32],
  [16, 40],
  [46, 38],
  [30, 24],
];
const air = (count) =>
  AIR.slice(0, count)
    .map(([x, y]) => disc(x, y, 2.6, FIELD))
    .join('');
/**
 * The tip is 6 above the given point and the round bottom 8 below it.
 */
const drop = (x, y) => `<path d="M${x} ${y - 6}c3 4 5 6 5 9a5 5 0 0 1-10 0c0-3 2-5 5-9Z" fill="${BLUE}"/>`;
/** A pipe, cut through, with what is still in it. */
const pipe = (...content) => disc(30, 30, 26, '#fff', COPPER, 5) + content.join('');

/**
 * The stages empty the pipe step by step: eight bubbles and three drops, then two bubbles and one
 * drop that boils off, then a tick.
 */
export const STAGES = {
  'roughing.png': pipe(air(8), drop(23, 44), drop(37, 44), drop(30, 47)),
  'dehydrating.png': pipe(air(2), drop(30, 44), line('M22 34q-4-5 0-9t0-9M38 34q-4-5 0-9t0-9', BLUE, 2.6)),
  'finishing.png': pipe(line('M19 31l8 8 15-17', '#3c7a0a', 5)),
};

/** A condensing unit in front of a wall. */
const unit = (...marks) =>
  box(0, 0, 340, 212, 0, '#dbe7f7') +
  box(0, 168, 340, 44, 0, '#c3cfdb') +
  box(70, 34, 200, 138, 10, '#fff', GREY, 5) +
  Array.from({ length: 9 }, (_, i) => line(`M196 ${56 + i * 12}h58`, FIELD, 4)).join('') +
  disc(132, 103, 46, PALE, GREY, 5) +
  marks.join('');
/**
 * Four copies of one blade, a quarter turn apart, around 132, 103, the middle of the fan in
 * `unit`. A fan elsewhere has to move the whole group: the package unit shifts it by -32 and 10 to
 * its own middle at 100, 113.
 */
const blades = (turned) =>
  `<g transform="rotate(${turned} 132 103)">${[0, 90, 180, 270]
    .map(
      (angle) =>
        `<path transform="rotate(${angle} 132 103)" fill="${BLUE}" d="M132 103c-4-16 2-30 18-36 8 14 0 30-18 36Z"/>`,
    )
    .join('')}</g>`;

/** They lie beside the assets. */
export const UNITS = {
  '../../images/unit 1.jpg': unit(blades(0)),
  '../../images/broken unit.jpg': unit(
    blades(20),
    line('M96 66l20 26-10 12 24 34M150 62l-12 22 20 14', RED, 5),
    line('M206 60l30 14-22 16 34 20-26 14', RED, 5),
  ),
  '../../images/package unit.jpg':
    box(0, 0, 340, 212, 0, '#dbe7f7') +
    box(0, 168, 340, 44, 0, '#c3cfdb') +
    box(30, 54, 280, 118, 8, '#fff', GREY, 5) +
    line('M170 54v118', GREY, 4) +
    disc(100, 113, 40, PALE, GREY, 5) +
    `<g transform="translate(-32 10)">${blades(45)}</g>` +
    box(196, 80, 88, 30, 4, PALE, GREY, 3) +
    box(196, 122, 88, 30, 4, PALE, GREY, 3),
};
