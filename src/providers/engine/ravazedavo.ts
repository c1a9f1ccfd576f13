import { convertData, type EntryKind } from './units/convert-data';
import { getEnergyStars } from './units/energy-ratings';
import { delimitNumbers } from './units/number-text';
import { convertToLbsOz, prettifyData, type DisplayKind } from './units/prettify-data';
import { displaySettings } from './display/display-settings';
import { ChargeSide } from './sides/charge-side';

/**
 * The measurement engine: instruments and pages write readings into it, a calculation pass turns them into results,
 * targets and faults, and everyone reads them there. One lives as long as the app; in a script see `createEngine`.
 */
export class RAVAzedavo extends ChargeSide {
  prettifyData(value: unknown, kind?: DisplayKind | '' | null, raw?: boolean, passText?: boolean): string {
    return prettifyData(value, kind, displaySettings(this), raw, passText);
  }

  convertData<Entry extends number | string | null | undefined>(
    entry: Entry,
    kind: EntryKind,
  ): Entry | number | undefined {
    return convertData(entry, kind, displaySettings(this));
  }

  delimitNumbers(text: string | number): string {
    return delimitNumbers(text);
  }

  convertToLbsOz(pounds: number): string {
    return convertToLbsOz(pounds);
  }

  getEnergyStars(cop: number): number | undefined {
    return getEnergyStars(cop);
  }
}
