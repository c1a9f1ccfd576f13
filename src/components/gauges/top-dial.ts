import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { NO_VALUE } from '../../providers/engine/units/prettify-data';
import { Icon } from '../icons/icon';
import { Needle } from './needle';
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
    return `${readout.expected ? 'expected ' : ''}${readout.pressure} ${readout.pressureUnit}, ${readout.temperature} ${readout.temperatureUnit}`;
  if (readout.display === 'charge') return `${readout.caption} ${readout.value} ${readout.unit}`;
  return `${readout.label} ${readout.value} ${readout.unit}`;
}

/** One of the two large dials. It fills the width that it is given; its drawing is 280 units wide and 275 high. */
@Component({
  selector: 'zv-top-dial',
  imports: [Icon, Needle],
  templateUrl: './top-dial.html',
  styleUrls: ['./dial.css', './top-dial.css'],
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
  protected readonly halfRing = ringPath(103.5, 118.5, 0, 180);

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

  /** The band of good pressures, in pieces of half a circle at the most. */
  protected readonly halves = computed(() => {
    const { start, end } = this.dial().target ?? {};
    if (!start || !end) return [];
    const [from, to] = [Math.min(start.angle, end.angle), Math.max(start.angle, end.angle)];
    if (to - from <= 180) return [{ from, span: to - from }];
    return [from, to - 180].map((edge) => ({ from: edge, span: 180 }));
  });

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
