/*
 * Draws the Title 24 questions as two folding sections, bound directly to the facts kept in the
 * injected engine. The facts are loaded once on init; after that an answer is written into the
 * engine's object first and then saved under the name of its fact. Choices and ticks do both in
 * one step, while typed numbers are written as they change and saved when the field is left. The
 * component holds no copy of the answers, so whatever else alters the engine's facts is what the
 * template reads next.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { FoldSection } from '../../../components/frame/fold-section';
import { SegmentRow } from '../../../components/rows/segment-row';
import { TickRow } from '../../../components/rows/tick-row';
import { ValueRow } from '../../../components/rows/value-row';
import type { Loose } from '../../../providers/engine/calculations/presence';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { loadTitle24, saveTitle24, type SystemFact } from '../../../providers/engine/records/title24-load-save';

const newOrExisting = (part: string) => [
  { value: 'new', text: `New ${part}` },
  { value: 'existing', text: `Existing ${part}` },
];

const HEATING_TYPES = [
  { value: 'furnace', text: 'Furnace' },
  { value: 'heat_pump', text: 'Heat Pump' },
];

/**
 * Built once for the module, so the template passes the same array at every change detection
 * rather than a new one that would count as a changed input.
 */
const FURNACE_PARTS = newOrExisting('Furnace');

/**
 * `as const` keeps each `fact` a literal type, which lets the template index the facts with it and
 * pass it on as a SystemFact.
 */
const FURNACE_ENTRIES = [
  { fact: 'furnace_efficiency', label: 'Efficiency', example: 90 },
  { fact: 'furnace_input', label: 'Input', example: 100000 },
  { fact: 'furnace_output', label: 'Output', example: 90000 },
] as const;

/**
 * Shown for both heating types, unlike the furnace rows above them in the template.
 */
const PARTS = [
  { fact: 'condenser_new_or_existing', label: 'Condenser', options: newOrExisting('Condenser') },
  { fact: 'coil_new_or_existing', label: 'Coil', options: newOrExisting('Coil') },
  { fact: 'ducts_new_or_existing', label: 'Ducts', options: newOrExisting('Ducts') },
] as const;

const EXEMPTIONS = [
  { fact: 'no_cooling_system_present', label: 'No cooling system present or inoperable' },
  { fact: 'asbestos', label: 'Asbestos' },
  { fact: 'less_than_40_feet_unconditioned', label: 'Less than 40 linear feet unconditioned space' },
  { fact: 'new_but_non_accessible', label: 'New but non accessible' },
] as const;

/** What the energy code asks of a system: which parts are new, and what exempts it. */
@Component({
  selector: 'zv-title24-sections',
  imports: [FoldSection, SegmentRow, TickRow, ValueRow],
  template: `
    <zv-fold-section title="New or Existing" [(open)]="collapsibles['new_or_existing']!">
      <zv-segment-row
        label="Heating System Type"
        [options]="heatingTypes"
        [value]="facts.furnace_or_heat_pump"
        (valueChange)="save('furnace_or_heat_pump', $event)"
      />
      @if (facts.furnace_or_heat_pump === 'furnace') {
        <zv-segment-row
          label="Furnace"
          [options]="furnaceParts"
          [value]="facts.furnace_new_or_existing"
          (valueChange)="save('furnace_new_or_existing', $event)"
        />
        @for (entry of furnaceEntries; track entry.fact) {
          <zv-value-row
            unit="BTU/hr"
            saveOn="key"
            [label]="entry.label"
            [placeholder]="'i.e. ' + entry.example"
            [value]="facts[entry.fact]"
            (changed)="facts[entry.fact] = $event"
            (left)="saveTitle24(entry.fact)"
          />
        }
      }
      @for (part of parts; track part.fact) {
        <zv-segment-row
          [label]="part.label"
          [options]="part.options"
          [value]="facts[part.fact]"
          (valueChange)="save(part.fact, $event)"
        />
      }
    </zv-fold-section>

    <zv-fold-section title="Exemptions" [(open)]="collapsibles['exemptions']!">
      @for (exemption of exemptions; track exemption.fact) {
        <zv-tick-row
          [label]="exemption.label"
          [value]="facts[exemption.fact]"
          (valueChange)="save(exemption.fact, $event)"
        />
      }
    </zv-fold-section>
  `,
  styles: ':host { display: contents; }',
})
export class Title24Sections implements OnInit {
  private readonly active = inject(RAVAzedavo);
  protected readonly heatingTypes = HEATING_TYPES;
  protected readonly furnaceParts = FURNACE_PARTS;
  protected readonly furnaceEntries = FURNACE_ENTRIES;
  protected readonly parts = PARTS;
  protected readonly exemptions = EXEMPTIONS;

  /**
   * Runs before the template is first rendered, so the rows start out with the loaded facts.
   */
  ngOnInit(): void {
    loadTitle24(this.active);
  }

  /**
   * The two-way `open` bindings write into this object of the engine, so whether a section is open
   * outlives the component. A getter follows the engine if it replaces the object.
   */
  protected get collapsibles() {
    return this.active.collapsibles;
  }

  /**
   * Looked up on every access and not kept in a field, so that reads and writes reach the engine's
   * present object even if loading puts a new one there.
   */
  protected get facts() {
    return this.active.title24.system_information;
  }

  /**
   * The value must be in place before saveTitle24 runs, because that call is given only the name
   * of the fact and not its value.
   */
  protected save(fact: SystemFact, value: Loose): void {
    this.facts[fact] = value;
    this.saveTitle24(fact);
  }

  /**
   * Number rows call this directly when they are left, since their `changed` handler has already
   * stored the value. For example, typing 90 as the efficiency updates the fact along the way, and
   * leaving the field saves it.
   */
  saveTitle24(changed: SystemFact): void {
    saveTitle24(this.active, changed);
  }
}
