/*
 * Builds the temperature, humidity and wet bulb rows for the return and the supply air. A saved
 * reading goes into the engine's data and then through updateMoisture, together with its stream
 * and the quantity that was entered. The flags in data.calculated tell which values were derived,
 * and the rows read them to decide how they present themselves.
 */
import { hasReading, isSet } from '../../../../providers/engine/formulas/presence';
import type { Reading } from '../../../../providers/engine/state/keys';
import { AIR_PROBES, THERMOSTAT } from '../../../../providers/engine/state/probe-sources';
import { streamKeys, updateMoisture, type AirQuantity, type AirStream } from '../../shared/air-moisture';
import { LiveRow, ReadingRow, type PageReadings, type RowLook } from '../../shared/reading-row';

/**
 * The thermostat is a known source for the dry bulb alone: the humidity row knows only AIR_PROBES,
 * and the wet bulb row none.
 */
const DRY_BULB_SOURCES: readonly string[] = [...AIR_PROBES, THERMOSTAT];

class TemperatureRow extends ReadingRow {
  constructor(
    page: PageReadings,
    protected readonly stream: AirStream,
    protected readonly quantity: AirQuantity,
    look: RowLook,
  ) {
    super(page, streamKeys(stream)[quantity], look);
  }

  /**
   * The reading must be stored first, because updateMoisture is given the data and the name of the
   * quantity, but not the value.
   */
  override saveData(value: Reading): void {
    super.saveData(value);
    updateMoisture(this.page.engine.data, this.stream, this.quantity);
  }
}

class WetBulbRow extends TemperatureRow {
  constructor(page: PageReadings, stream: AirStream, look: RowLook) {
    super(page, stream, 'wetBulb', look);
    // The humidity isn't derived, so this wet bulb is: it is no entry to be shown again.
    if (!page.engine.data.calculated?.[streamKeys(stream).humidity]) delete page.entries[this.key];
  }

  /** Also where an instrument measures the humidity, from which the wet bulb follows. */
  override get supplied(): boolean {
    return this.calculated || this.measured;
  }

  protected override get measured(): boolean {
    const { source } = this.page.engine;
    const { dryBulb, humidity } = streamKeys(this.stream);
    // One source is enough: a dry bulb from an instrument counts even if the humidity was typed.
    return isSet(source[dryBulb]) || isSet(source[humidity]);
  }

  override get calculated(): boolean {
    return Boolean(this.page.engine.data.calculated?.[streamKeys(this.stream).wetBulb]);
  }
}

class HumidityRow extends LiveRow {
  constructor(
    page: PageReadings,
    private readonly stream: AirStream,
    look: RowLook,
  ) {
    super(page, streamKeys(stream).humidity, look);
  }

  /** As long as a wet bulb waits for its dry bulb, the humidity can be typed instead. */
  override get calculated(): boolean {
    const { data } = this.page.engine;
    // The flag alone doesn't make the humidity calculated. With the flag, a dry bulb of 70.2 and
    // no source this row counts as calculated; with a source of its own it doesn't.
    const isDerived = Boolean(data.calculated?.[this.key]) && hasReading(data[streamKeys(this.stream).dryBulb]);
    return isDerived && !isSet(this.source);
  }

  override get readOnly(): boolean {
    return super.readOnly || this.calculated;
  }

  override saveData(value: Reading): void {
    super.saveData(value);
    updateMoisture(this.page.engine.data, this.stream, 'humidity');
  }
}

/** The air before and after the indoor coil. */
export function airRows(page: PageReadings): ReadingRow[] {
  // The placeholders are matched by position: dry bulb, humidity, wet bulb. Their type is just a
  // list of strings, so the compiler wouldn't notice a swap.
  const rows = (stream: AirStream, name: string, [dryBulb, humidity, wetBulb]: readonly string[]): ReadingRow[] => [
    new TemperatureRow(page, stream, 'dryBulb', {
      label: `${name} Temperature`,
      kind: 'temperature1',
      placeholder: dryBulb,
      known: DRY_BULB_SOURCES,
    }),
    new HumidityRow(page, stream, {
      label: `${name} %RH`,
      kind: '1',
      whole: 100,
      placeholder: humidity,
      known: AIR_PROBES,
    }),
    new WetBulbRow(page, stream, {
      label: `${name} Wet Bulb`,
      kind: 'temperature1',
      placeholder: wetBulb,
      known: [],
    }),
  ];
  return [
    ...rows('entering', 'Return', ['i.e. 70.2', 'i.e. 50.0', 'i.e. 61.3']),
    ...rows('leaving', 'Supply', ['i.e. 49.2', 'i.e. 85.1', 'i.e. 44.6']),
  ];
}
