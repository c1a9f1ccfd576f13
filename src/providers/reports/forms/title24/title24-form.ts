/*
 * Turns the field lists into pages, either from a saved test or from the running engine. `SHEETS`
 * fixes the order, the sizes and the test each sheet depends on, and both forms take their pages
 * from it. The saved form leaves out sheets whose test the project does not ask for and adds the
 * photos at the end; the live form draws every sheet and no photos.
 */
import { fitImage, letter, picture, type Mark, type Page } from '../../paper/drawing';
import { fitText, type Typeface } from '../../paper/typeface';
import type { ReportImage } from '../../report-image';
import { drawForm, type FormPage, type FormStyle } from '../form';
import { isOn, liveField, savedField, type Live, type Saved, type Title24Field } from './answers';
import { EQUIPMENT } from './equipment';
import { COMPONENTS, NOTES, PROJECT } from './project';
import { AIRFLOW, CHARGE, DIFFERENCES, DUCTS, FAN } from './tests';

/**
 * These are also the keys looked up in the project's `project_information`, so the names must
 * match those stored there.
 */
type Test = 'duct_test' | 'refrigerant_charge' | 'airflow' | 'fan_watt';

/** The sheets with the sizes of their pictures. Some are only there for a project that asks for their test. */
const SHEETS: readonly { fields: Title24Field[]; width: number; height: number; test?: Test }[] = [
  { fields: PROJECT, width: 5.5, height: 8.3 },
  { fields: NOTES, width: 5.5, height: 8.2 },
  { fields: COMPONENTS, width: 5.5, height: 7.38 },
  { fields: EQUIPMENT, width: 5.5, height: 7.93 },
  { fields: DUCTS, width: 5.5, height: 5.92, test: 'duct_test' },
  { fields: CHARGE, width: 5.7, height: 8.5, test: 'refrigerant_charge' },
  { fields: DIFFERENCES, width: 5.5, height: 7.5, test: 'refrigerant_charge' },
  { fields: AIRFLOW, width: 5.5, height: 5.85, test: 'airflow' },
  { fields: FAN, width: 5.5, height: 5.85, test: 'fan_watt' },
];

const STYLE: FormStyle = {
  paper: { width: 5.5, height: 8.5 },
  type: { size: 18 },
  check: { picture: 'check.jpg', size: 0.25 },
};

/**
 * The picture's number is the sheet's place in `SHEETS` plus one: the airflow sheet at index 7
 * uses title24-8.jpg. Reordering the list means renaming the pictures.
 */
const sheet = ({ width, height }: (typeof SHEETS)[number], at: number) => ({
  picture: `title24-${at + 1}.jpg`,
  width,
  height,
});

/**
 * Numbered before any sheet is filtered out, so a skipped duct sheet does not shift the pictures
 * of those after it.
 */
export const TITLE_24_PAGES: readonly (FormPage<Saved> & { test?: Test })[] = SHEETS.map((page, at) => ({
  ...sheet(page, at),
  test: page.test,
  fields: page.fields.map(savedField),
}));

/**
 * A photo starting at 5.5 ends at 10.5 at most, which leaves room for its description at 10.67 on
 * a page 11 high.
 */
const PHOTO_HEIGHT = 5;
const WIDEST_PHOTO = 7;

/** Two photos to a letter page, each with its description below. */
function photoPages(face: Typeface, photos: readonly ReportImage[]): Page[] {
  const pages: Page[] = [];
  photos.forEach(({ aspect_ratio: ratio, base64, description }, at) => {
    if (at % 2 === 0) pages.push(letter());
    const top = at % 2 === 0 ? 0.125 : 5.5;
    // A ratio of 1.2 would be 5.83 high at full width, so it becomes 6 by 5; a ratio of 2 stays 7
    // by 3.5.
    const { width, height } = fitImage(ratio, WIDEST_PHOTO, PHOTO_HEIGHT);
    const marks: Mark[] = [];
    // A photo without image data still takes up its half of the page, and its description is
    // printed there.
    if (base64) marks.push(picture(base64, 0.75, top, width, height));
    if (description) marks.push(fitText(face, 0.75, top + 5.17, description, { size: 12 }, 7.5));
    pages.at(-1)?.marks.push(...marks);
  });
  return pages;
}

/** The form of a saved test, with the photos of its system. */
export function title24Form(face: Typeface, records: Saved, photos: readonly ReportImage[]): Page[] {
  const asked = records.project.title24?.project_information ?? {};
  return [
    ...TITLE_24_PAGES.filter(({ test }) => !test || isOn(asked[test])).map((page) =>
      drawForm(face, STYLE, page, records),
    ),
    ...photoPages(face, photos),
  ];
}

/** The form as the engine knows the job now, with all its sheets. */
export const liveTitle24Form = (face: Typeface, engine: Live): Page[] =>
  SHEETS.map((page, at) => drawForm(face, STYLE, { ...sheet(page, at), fields: page.fields.map(liveField) }, engine));
