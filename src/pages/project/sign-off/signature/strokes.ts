/*
 * Sizes the signature pad and fits drawn strokes to a new size.
 */
import type { PointGroup } from 'signature_pad';

/** Nearly as wide as the window, px. */
export function padSize(windowWidth: number): { width: number; height: number } {
  const width = 0.98 * windowWidth;
  return { width, height: width / 3.75 };
}

/**
 * One factor serves both directions because the pad's proportions are fixed. The given strokes are
 * left unchanged.
 */
export const scaleStrokes = (strokes: readonly PointGroup[], factor: number): PointGroup[] =>
  strokes.map((stroke) => ({
    ...stroke,
    points: stroke.points.map((point) => ({ ...point, x: point.x * factor, y: point.y * factor })),
  }));
