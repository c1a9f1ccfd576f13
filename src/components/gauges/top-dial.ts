import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular';
import { NO_VALUE } from '../../providers/engine/display/prettify-data';
import { Needle, NEEDLE_STYLES } from './needle';
import { arcPath, hoopPath, ringPath, tickPath } from './polar';
import { fittingSize, textWidth } from './view-model/text-size';
import type { ChargeReadout, DialReadout, TopDialView } from './view-model/top-dials';

const [START, END] = [-230, 50];
/** In the guided charge: too low, good, too high. */
const CHARGE_BANDS = [
  { path: ringPath(103.5, 118.5, START, -150.7), color: 'var(--zv-low)' },
  { path: ringPath(103.5, 118.5, -149.3, -30.7), color: 'var(--zv-ideal)' },
  { path: ringPath(103.5, 118.5, -29.3, END), color: 'var(--zv-high)' },
];

/** The widest that a readout may be, within the hub. */
const [WIDTH, PRESSURE_WIDTH] = [116, 125];

function sayReadout(readout: DialReadout): string {
  if (readout.display === 'pressure')
    return `${readout.pressure} ${readout.pressureUnit}, ${readout.temperature} ${readout.temperatureUnit}`;
  if (readout.display === 'charge') return `${readout.caption} ${readout.value} ${readout.unit}`;
  return `${readout.label} ${readout.value} ${readout.unit}`;
}

