import { Component, inject, input, output } from '@angular/core';
import { addIcons } from 'ionicons';
import { chevronForward, location, partlySunnyOutline, statsChart } from 'ionicons/icons';
import { findingMark, gravest, type Flag, type Mark } from '../faults/fault-marks';
import { FlagSign } from '../faults/flag-sign';
import { SectionHead } from '../frame/section-head';
import { Icon } from '../icons/icon';
import { Markup } from '../rows/markup';
import { ValueRow } from '../rows/value-row';
import { RAVAzedavo } from '../../providers/engine/ravazedavo';
import { hasReadings } from '../../providers/engine/state/capture';
import type { SavedTest } from '../../providers/reports/report-records';
import type { ResultGroup, ResultRow } from './result-groups';

/** The views of a saved test: the list of the others, three kinds of results, and the fault that was opened. */
export type TestPosition = 'list' | 'list-environment' | 'performance' | 'diagnostics' | 'diagnostics_details';

/** The fault that was opened. */
export interface FaultLink {
  diagnostics_details: string;
  flag: Flag;
}

/** One view of a saved test. Further rows of the list stand inside the element. */
@Component({
  selector: 'zv-test-view',
  imports: [FlagSign, Icon, Markup, SectionHead, ValueRow],
  templateUrl: './test-view.html',
  styleUrl: './test-view.css',
})
export class TestView {
  protected readonly engine = inject(RAVAzedavo);

  readonly test = input.required<SavedTest>();
  readonly position = input.required<TestPosition>();
  readonly link = input.required<FaultLink>();
  readonly groups = input.required<readonly ResultGroup[]>();
  /** The results by the rules of the system's program, which take the place of the list. */
  readonly verdicts = input<readonly ResultRow[]>();

  readonly opened = output<TestPosition>();
  readonly explained = output<{ type: string; title: string }>();

  protected readonly VIEWS: readonly [view: TestPosition, text: string, icon: string][] = [
    ['list-environment', 'Environmental Conditions', 'partly-sunny-outline'],
    ['performance', 'System Performance', 'stats-chart'],
    ['diagnostics', 'Diagnostics', ''],
  ];

  constructor() {
    addIcons({ chevronForward, location, partlySunnyOutline, statsChart });
  }

  /** In the user's unit; nothing where the test has no such value. */
  protected get outdoorTemperature(): string {
    const { temperature_outdoor_dry_bulb: stored } = this.test().data ?? {};
    return stored === undefined ? ' ' : this.engine.prettifyData(stored, 'temperature1');
  }

  protected get faults() {
    return this.test().diagnostics?.multi_point_analysis || [];
  }

  protected get findings() {
    return this.test().diagnostics?.single_point_analysis || [];
  }

  protected readonly findingMark = findingMark;

  protected markOf({ format }: { format?: number }): Mark {
    return format === 1 ? 'caution' : 'red';
  }

  /** How the lists of the diagnostics view end up; none where nothing was measured. */
  protected get diagnosis(): Mark | 'none' | undefined {
    const { data = {}, diagnostics } = this.test();
    if (!diagnostics?.multi_point_analysis && !hasReadings({ data })) return undefined;
    return gravest([...this.faults.map(this.markOf), ...this.findings.map(findingMark)]);
  }
}
