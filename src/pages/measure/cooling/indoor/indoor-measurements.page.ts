/*
 * Gathers the readings taken at the indoor unit: the air, the airflow and the static pressures.
 * When the page opens, it enters the indoor half of the test, loads the Title 24 facts if the
 * project needs them, and builds the rows for air and pressures on one shared page object. The
 * airflow has no such rows: it goes through a Grills object made together with the page. On
 * submit, that object gets its turn before the base class.
 */
import { Component, inject } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, calculator, remove } from 'ionicons/icons';
import { FieldMarks } from '../../../../components/entries/field-marks';
import { SectionHead } from '../../../../components/frame/section-head';
import { InfoCard } from '../../../../components/frame/info-card';
import { PageHeader } from '../../../../components/frame/page-header';
import { SubmitFooter } from '../../../../components/frame/submit-footer';
import { Icon } from '../../../../components/icons/icon';
import { addOwnIcons } from '../../../../components/icons/own-icons';
import { ChoiceRow } from '../../../../components/rows/choice-row';
import { SegmentRow } from '../../../../components/rows/segment-row';
import { TextRow } from '../../../../components/rows/text-row';
import { TickRow } from '../../../../components/rows/tick-row';
import { ValueRow } from '../../../../components/rows/value-row';
import { BROWSER } from '../../../../platform/tokens';
import type { Loose } from '../../../../providers/engine/formulas/presence';
import { loadTitle24, saveTitle24 } from '../../../../providers/engine/saved-tests/title24-load-save';
import { CaptureHead } from '../../shared/capture-head';
import { MANOMETER } from '../../shared/manometer';
import { MeasurementsPage } from '../../shared/measurements.page';
import { templatePaths, type ReadingRow } from '../../shared/reading-row';
import { ReadingRowComponent } from '../../shared/reading-row.component';
import type { CrucialReading } from '../../shared/submit-measurements';
import { airRows } from './air-rows';
import { airflowUnit, Grills } from './grills';
import { pressureRows, type PressureRows } from './pressure-rows';

/** Where the hole for a static pressure was drilled. */
const hole = (name: string, side: 'return' | 'supply') => {
  // `as const` keeps the exact key names instead of a plain string. For 'return' they are
  // pressure_static_return_external_location and the same name with _other at its end.
  const key = `pressure_static_${side}_external_location` as const;
  return { label: `${name} Hole Location`, key, other: `${key}_other` as const, paths: templatePaths(key) };
};

/** The air side, measured at the indoor unit. */
@Component({
  selector: 'page-indoor-measurements',
  imports: [
    SectionHead,
    CaptureHead,
    ChoiceRow,
    FieldMarks,
    InfoCard,
    IonButton,
    IonContent,
    IonHeader,
    Icon,
    IonIcon,
    PageHeader,
    ReadingRowComponent,
    SegmentRow,
    SubmitFooter,
    TextRow,
    TickRow,
    ValueRow,
  ],
  templateUrl: './indoor-measurements.page.html',
  styleUrl: './indoor-measurements.page.css',
})
export class VozModalSubpageIndoorMeasurementsPage extends MeasurementsPage {
  protected readonly group = 'indoor';
  /**
   * inject() needs Angular's injection context, which a field initializer has. The engine and vars
   * come from the base class, whose constructor has run by then.
   */
  protected readonly grills = new Grills(this.engine, this.vars, inject(MANOMETER), inject(BROWSER));
  protected readonly paths = {
    airflow: templatePaths('airflow'),
    probe: templatePaths('pspp_hspp'),
  };
  /** Beside the first two of the static pressures. */
  protected readonly holes = [hole('Return', 'return'), hole('Supply', 'supply')];
  protected readonly places = [
    { value: 'no-hole', text: 'No Hole' },
    { value: 'plenum', text: 'Plenum' },
    { value: 'cabinet', text: 'Cabinet' },
    { value: 'transition', text: 'Transition' },
    { value: 'other', text: 'Other' },
  ];
  protected readonly methods = [
    { value: 'flow grid', text: 'Flow Grid' },
    { value: 'flow hood', text: 'Flow Hood' },
    { value: 'plen press', text: 'Plenum Pressure' },
  ];
  protected readonly placements = [
    { value: 'hspp', text: 'HSPP' },
    { value: 'pspp', text: 'PSPP' },
  ];
  protected air: ReadingRow[] = [];
  /**
   * Has no value until open() has run; the `!` only quiets the compiler, so nothing may read it
   * earlier.
   */
  protected pressures!: PressureRows;

  constructor() {
    super();
    addOwnIcons();
    // ion-icon finds an icon by its name only after it has been registered here.
    addIcons({ add, calculator, remove });
  }

  protected get place(): string {
    return this.engine.mode === 'Refrigeration' ? 'Case' : 'Indoor';
  }

  /**
   * Calls the imported function of the same name, not itself. A stored 'm3/h' gives 'm³/h (S)',
   * while 'SCFM' stays without the suffix.
   */
  protected get airflowUnit(): string {
    return airflowUnit(this.vars.units.airflow_units);
  }

  /**
   * Read anew each time because the heading follows the engine's mode: 'Case Measurements' in
   * Refrigeration, otherwise 'Indoor Measurements'.
   */
  protected get about(): string {
    return (
      `<strong>${this.place} Measurements</strong> are those taken at the indoor unit: the return and supply air, the ` +
      'airflow and the external static pressures. They give the capacity and the efficiency of the system, and show ' +
      'whether it moves enough air.'
    );
  }

  protected get title24(): boolean {
    return this.vars.projectIsT24();
  }

  protected open(): void {
    const { engine, vars } = this;
    const savedTestData = engine.enterTestHalf(this.testSection, 'indoor');
    if (this.title24) loadTitle24(engine);
    // The air and pressure rows share this object, including `entries`, which is kept by row key
    // and starts empty at each opening.
    const page = { engine, vars, savedTestData, entries: {} };
    this.air = airRows(page);
    this.pressures = pressureRows(page);
  }

  protected crucialReadings(): CrucialReading[] {
    const { data, mode } = this.engine;
    const readings = [
      { name: 'Return Temperature', value: data.temperature_entering_dry_bulb },
      { name: 'Return %RH', value: data.relative_humidity_entering },
      { name: 'Supply Temperature', value: data.temperature_leaving_dry_bulb },
      { name: 'Supply %RH', value: data.relative_humidity_leaving },
    ];
    // The filter goes by the end of the displayed name: in Refrigeration two of the four readings
    // remain, Return %RH and Supply %RH. Rewording a name can therefore change which readings
    // count as crucial.
    return mode === 'Refrigeration' ? readings.filter(({ name }) => name.endsWith('%RH')) : readings;
  }

  override submit(): Promise<void> {
    // This has to come first, since it may still write the manometer's airflow into the engine's
    // data, for example 1133 for a live 1133.4. The base class should find it there when it
    // submits.
    this.grills.submit();
    return super.submit();
  }

  protected saveTitle24(fact: 'pspp_hspp' | 'airflow_type', choice: Loose): void {
    // The choice must be in title24 before saveTitle24 runs, which is told only the name of the
    // fact.
    this.engine.title24.system_information[fact] = choice;
    saveTitle24(this.engine, fact);
  }
}
