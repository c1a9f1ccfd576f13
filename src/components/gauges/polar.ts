/** Points about a pivot at 0, 0; degrees count clockwise from 3 o'clock, as needles do. */
function pointAt(radius: number, angle: number): string {
  const radians = (angle * Math.PI) / 180;
  return `${(radius * Math.cos(radians)).toFixed(2)} ${(radius * Math.sin(radians)).toFixed(2)}`;
}

/** An open arc, to be stroked. */
export function arcPath(radius: number, from: number, to: number): string {
  const large = to - from > 180 ? 1 : 0;
  return `M${pointAt(radius, from)}A${radius} ${radius} 0 ${large} 1 ${pointAt(radius, to)}`;
}

/** One line across the scale at each angle. */
export const tickPath = (angles: readonly number[], inner: number, outer: number): string =>
  angles.map((angle) => `M${pointAt(inner, angle)}L${pointAt(outer, angle)}`).join('');

/** A piece of a ring, to be filled. */
export function ringPath(inner: number, outer: number, from: number, to: number): string {
  const large = to - from > 180 ? 1 : 0;
  return (
    `M${pointAt(outer, from)}A${outer} ${outer} 0 ${large} 1 ${pointAt(outer, to)}` +
    `L${pointAt(inner, to)}A${inner} ${inner} 0 ${large} 0 ${pointAt(inner, from)}Z`
  );
}

/** A whole ring, to be filled; a disc would hide what stands in it. */
export function hoopPath(inner: number, outer: number): string {
  const circle = (radius: number, sweep: 0 | 1): string =>
    `M${radius} 0A${radius} ${radius} 0 1 ${sweep} ${-radius} 0A${radius} ${radius} 0 1 ${sweep} ${radius} 0Z`;
  return circle(outer, 1) + circle(inner, 0);
}
