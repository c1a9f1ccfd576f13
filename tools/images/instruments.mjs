/** The marks of instruments, in a frame of 96 by 96: a plain sign of the kind and a short name, readable at 20 px. */
import { bundled } from '../bundled.mjs';
import { BLUE, box, FIELD, GREY, INK, line, RED, text } from './shapes.mjs';

const { PROBES } = await bundled("export { PROBES } from './src/providers/engine/state/probe-sources';");

const plate = (sign, name, size) =>
  box(3, 3, 90, 90, 16, '#fff', FIELD, 5) + sign + text(48, 82, size, name, INK, 'middle', 700);

const clampMeter = line('M37 42C27 30 31 15 43 12M59 42c10-12 6-27-6-30', GREY, 7);
const manifold = line('M20 40h56', GREY, 7) + line('M32 40V17', BLUE, 11) + line('M64 40V17', RED, 11);
const receiver = line('M48 42V28M30 17a25 25 0 0 1 36 0M38 26a13 13 0 0 1 20 0', GREY, 7);
const probe = line('M18 28h38', GREY, 7) + line('M60 28h16', GREY, 19);
const thermostat =
  `<circle cx="48" cy="28" r="14" fill="none" stroke="${GREY}" stroke-width="7"/>` + line('M48 28l6-6', RED, 5);

/** A handheld case with its hose: two of them for a manometer, one with a flame for an analyzer. */
const manometer = line('M31 14h34v23H31zM40 37v8M56 37v8', GREY, 7);
const analyzer = line('M22 14h26v36H22zM48 44h10', GREY, 7) + line('M70 46c-12-8-6-18 0-32c7 14 12 24 0 32', RED, 6);

export const INSTRUMENTS = {
  // A maker without a mark of its own below gets the letters that stand for it in reports.
  ...Object.fromEntries(Object.values(PROBES).map(({ picture, letters }) => [picture, plate(probe, letters, 46)])),
  'dg-1000.png': plate(manometer, '1000', 40),
  'caldrix.png': plate(analyzer, 'Caldrix', 28),
  'bacharach.jpg': box(0, 0, 96, 96, 0, '#fff') + plate(analyzer, 'Bach.', 34),
  'idvm-510.png': plate(clampMeter, '510', 46),
  'idvm-550.png': plate(clampMeter, '550', 46),
  'velnor_logo.png': plate(manifold, '410M', 38),
  'tarnic_icon.png': plate(receiver, '410C', 38),
  'testo_logo.png': plate(probe, 'Testo', 34),
  'fp.png': plate(probe, 'FP', 46),
  'uei-hub.png': plate(probe, 'UEi', 46),
  'sporlan_pro_logo.png': plate(probe, 'Pro/R', 33),
  'sporlan_legacy_logo.png': plate(probe, 'Gen 1', 34),
  'zevar-icon.jpg': box(0, 0, 96, 96, 0, '#fff') + plate(thermostat, 'Zevar', 33),
};
