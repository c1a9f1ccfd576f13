/*
 * Shows the performance groups as read-only rows, for the live system or for one half of a utility
 * program's test. `ngOnInit` decides which by asking the engine for the test half, and keeps a
 * finished record if there is one. The template then reads `groups`, which passes that record on
 * to `performanceGroups`.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { PageHeader } from '../../../../components/frame/page-header';
import { SectionHead } from '../../../../components/frame/section-head';
import { ValueRow } from '../../../../components/rows/value-row';
import { RAVAzedavo } from '../../../../providers/engine/ravazedavo';
import { GlobalVars } from '../../../../providers/global-vars/global-vars';
import { performanceGroups, type OfTest, type PerformanceGroup } from './performance-rows';

/** Everything that follows from the readings, as a list that moves with them. */
@Component({
  selector: 'page-performance-calculations',
  imports: [IonHeader, IonContent, PageHeader, SectionHead, ValueRow],
  template: `
    <ion-header>
      <zv-page-header title="Performance Calculations" />
    </ion-header>
    <ion-content>
      <div class="zv-form">
        @for (group of groups; track group.title) {
          <section class="zv-card">
            <zv-section-head [title]="group.title" />
            @for (row of group.rows; track row.label) {
              <zv-value-row
                [label]="row.label"
                [icon]="row.icon"
                [value]="row.value"
                [formatted]="true"
                [readOnly]="true"
              />
            }
          </section>
        }
      </div>
    </ion-content>
  `,
})
export class VozModalSubpagePerformanceCalculationsPage implements OnInit {
  private readonly engine = inject(RAVAzedavo);
  private readonly vars = inject(GlobalVars);

  /** The half of a utility program's test that the page belongs to. */
  testSection?: string;
  /**
   * Undefined means that the rows follow the live readings.
   */
  private finished?: OfTest;

  ngOnInit(): void {
    // Without data for the section the page stays with the live engine.
    const data = this.engine.enterTestHalf(this.testSection, 'performance');
    if (!data) return;
    const tests = this.vars.projectOf()?.tests;
    // Index 1 holds the half whose section ends in 'test_out'; any other section, or none, takes
    // index 0.
    const test = tests?.[this.testSection?.endsWith('test_out') ? 1 : 0]?.testInfo as Partial<OfTest> | undefined;
    // The order of the spread matters: the empty targets yield to those of the test, and the data
    // that the engine returned replace the test's own.
    this.finished = { targets: {}, ...test, data };
  }

  protected get groups(): PerformanceGroup[] {
    // Built again at each access, so the rows move with the engine.
    return performanceGroups(this.engine, this.finished);
  }
}
