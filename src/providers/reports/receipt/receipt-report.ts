/*
 * Joins the sections of the receipt in the order they are printed. The type of the test decides
 * which measurement sections are used. performanceLines is handed that decision, but
 * systemInfoLines repeats the comparison for itself, so a change to one must be made in the other,
 * or the sections would describe different machines.
 */
import type { DisplaySettings } from '../../engine/units/unit-scales';
import type { TestRecords } from '../report-records';
import { GAS_FURNACE_TEST } from '../report-template';
import { customerLines, headingLines, systemLines } from './identity';
import { combustionLines, furnaceElectricalLines, indoorLines, outdoorLines } from './measurements';
import { performanceLines } from './performance';
import type { ReceiptLine } from './receipt-line';
import { systemInfoLines } from './system-info';

/** A saved test for the receipt printer. */
export function receiptReport(records: TestRecords, settings: DisplaySettings): ReceiptLine[] {
  const { test } = records;
  const heats = test.specialTestType === GAS_FURNACE_TEST;
  return [
    ...headingLines(records),
    ...customerLines(records),
    ...systemLines(records),
    ...systemInfoLines(records, settings),
    ...(heats ? combustionLines(records, settings) : outdoorLines(test, settings)),
    ...(heats ? furnaceElectricalLines : indoorLines)(test, settings),
    ...performanceLines(records, settings, heats),
  ];
}
