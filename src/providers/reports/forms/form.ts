import { lines, picture, type Mark, type Page, type TextType } from '../paper/drawing';
import { fitBlock, fitText, type Typeface } from '../paper/typeface';

/** Words on the blank form, from the left end of their baseline. */
export interface Label {
  label: string;
  x: number;
  y: number;
  as?: 'title' | 'heading' | 'small';
}

/** A line for a text, from the left end of its baseline. A longer text shrinks until it fits the line. */
export interface TextField<Source> {
  /** Stands before the line. */
  caption?: string;
  x: number;
  y: number;
  length: number;
  /** Room below the first line, for a text of several. */
  height?: number;
  type?: TextType;
  answer: (source: Source) => string | null | undefined;
}

/** A box for a check, from its top left corner. */
export interface CheckField<Source> {
  /** Stands behind the box. */
  caption?: string;
  x: number;
  y: number;
  isChecked: (source: Source) => boolean;
}

/** One table draws the blank form and fills it in, so that answers meet their lines and boxes. */
export type FormField<Source> = Label | TextField<Source> | CheckField<Source>;

export interface FormPage<Source> {
  /** The file of the blank form, and its size. */
  picture: string;
  width: number;
  height: number;
  fields: readonly FormField<Source>[];
}

export interface FormStyle {
  paper: { width: number; height: number };
  /** Of a text that names none. */
  type: TextType;
  check: { picture: string; size: number };
}

/** A page of a form with its answers. */
export function drawForm<Source>(face: Typeface, style: FormStyle, page: FormPage<Source>, source: Source): Page {
  const { check, paper } = style;
  const answers = page.fields.flatMap((field): Mark[] => {
    const { x, y } = field;
    if ('isChecked' in field)
      return field.isChecked(source) ? [picture(check.picture, x, y, check.size, check.size)] : [];
    if (!('answer' in field)) return [];
    const answer = field.answer(source);
    if (!answer) return [];
    const type = field.type ?? style.type;
    return field.height === undefined
      ? [fitText(face, x, y, answer, type, field.length)]
      : lines(x, y, ...fitBlock(face, answer, type, field.length, field.height));
  });
  return { ...paper, marks: [picture(page.picture, 0, 0, page.width, page.height), ...answers] };
}
