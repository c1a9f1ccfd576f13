/** Plain shapes as SVG, in the unit of the frame that they stand in. */
export const box = (x, y, width, height, fill, radius = 0, edge = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${edge}/>`;
export const edge = (colour, width) => `stroke="${colour}" stroke-width="${width}"`;
export const line = (path, colour, width, fill = 'none') =>
  `<path d="${path}" fill="${fill}" ${edge(colour, width)} stroke-linecap="round" stroke-linejoin="round"/>`;
export const disc = (x, y, radius, fill, rim = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${rim}/>`;
/** The left end of the text stands at x unless another anchor is given. */
export const words = (x, y, size, text, fill, { weight = 500, anchor = 'start', font = 'Barlow' } = {}) =>
  `<text x="${x}" y="${y}" font-size="${size}" font-weight="${weight}" font-family="${font}" fill="${fill}" text-anchor="${anchor}">${escaped(text)}</text>`;

const escaped = (text) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;');

const at = (degrees, radius) => {
  const angle = (degrees * Math.PI) / 180;
  return `${(Math.cos(angle) * radius).toFixed(4)} ${(Math.sin(angle) * radius).toFixed(4)}`;
};
/** A part of a circle around 0, 0; angles grow clockwise from the right. */
export const arc = (from, to, radius, colour, width) =>
  `<path d="M${at(from, radius)}A${radius} ${radius} 0 ${to - from > 180 ? 1 : 0} 1 ${at(to, radius)}" fill="none" ${edge(colour, width)}/>`;
export const spoke = (degrees, from, to, colour, width) =>
  `<path d="M${at(degrees, from)}L${at(degrees, to)}" fill="none" ${edge(colour, width)}/>`;
export const moved = (x, y, ...parts) => `<g transform="translate(${x} ${y})">${parts.join('')}</g>`;
