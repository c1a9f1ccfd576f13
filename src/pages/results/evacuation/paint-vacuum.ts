import type { ChartOptions } from './chart-options';
import { drawVacuum, LABEL_SIZE, type VacuumDrawing } from './vacuum-drawing';

const INK = '#34465a';
const LINE = '#2d5391';
const THICK = 5;
/** px over which a target's line appears. */
const FADE = 300;

/** Paints the chart on a canvas, on the screen as for the report. The targets' labels end at `labelsEnd`. */
export function paintVacuum(context: CanvasRenderingContext2D, drawing: VacuumDrawing, labelsEnd: number): void {
  const { left, right, top, bottom } = drawing;
  const width = right - left;
  context.fillStyle = '#ffffff';
  context.fillRect(left, top, width, bottom - top);

  context.globalAlpha = 0.75;
  for (const band of drawing.bands) {
    if (band.height <= 0) continue;
    const shades = context.createLinearGradient(0, band.top + band.height, 0, band.top);
    band.colours.forEach((colour, at) => shades.addColorStop(at, `rgb(${colour.join()})`));
    context.fillStyle = shades;
    context.fillRect(left, band.top, width, band.height);
  }
  context.globalAlpha = 1;

  for (const { y, colour } of drawing.targets) {
    const appearing = context.createLinearGradient(left, 0, left + FADE, 0);
    appearing.addColorStop(0, `${colour}00`);
    appearing.addColorStop(1, colour);
    context.fillStyle = appearing;
    context.fillRect(left, y - THICK / 2, width, THICK);
  }

  context.save();
  context.beginPath();
  context.rect(left, 0, width, bottom + THICK);
  context.clip();
  context.lineWidth = THICK;
  context.lineCap = context.lineJoin = 'round';
  context.strokeStyle = LINE;
  context.stroke(new Path2D(drawing.path));
  context.restore();

  paintTexts(context, drawing, labelsEnd);
}

function paintTexts(context: CanvasRenderingContext2D, drawing: VacuumDrawing, labelsEnd: number): void {
  const { left, right, bottom } = drawing;
  const type = `600 ${LABEL_SIZE}px 'Barlow Semi Condensed', system-ui, Arial, sans-serif`;
  context.font = type;
  context.fillStyle = INK;
  context.textAlign = 'right';
  for (const { at, text } of drawing.rows) context.fillText(text, left - 6, at + LABEL_SIZE * 0.35);
  context.textAlign = 'center';
  for (const { at, text } of drawing.columns) {
    const half = context.measureText(text).width / 2;
    context.fillText(text, Math.min(at, right - half + 8), bottom + LABEL_SIZE + 6);
    context.fillRect(at - 0.5, bottom, 1, 5);
  }

  context.font = `italic ${type}`;
  context.textAlign = 'right';
  // Readable also where the curve runs beneath.
  context.strokeStyle = 'rgba(255,255,255,0.75)';
  context.lineWidth = 4;
  for (const { textY, label } of drawing.targets) {
    context.strokeText(label, labelsEnd, textY);
    context.fillText(label, labelsEnd, textY);
  }
}

const PICTURE = { width: 1000, height: 500 };
/** px that are cut off at the left, at the top and at the right. */
const EDGE = 10;
/** The plot is as wide as the report's text, and the curve's ends have no times. */
const MARGIN = { left: 68, right: 68, top: 24, bottom: 36 };
/** Small texts stay sharp in print. */
const DENSITY = 2;
const QUALITY = 0.5;

/** The chart for the report, as a JPEG data URL. */
export function vacuumPicture(options: ChartOptions): string {
  const canvas = document.createElement('canvas');
  canvas.width = (PICTURE.width - 2 * EDGE) * DENSITY;
  canvas.height = (PICTURE.height - EDGE) * DENSITY;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Nothing can be drawn');
  context.fillStyle = '#ffffff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.scale(DENSITY, DENSITY);
  context.translate(-EDGE, -EDGE);
  const drawing = drawVacuum(options, PICTURE, { margin: MARGIN });
  paintVacuum(context, { ...drawing, columns: drawing.columns.slice(1, -1) }, drawing.right - 6);
  return canvas.toDataURL('image/jpeg', QUALITY);
}
