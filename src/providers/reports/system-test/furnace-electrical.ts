/*
 * Draws the electrical panel by turning each shared rule into a row and stepping the rows down
 * from the slot's top in the first column.
 */
import type { Mark } from '../paper/drawing';
import { FURNACE_ELECTRICAL } from '../furnace-electrical';
import { ruledRow } from './row-rule';
import {
  firstColumn,
  heading,
  panel,
  placed,
  rowMarks,
  sectionPicture,
  TOP_HEADING,
  type Report,
  type Slot,
} from './section';

const STEP = 0.2;

/**
 * `printed` stands after the spread so that it overrides the rule's own setting.
 */
export const furnaceElectricalSection = (report: Report, slot: Slot): Mark[] => [
  panel(slot),
  sectionPicture(slot, 'house.jpg'),
  heading(slot, TOP_HEADING, 'Electrical Measurements'),
  ...placed(
    slot,
    FURNACE_ELECTRICAL.map((rule) => ruledRow(report, { ...rule, printed: 'when given' })),
    slot.top,
    STEP,
  ).flatMap((row) => rowMarks(report, firstColumn(slot), row)),
];
