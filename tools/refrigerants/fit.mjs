// Fits the curves of src/assets/json/refrigerants.json to the tables beside this file: node tools/refrigerants/fit.mjs
import { readFileSync, writeFileSync } from 'node:fs';
import { format } from 'prettier';
import { PRINTED, TRADE } from './trade.mjs';

const DEGREE = 8;
const POWERS = [...'abcdefghi'];
/** Ends of the pieces from pressure to temperature, psia. */
const PIECES = [6, 35, 200];
/** Highest temperature of the curves from temperature to pressure, °F. */
const HOTTEST = 200;
const RANKINE = 459.67;
/** How much a point beyond the table counts beside one of the table. */
const EXTENSION = 0.002;

function readTable(file) {
  const [head, ...lines] = readFileSync(new URL(file, import.meta.url), 'utf8')
    .trim()
    .split('\n');
  const names = head.split(',');
  const rows = new Map();
  for (const line of lines) {
    const cells = line.split(',');
    const row = Object.fromEntries(names.map((name, i) => [name, i > 1 ? Number(cells[i]) : cells[i]]));
    rows.set(row.name, [...(rows.get(row.name) ?? []), row]);
  }
  return rows;
}

/** Chebyshev polynomials 0 to 8 at u, -1 to 1: a basis in which the equations stay well conditioned. */
function basis(u) {
  const values = [1, u];
  while (values.length <= DEGREE) values.push(2 * u * values.at(-1) - values.at(-2));
  return values;
}

/** Solves a small symmetric system by Gauss elimination with pivots. */
function solve(matrix, right) {
  const rows = matrix.map((row, i) => [...row, right[i]]);
  for (let i = 0; i < rows.length; i++) {
    const pivot = rows
      .slice(i)
      .reduce((best, row, k) => (Math.abs(row[i]) > Math.abs(rows[best][i]) ? i + k : best), i);
    [rows[i], rows[pivot]] = [rows[pivot], rows[i]];
    for (let k = i + 1; k < rows.length; k++) {
      const factor = rows[k][i] / rows[i][i];
      for (let j = i; j <= rows.length; j++) rows[k][j] -= factor * rows[i][j];
    }
  }
  const result = Array(rows.length).fill(0);
  for (let i = rows.length - 1; i >= 0; i--)
    result[i] = (rows[i].at(-1) - result.reduce((sum, x, j) => sum + rows[i][j] * x, 0)) / rows[i][i];
  return result;
}

/** Coefficients of the powers of x for a Chebyshev series in u = (x - middle) / half. */
function toPowers(series, middle, half) {
  const times = (p, a, b) => [...p, 0].map((_, i) => a * (p[i - 1] ?? 0) + b * (p[i] ?? 0));
  const polynomials = [[1], [-middle / half, 1 / half]];
  while (polynomials.length <= DEGREE) {
    const next = times(polynomials.at(-1), 2 / half, (-2 * middle) / half);
    polynomials.push(next.map((value, i) => value - (polynomials.at(-2)[i] ?? 0)));
  }
  return POWERS.map((_, power) => series.reduce((sum, c, i) => sum + c * (polynomials[i][power] ?? 0), 0));
}

/**
 * The polynomial whose greatest weighted error over the points {x, y, weight} is smallest: least squares, repeated
 * with more weight where the error was large.
 */
function fit(points) {
  const lower = Math.min(...points.map(({ x }) => x));
  const half = (Math.max(...points.map(({ x }) => x)) - lower) / 2;
  const rows = points.map(({ x }) => basis((x - lower) / half - 1));
  let shares = points.map(() => 1 / points.length);
  let best = { worst: Infinity };
  for (let round = 0; round < 60; round++) {
    const weights = points.map(({ weight }, i) => shares[i] * weight ** 2);
    const matrix = rows[0].map((_, i) =>
      rows[0].map((_, j) => rows.reduce((s, row, k) => s + weights[k] * row[i] * row[j], 0)),
    );
    const right = rows[0].map((_, i) => rows.reduce((s, row, k) => s + weights[k] * row[i] * points[k].y, 0));
    const series = solve(matrix, right);
    const errors = points.map(({ y, weight }, k) =>
      Math.abs(weight * (y - rows[k].reduce((sum, value, i) => sum + value * series[i], 0))),
    );
    const worst = Math.max(...errors);
    if (worst < best.worst) best = { worst, series };
    const total = errors.reduce((sum, error, i) => sum + error * shares[i], 0);
    if (total === 0) break;
    shares = shares.map((share, i) => Math.max((share * errors[i]) / total, 1e-9 / points.length));
  }
  return toPowers(best.series, lower + half, half);
}

/** "3.87231896798E+001" */
const text = (value) =>
  value.toExponential(11).replace(/e([+-])(\d+)/, (_, sign, digits) => `E${sign}${digits.padStart(3, '0')}`);

const curve = (coefficients, lower, upper) => ({
  ...Object.fromEntries(POWERS.map((power, i) => [power, text(coefficients[i])])),
  lower_bounds: String(lower),
  upper_bounds: String(upper),
});

