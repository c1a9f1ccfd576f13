/*
 * Draws the first page of a test's report as a flat list of marks, with positions in inches, and
 * returns beside it the notes that didn't fit. systemReport picks the decoration with variantOf,
 * then walks the template's slots and lets the function that SECTIONS holds for each chosen kind
 * draw into its slot. Notes go under the kinds that NOTES_AT knows. The legend is worked out last,
 * since it depends on the icons that the sections drew. Each group of marks is coloured separately
 * through inked.
 */
import { isVendorType } from '../../global-vars/project-types';
import { fitImage, letter, lines, picture, text, type Mark, type Page, type TextType } from '../paper/drawing';
import { fitText, textWidth, type Typeface } from '../paper/typeface';
import type { ReportImage } from '../report-image';
import { notesOf } from '../report-records';
import { SLOTS, type SectionKind, type ReportTemplate } from '../report-template';
import { INSTRUMENTS } from './badges';
import { customerBlock, disclaimer, equipmentBlock } from './blocks';
import { combustionSection } from './combustion';
import { furnaceElectricalSection } from './furnace-electrical';
import { gasInfoSection } from './gas-info';
import { indoorSection } from './indoor';
import { quickTests } from './leak-tests';
import { cutNotes, type FurtherNotes } from '../paper/notes';
import { outdoorSection } from './outdoor';
import { notesBelowCalculations, performanceCalculations } from './performance-calculations';
import { NOTES_BELOW_METRICS, performanceMetrics } from './performance-metrics';
import { HEAD_TYPE, NOTE_SIZE, panel, readSlot, ROW_TYPE, type Report, type Slot } from './section';
import { systemInfoSection } from './system-info';
import { variantOf } from './variants';

/** The site map over the whole slot. */
function geolocation({ project: { mapImg } }: Report, slot: Slot): Mark[] {
  const { xOrigin, yOrigin, width, height } = slot;
  // Only an image embedded as a data URL is drawn; without one the slot still gets its panel.
  return mapImg?.startsWith('data:') ? [panel(slot), picture(mapImg, xOrigin, yOrigin, width, height)] : [panel(slot)];
}

/**
 * The Record type makes a new section kind fail to compile until it has a drawing function here.
 */
const SECTIONS: Record<SectionKind, (report: Report, slot: Slot) => Mark[]> = {
  'Outdoor Measurements': outdoorSection,
  'Indoor Measurements': indoorSection,
  'System Info & Weather Data': systemInfoSection,
  'Performance Calculations': performanceCalculations,
  Combustion: combustionSection,
  'Electrical Measurements': furnaceElectricalSection,
  'Gas System Info & Weather Data': gasInfoSection,
  'Performance Metrics': performanceMetrics,
  Geolocation: geolocation,
  'Pressure/Duct': quickTests,
};

/** Where the notes begin in the sections that have room for them. */
const NOTES_AT: Partial<Record<SectionKind, (report: Report) => number>> = {
  'Performance Calculations': notesBelowCalculations,
  'Performance Metrics': () => NOTES_BELOW_METRICS,
};
const NOTES_WIDTH = 3.8125;
/** The last baseline above the customer's data. */
const NOTES_END = 7.58;

function testNotes(report: Report, { left }: Slot, y: number): { marks: Mark[]; rest: string | null } {
  const { face } = report;
  const notes = notesOf(report);
  if (!notes) return { marks: [], rest: null };
  const first = y + 0.1875;
  // A row takes 1.25 times its type size, and 72 points make an inch: 9-point type would give
  // 0.15625.
  const step = (ROW_TYPE.size * 1.25) / 72;
  // The room counts baselines from `first` to NOTES_END, both included. With rows 0.15625 apart
  // and `first` at 6.1875, 8.9 steps fit, which makes 9 lines. The 1e-6 keeps a rounding error
  // from losing a line that fits exactly.
  const { shown, rest } = cutNotes(face, notes, {
    width: NOTES_WIDTH,
    room: Math.floor((NOTES_END - first) / step + 1e-6) + 1,
    hint: 'Continued on the next page.',
  });
  return { marks: [text(left, y, 'Notes:', HEAD_TYPE), ...lines(left, first, shown, ROW_TYPE)], rest };
}

/**
 * Marks that have a colour of their own keep it, and pictures pass unchanged. Coloured marks are
 * copies, so shared ones aren't altered.
 */
const inked = (marks: readonly Mark[], colour: string): Mark[] =>
  marks.map((mark) => (mark.what === 'text' && !mark.colour ? { ...mark, colour } : mark));

