export interface Point {
  x: number;
  y: number;
}

const round = (value: number): number => Math.round(value * 10) / 10;

/** Slopes with which a curve through the points never swings beyond them: steeper than both sides allow is cut back. */
function slopes(points: readonly Point[]): number[] {
  const rises = points.slice(1).map(({ x, y }, index) => (y - points[index].y) / (x - points[index].x || 1));
  return points.map((_, index) => {
    const [before, after] = [rises[index - 1] ?? rises[index] ?? 0, rises[index] ?? rises[index - 1] ?? 0];
    if (before * after <= 0) return 0;
    return (2 * before * after) / (before + after);
  });
}

/** Path data of a smooth line through points that go from left to right. */
export function splinePath(points: readonly Point[]): string {
  if (!points.length) return '';
  const slope = slopes(points);
  let path = `M${round(points[0].x)} ${round(points[0].y)}`;
  for (let index = 1; index < points.length; index++) {
    const [from, to] = [points[index - 1], points[index]];
    const third = (to.x - from.x) / 3;
    path += `C${round(from.x + third)} ${round(from.y + third * slope[index - 1])} ${round(to.x - third)} ${round(
      to.y - third * slope[index],
    )} ${round(to.x)} ${round(to.y)}`;
  }
  return path;
}