/** The vapour pressure along the last two points: a straight line of its logarithm over 1/T, so that no curve swings away. */
function beyond(points) {
  const [before, last] = points.slice(-2).map(({ t, p }) => ({ x: 1 / (t + RANKINE), y: Math.log(p) }));
  const slope = (last.y - before.y) / (last.x - before.x);
  return {
    pressure: (t) => Math.exp(last.y + slope * (1 / (t + RANKINE) - last.x)),
    temperature: (p) => 1 / (last.x + (Math.log(p) - last.y) / slope) - RANKINE,
  };
}

/** Temperature, °F, to pressure, psia; errors count in degrees, or the cold end would suffer. */
function pressureCurve(table, stated = [table[0].t, HOTTEST]) {
  const points = [...table];
  const { pressure } = beyond(table);
  for (let t = table.at(-1).t + 2; t <= HOTTEST; t += 2) points.push({ t, p: pressure(t) });
  const weighted = points.map(({ t, p }, i) => {
    const [a, b] = [points[Math.max(i - 1, 0)], points[Math.min(i + 1, points.length - 1)]];
    return { x: t, y: p, weight: ((b.t - a.t) / (b.p - a.p)) * (i < table.length ? 1 : EXTENSION) };
  });
  return curve(fit(weighted), ...stated);
}

/** Temperatures at round pressures, for a refrigerant of which only the pressures at round temperatures are known. */
function temperaturesFrom(rows) {
  const at = (column, p) => {
    const i = Math.max(
      1,
      rows.findIndex((row) => row[column] >= p),
    );
    const [a, b] = [rows[i - 1], rows[i]].map((row) => ({ t: row.t_f, p: row[column] }));
    return beyond([a, b]).temperature(p);
  };
  const result = [];
  let p = Math.max(PIECES[0], Math.ceil(rows[0].p_bubble_psia));
  for (; p <= rows.at(-1).p_dew_psia; p += p < PIECES[1] ? 0.5 : p < PIECES[2] ? 2.5 : 5)
    result.push({ p_psia: p, t_dew_f: at('p_dew_psia', p), t_bubble_f: at('p_bubble_psia', p) });
  return result;
}

/** Pressure, psia, to temperature, °F, in up to three pieces. */
function temperatureCurve(table, top) {
  const { temperature } = beyond(table);
  const points = table.map(({ t, p }) => ({ x: p, y: t, weight: 1 }));
  for (let p = points.at(-1).x + 1; p <= top; p += 1) points.push({ x: p, y: temperature(p), weight: EXTENSION });
  const between = (lower, upper) => fit(points.filter(({ x }) => x >= lower && x <= upper));

  const starts = PIECES.filter((start, i) => start < top && (PIECES[i + 1] ?? Infinity) > points[0].x);
  starts[0] = Math.max(starts[0], points[0].x);
  const pieces = starts.map((start, i) => {
    const end = starts[i + 1] ?? top;
    return curve(between(start, end), start, end);
  });
  if (pieces.length === 1) return pieces[0];
  return Object.fromEntries(Object.keys(pieces[0]).map((key) => [key, pieces.map((piece) => piece[key])]));
}

const byTemperature = readTable('saturation.csv');
const byPressure = readTable('temperature_by_pressure.csv');
const composition = readFileSync(new URL('composition.csv', import.meta.url), 'utf8')
  .trim()
  .split('\n');
const columns = composition[0].split(',');

const objects = composition.slice(1).map((line) => {
  const cells = line.match(/("[^"]*"|[^,]*)(,|$)/g).map((cell) => cell.replace(/,$/, ''));
  const of = (column) => cells[columns.indexOf(column)];
  const name = of('name');
  const {
    hex = '#777',
    color = null,
    class: code = null,
    high_glide,
    top = Number(of('p_top_psia')),
    temperatures,
  } = TRADE[name] ?? {};
  const curves = (side) => ({
    [`t_to_p${side && `_${side}`}`]: pressureCurve(
      byTemperature.get(name).map((row) => ({ t: row.t_f, p: row[`p_${side || 'dew'}_psia`] })),
      temperatures,
    ),
    [`p_to_t${side && `_${side}`}`]: temperatureCurve(
      (byPressure.get(name) ?? temperaturesFrom(byTemperature.get(name))).map((row) => ({
        t: row[`t_${side || 'dew'}_f`],
        p: row.p_psia,
      })),
      top,
    ),
  });
  const fitted = PRINTED[name] ?? (of('kind') === 'pure' ? curves('') : { ...curves('dew'), ...curves('bubble') });
  return { name, ...(high_glide && { high_glide }), ...fitted, hex, color, class: code };
});

const file = new URL('../../src/assets/json/refrigerants.json', import.meta.url);
writeFileSync(file, await format(JSON.stringify({ objects }), { parser: 'json', printWidth: 120 }));
console.log(`${objects.length} refrigerants`);