const LEGEND_Y = 7.71;
const LEGEND_TYPE: TextType = { size: NOTE_SIZE };

/** Says which instruments the letters on the icons stand for. */
function legend(face: Typeface, marks: readonly Mark[]): Mark[] {
  const pictures = new Set(marks.flatMap((mark) => (mark.what === 'picture' ? [mark.picture] : [])));
  // Runs on across the entries, so they must be laid out in order. Letters 0.1 wide and a name 0.5
  // wide put the next entry at 0.25 + 0.1 + 0.04 + 0.5 + 0.14 = 1.03.
  let x = 0.25;
  return Object.values(INSTRUMENTS).flatMap(({ icon, letters, name }) => {
    if (!pictures.has(icon)) return [];
    const entry = [
      { words: letters, type: { ...LEGEND_TYPE, style: 'bold' } as TextType, gap: 0.04 },
      { words: name, type: LEGEND_TYPE, gap: 0.14 },
    ];
    return entry.map(({ words, type, gap }) => {
      const mark = text(x, LEGEND_Y, words, type);
      x += textWidth(face, words, type) + gap;
      return mark;
    });
  });
}

const LOGO_SIZE = [2.15625, 0.5] as const;
const COMPANY_RIGHT = 8.25;

function companyLogo({ aspect_ratio, base64 }: ReportImage, position: ReportTemplate['logo_position']): Mark {
  const inHeader = position === 'Header';
  const boxHeight = inHeader ? 0.7 : 2.25;
  const { width, height } = fitImage(aspect_ratio, 2.25, boxHeight);
  // Centres the logo in the header's box: a height of 0.5 gives 0.15 + 0.1 = 0.25. Elsewhere its
  // top is fixed at 8.
  const y = inHeader ? 0.15 + (boxHeight - height) / 2 : 8;
  return picture(base64, COMPANY_RIGHT - width, y, width, height);
}

/** The first page of a report, and the notes that it has no room for. */
export function systemReport(report: Report, company?: ReportImage): { page: Page; further: FurtherNotes[] } {
  const { test, project, equipment, template, face } = report;
  const variant = variantOf(project.specialProjectType, template.theme);
  // Goes by the chosen position alone, even if no company logo is there to draw. The other logos
  // then move down the page.
  const isHeaderTaken = template.logo_position === 'Header';

  const marks: Mark[] = [];
  if (variant.header) marks.push(picture(variant.header, 0, 0, 8.5, 1));
  if (variant.footer) marks.push(picture(variant.footer, 0, 7.75, 8.5, 4.5));
  if (isVendorType(project.specialProjectType)) {
    marks.push(picture('program-logo.png', 0.25, 10, ...LOGO_SIZE));
    if (template.zevar_logo) marks.push(picture('zevar-logo.png', 6.6, isHeaderTaken ? 9.5 : 0.15, 1.584, 0.852));
  }
  marks.push(...inked([fitText(face, 0.25, 0.75, test.test_name || 'System Test', { size: 13 }, 4.5)], variant.title));

  const further: FurtherNotes[] = [];
  const sections: Mark[] = [];
  for (const name of SLOTS) {
    // The layout must have been read into `template.json` by now, since a slot without geometry is
    // skipped.
    const [kind, geometry] = [template[name], template.json[name]];
    if (!kind || !geometry || !Object.hasOwn(SECTIONS, kind)) continue;
    const slot = readSlot(geometry);
    sections.push(...SECTIONS[kind](report, slot));
    const notesAt = NOTES_AT[kind];
    if (!notesAt) continue;
    const notes = testNotes(report, slot, notesAt(report));
    sections.push(...notes.marks);
    // Null means that everything fitted; only a remainder gets a further page.
    if (notes.rest !== null) further.push({ heading: 'Notes (continued)', text: notes.rest });
  }
  // None of the chosen sections has room for the notes.
  if (notesOf(report) && !SLOTS.some((name) => template[name] in NOTES_AT))
    further.push({ heading: 'Notes', text: notesOf(report) });
  marks.push(...inked([...sections, ...legend(face, sections)], variant.sections));

  const blocks = [...customerBlock(face, report), ...equipmentBlock(face, equipment), ...disclaimer(face)];
  marks.push(...inked(blocks, variant.blocks));
  // Ends at 6.09375 + 2.15625 = 8.25, the same right edge that the company's logo keeps.
  if (variant.logo) marks.push(picture(variant.logo, 6.09375, isHeaderTaken ? 8 : 0.25, ...LOGO_SIZE));
  if (template.logo && company) marks.push(companyLogo(company, template.logo_position));
  return { page: letter(marks), further };
}
