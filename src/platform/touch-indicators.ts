/** A layer that shows where the screen is touched, for demonstrations. */
export interface TouchIndicators {
  show(on: boolean): void;
}
