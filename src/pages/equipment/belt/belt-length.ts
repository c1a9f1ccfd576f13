/** The length of a belt, rounded up, from the distance of its shafts and the diameters of its pulleys; inches. */
export const beltSize = (distance: number, small: number, large: number): number =>
  Math.ceil(2 * distance + (Math.PI / 2) * (small + large) + 1);