/** One of the two large dials. It fills the width that it is given; its drawing is 280 units wide and 275 high. */
@Component({
  selector: 'zv-top-dial',
  imports: [IonIcon, Needle],
  template: `
    <svg viewBox="0 0 280 275" role="group" [attr.aria-label]="says()">
      <g transform="translate(140 137.5)">
        <circle class="face" [class]="rim()" r="126.5" />

        @if (dial().readout.display === 'charge') {
          @for (band of chargeBands; track band.path) {
            <path [attr.d]="band.path" [style.fill]="band.color" />
          }
        } @else {
          <path class="track" [attr.d]="track" />
        }
        <path class="short" [attr.d]="shortTicks()" />
        <path class="long" [attr.d]="longTicks()" />

        @if (dial().saturation; as saturation) {
          <path
            class="refrigerant"
            [id]="dial().side === 'left' ? 'refColorLeft' : 'refColorRight'"
            [attr.d]="refrigerantBand"
            [style.stroke]="saturation.color"
          />
          <path class="notch" [attr.d]="notches()" />
          <text class="inner" x="-43" y="94">{{ saturation.scale[0] }}</text>
          <text class="inner" x="43" y="94">{{ saturation.scale[1] }}</text>
        }
        <text class="outer" x="-41" y="112">{{ dial().scale[0] }}</text>
        <text class="outer" [attr.x]="scaleEnd()" y="112">{{ dial().scale[1] }}</text>

        @if (dial().target; as target) {
          <!-- The engine draws about (150, 147): the band at a radius of 136, its ends at 128. Both belong at 111. -->
          <g transform="scale(0.8162) translate(-150 -147)">
            <path class="band" [id]="dial().side + '-gauge-target-arc'" [attr.d]="target.arc" />
          </g>
          <g transform="scale(0.8672) translate(-150 -147)">
            <path class="end" [id]="dial().side + '-gauge-target-start-tick'" [attr.d]="target.startTick" />
            <path class="end" [id]="dial().side + '-gauge-target-end-tick'" [attr.d]="target.endTick" />
          </g>
        }

        <path
          [id]="dial().hub.id"
          [attr.d]="hub"
          [style.fill]="dial().hub.silent ? 'red' : dial().hub.color"
          [style.stroke]="dial().hub.silent ? 'red' : 'none'"
          stroke-width="5.5"
        />

        <g [zvNeedle]="dial().needle">
          <path class="halo" d="M79-9 116-2.8V2.8L79 9Z" />
          <path d="M79-9 116-2.8V2.8L79 9Z" />
          <path class="ink" d="M85.5 0H113.5" />
        </g>

        @if (dial().target; as target) {
          <g
            class="marker"
            role="button"
            [attr.tabindex]="target.marker.visible ? 0 : -1"
            [attr.aria-label]="(dial().side === 'left' ? 'Low' : 'High') + ' side target'"
            [zvNeedle]="target.marker"
            (click)="pick.emit(dial().side === 'left' ? 'top1' : 'top2')"
            (keydown.enter)="pick.emit(dial().side === 'left' ? 'top1' : 'top2')"
          >
            <circle cx="127" r="37" fill="transparent" />
            <path d="M135-10V10L120 0Z" />
          </g>
        }

        @switch (dial().readout.display) {
          @case ('pressure') {
            @if (pressure(); as readout) {
              <text class="title" y="-51">
                <tspan>Z</tspan>
                <tspan [style.fill]="readout.accent">V</tspan>
              </text>
              <text class="value" y="-8" [style.font-size.px]="readout.temperatureSize">
                <tspan [class.none]="readout.temperature === none" [textContent]="readout.temperature"></tspan>
                <tspan
                  class="beside"
                  dx="2"
                  [attr.dy]="readout.temperatureSize * -0.26"
                  [textContent]="readout.temperatureUnit"
                ></tspan>
              </text>
              <text
                class="value"
                y="42"
                [class.none]="readout.pressure === none"
                [style.font-size.px]="readout.pressureSize"
              >
                {{ readout.pressure }}
              </text>
              <text class="unit" y="62.5">{{ readout.pressureUnit }}</text>
            }
          }
          @case ('charge') {
            @if (charge(); as readout) {
              <text class="setting" y="-27" [style.font-size.px]="readout.settingSize">{{ readout.setting }}</text>
              <text class="caption" y="-10">{{ readout.caption }}</text>
              <text class="value" y="36" [class.none]="readout.value === none" [style.font-size.px]="readout.size">
                {{ readout.value }}
              </text>
              <text class="unit" y="56">{{ readout.unit }}</text>
            }
          }
          @case ('furnace') {
            @if (furnace(); as readout) {
              <text class="value" y="12" [class.none]="readout.value === none" [style.font-size.px]="readout.size">
                {{ readout.value }}
              </text>
              <text class="unit" y="33">{{ readout.unit }}</text>
              <text class="setting" y="55.5">{{ readout.label }}</text>
            }
          }
        }
      </g>
    </svg>

    @if (charge(); as readout) {
      @if (readout.sign || readout.setting) {
        <button
          type="button"
          class="sign setting-sign"
          [attr.aria-label]="readout.says + ' ' + readout.setting"
          (click)="pick.emit(readout.opens)"
        >
          @if (readout.sign; as sign) {
            <ion-icon [name]="sign.icon" [style.color]="sign.color" aria-hidden="true" />
          }
        </button>
      }
    } @else {
      <button type="button" class="sign" [attr.aria-label]="'Enlarge: ' + says()" (click)="enlarge.emit(single())">
        @if (furnace(); as readout) {
          <ion-icon class="picture" [name]="readout.icon" aria-hidden="true" />
        }
      </button>
    }
  `,
  styles: `
    ${NEEDLE_STYLES}
    :host {
      display: block;
      position: relative;
      aspect-ratio: 280 / 275;
      container-type: inline-size;
      --unit: calc(100cqw / 280);
    }
    svg {
      display: block;
      width: 100%;
      height: 100%;
      overflow: visible;
      font-family: var(--zv-number-font);
      font-variant-numeric: tabular-nums;
      text-anchor: middle;
      user-select: none;
    }
    .face {
      fill: #fff;
      stroke-width: 3.5;
      stroke: #5a6b7c;
    }
    .face.low {
      stroke: var(--zv-low-side);
    }
    .face.high {
      stroke: var(--zv-high-side);
    }
    .track {
      fill: #e4eaf0;
    }
    .refrigerant {
      fill: none;
      stroke-width: 9;
    }
    .long {
      stroke: var(--zv-ink-2);
      stroke-width: 2.4;
    }
    .short {
      stroke: #8a97a5;
      stroke-width: 1.2;
    }
    .notch {
      stroke: #fff;
      stroke-width: 2;
    }
    .band,
    .end {
      fill: none;
      stroke: #89c92e;
      stroke-width: 18.4;
      transition: d 0.5s ease;
    }
    .end {
      stroke: #2f5e08;
      stroke-width: 20.8;
    }
    .halo {
      stroke: #fff;
      stroke-width: 5;
      stroke-linejoin: round;
    }
    .ink {
      stroke: var(--zv-ink);
      stroke-width: 3.2;
      stroke-linecap: round;
    }
    .marker {
      cursor: pointer;
      outline: none;
    }
    .marker path {
      stroke: #2f5e08;
      stroke-width: 2;
      stroke-linejoin: round;
    }
    .marker:focus-visible path {
      stroke: var(--ion-color-primary);
      stroke-width: 4;
    }
    text {
      fill: var(--zv-ink-2);
      font-weight: 600;
    }
    .value {
      fill: var(--zv-ink);
      font-weight: 700;
    }
    /* Two dashes, not one. */
    .none {
      letter-spacing: 0.14em;
    }
    .title {
      font-size: 18px;
      font-weight: 700;
      fill: var(--zv-ink-3);
    }
    .unit,
    .outer {
      font-size: 20px;
    }
    .unit,
    .beside,
    .inner {
      fill: var(--zv-ink-3);
    }
    .beside {
      font-size: 20px;
      font-weight: 600;
    }
    .inner {
      font-size: 15.5px;
    }
    .setting {
      font-size: 18px;
      font-weight: 700;
      fill: var(--zv-ink);
    }
    .caption {
      font-size: 15px;
    }
    .sign {
      position: absolute;
      left: calc(108 * var(--unit));
      top: calc(60 * var(--unit));
      width: calc(64 * var(--unit));
      height: calc(46 * var(--unit));
      display: flex;
      align-items: center;
      justify-content: center;
      padding: 0;
      border: 0;
      border-radius: 10px;
      background: none;
      cursor: pointer;
    }
    /* A finger needs 44 px, also where the dial is small or drawn at a smaller scale. */
    .sign::after {
      content: '';
      position: absolute;
      inset: 50% auto auto 50%;
      width: max(44px, 74 * var(--unit));
      height: max(44px, 74 * var(--unit));
      translate: -50% -50%;
    }
    .sign:focus-visible {
      outline: 3px solid var(--ion-color-primary);
    }
    .setting-sign {
      align-items: flex-start;
      height: calc(52 * var(--unit));
    }
    .sign ion-icon {
      font-size: calc(34 * var(--unit));
    }
    .sign .picture {
      font-size: calc(50 * var(--unit));
      color: var(--zv-ink-2);
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class TopDial {
  readonly dial = input.required<TopDialView>();

  /** The tap that shows this dial alone, or both again. */
  readonly enlarge = output<'singleLeft' | 'singleRight'>();
  /** The tap on the target mark, or on what the guided charge goes by. */
  readonly pick = output<'top1' | 'top2' | ChargeReadout['opens']>();

  protected readonly none = NO_VALUE;
  protected readonly chargeBands = CHARGE_BANDS;
  protected readonly track = ringPath(103.5, 118.5, START, END);
  protected readonly refrigerantBand = arcPath(97, START, END);
  protected readonly hub = hoopPath(75.75, 79.25);

  /** These stay the same from reading to reading, and so do the paths made of them. */
  private readonly ticks = computed(() => this.dial().ticks);
  private readonly notchAngles = computed(() => this.dial().saturation?.notches);
  private readonly inCharge = computed(() => this.dial().readout.display === 'charge');
  protected readonly shortTicks = computed(() =>
    this.inCharge() ? tickPath(this.ticks().short, 92, 97.5) : tickPath(this.ticks().short, 103.5, 109),
  );
  protected readonly longTicks = computed(() =>
    this.inCharge() ? tickPath(this.ticks().long, 89.5, 97.5) : tickPath(this.ticks().long, 103.5, 118.5),
  );
  protected readonly notches = computed(() => tickPath(this.notchAngles() ?? [], 92, 102));

  /** Where the number at the scale's end is centred: long ones keep off the rim. */
  protected readonly scaleEnd = computed(() => Math.min(41, 57 - 10 * textWidth(this.dial().scale[1])));

  protected readonly rim = computed(() => {
    const { readout, side } = this.dial();
    if (readout.display !== 'pressure') return 'face';
    return side === 'left' ? 'face low' : 'face high';
  });
  protected readonly single = computed(() => (this.dial().side === 'left' ? 'singleLeft' : 'singleRight'));

  protected readonly says = computed(() => {
    const { readout, side, hub } = this.dial();
    const name = readout.display === 'pressure' ? `${side === 'left' ? 'Low' : 'High'} side ` : '';
    return name + sayReadout(readout) + (hub.silent ? ', probe silent' : '');
  });

  protected readonly pressure = computed(() => {
    const { readout } = this.dial();
    if (readout.display !== 'pressure') return undefined;
    const room = PRESSURE_WIDTH - 2 - 20 * textWidth(readout.temperatureUnit);
    return {
      ...readout,
      temperatureSize: fittingSize(textWidth(readout.temperature), 44, room),
      pressureSize: fittingSize(textWidth(readout.pressure), 54, PRESSURE_WIDTH),
    };
  });
  protected readonly charge = computed(() => {
    const { readout } = this.dial();
    if (readout.display !== 'charge') return undefined;
    return {
      ...readout,
      settingSize: fittingSize(textWidth(readout.setting), 18, WIDTH),
      size: fittingSize(textWidth(readout.value), 54, WIDTH),
    };
  });
  protected readonly furnace = computed(() => {
    const { readout } = this.dial();
    if (readout.display !== 'furnace') return undefined;
    return { ...readout, size: fittingSize(textWidth(readout.value), 54, WIDTH) };
  });
}
