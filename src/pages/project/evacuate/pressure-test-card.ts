import { Component, type ElementRef, inject, input, type OnDestroy, type OnInit, viewChild } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close, refresh, timerOutline } from 'ionicons/icons';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STOPWATCH } from '../../../providers/location/location.provider';
import { finishEntry } from '../../../components/entries/finish-entry';
import { ValueRow } from '../../../components/rows/value-row';
import { FAMILIES } from './instrument-families';
import { LiveRow } from './live-row';
import type { PressureTestRun } from './pressure-test-run';

/** The readings and the result of a pressure test, and the stopwatch that runs it. */
@Component({
  selector: 'zv-pressure-test',
  imports: [IonButton, IonIcon, LiveRow, ValueRow],
  templateUrl: './pressure-test-card.html',
  styleUrl: './pressure-test-card.css',
})
export class PressureTestCard implements OnDestroy, OnInit {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly timer = inject(STOPWATCH);
  protected readonly vars = inject(GlobalVars);
  protected readonly families = FAMILIES;

  readonly test = input.required<PressureTestRun>();
  /** Such as "High Pressure". */
  readonly pressureLabel = input.required<string>();

  /** Start or Stop was tapped, and waits for the probes. */
  protected isWaiting = false;

  private readonly result = viewChild.required<ElementRef<HTMLElement>>('result');

  constructor() {
    addIcons({ close, refresh, timerOutline });
  }

  ngOnInit(): void {
    this.test().resume();
  }

  ngOnDestroy(): void {
    this.test().leaveEntry();
    this.isWaiting = false;
  }

  /**
   * Ends an entry, but not when the phone goes to sleep: that takes the focus from an entry in which the user is still
   * typing.
   */
  protected leaveEntry(): void {
    if (!document.hidden) this.test().leaveEntry();
  }

  protected async start(): Promise<void> {
    if (await this.heardAgain()) this.test().startTimer(true);
  }

  protected async stop(): Promise<void> {
    if (!(await this.heardAgain())) return;
    this.test().stopTimer(true);
    this.result().nativeElement.scrollIntoView({ block: 'nearest' });
  }

  private async heardAgain(): Promise<boolean> {
    finishEntry();
    this.isWaiting = true;
    const isHeard = await this.test().heardAgain();
    // If the page was left while waiting, the stopwatch may show another page's test by now.
    const isHere = this.isWaiting;
    this.isWaiting = false;
    return isHeard && isHere;
  }

  /** °F as recorded or measured, in the user's unit. */
  protected temperature(value: unknown): string {
    return `${this.engine.prettifyData(value, 'temperature1')}\u00A0°${this.vars.units.temperature}`;
  }

  /** psig, in the user's unit. */
  protected pressure(value: unknown): string {
    return `${this.engine.prettifyData(value, 'pressurece1')}\u00A0${this.vars.units.pressurece_units}`;
  }

  protected rows(): [label: string, text: string][] {
    const { record, leakCheck } = this.test();
    const { time_start, temperature_start, pressure_start, time_end, temperature_end, pressure_end, pressure_test } =
      record();
    const atEnd = (value: unknown, show: (value: unknown) => string): string =>
      leakCheck ? (value ? show(value) : '--') : '';
    const temperature = (value: unknown): string => this.temperature(value);
    const pressure = (value: unknown): string => this.pressure(value);
    return [
      ['Start Time', time_start ?? ''],
      ['Start Temperature', temperature_start ? temperature(temperature_start) : ''],
      ['Start Pressure', pressure_start ? pressure(pressure_start) : ''],
      ['End Time', time_end ?? ''],
      ['End Temperature', atEnd(temperature_end, temperature)],
      ['End Pressure', atEnd(pressure_end, pressure)],
      ['Test Pressure', atEnd(pressure_test, pressure)],
    ];
  }
}
