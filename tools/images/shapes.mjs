/** Colours and plain shapes of which the pictures are made, as SVG. */
export const INK = '#0e1b2a';
export const GREY = '#34465a';
export const FIELD = '#7f8e9d';
export const LINE = '#d5dde5';
export const PALE = '#e4eaf0';
export const BAR = '#143a6b';
export const BLUE = '#2b69ca';
export const RED = '#990000';
export const ORANGE = '#ffc933';

/**
 * The stroke straddles the edge: a width of 78 with a stroke of 6 covers 84.
 */
export const box = (x, y, w, h, r, fill, stroke = 'none', width = 2) =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}" stroke="${stroke}" stroke-width="${width}"/>`;
/**
 * The default fill matters, since SVG would otherwise fill the area of an open path with black.
 */
export const line = (d, stroke = GREY, width = 4, fill = 'none') =>
  `<path d="${d}" fill="${fill}" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
export const disc = (x, y, r, fill, stroke = 'none', width = 2) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" stroke="${stroke}" stroke-width="${width}"/>`;
/**
 * Here y is the baseline, not the top. The words enter the markup unescaped, so callers must write
 * & and < as entities.
 */
export const text = (x, y, size, words, fill = INK, anchor = 'middle', weight = 600) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-weight="${weight}" fill="${fill}" text-anchor="${anchor}">${words}</text>`;
