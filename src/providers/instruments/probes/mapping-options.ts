import type { DataKey } from '../../engine/state/keys';
import type { ProbeStatus } from '../connection/driver';
import type { FPConnect } from './fieldpiece/fp-connect';
import type { ProbeDriver } from './probe-driver';
import type { TestoConnect } from './testo/testo-connect';

export interface MappingOption {
  text: string;
  role?: 'cancel';
  handler: () => void;
}

/** The Fieldpiece slots that bear another name than the value they feed. */
const FIELDPIECE_SLOTS: Partial<Record<DataKey, string>> = {
  temperature_leaving_dry_bulb: 'hygrometer_blue',
  temperature_entering_dry_bulb: 'hygrometer_red',
};

/** Lets a page choose the probe for a value of its own. */
export class GlobalFuncs {
  /** Value → serial of the probe last chosen for it. */
  readonly mapped_to_serial: Partial<Record<DataKey, string>> = {};

  constructor(readonly bluetooth: { testo: TestoConnect; fp: FPConnect }) {}

  /** A button for each probe of the type, then "Cancel"; none at all when there is no such probe. */
  mappingOptions(key: DataKey, type: string): MappingOption[] {
    const { testo, fp } = this.bluetooth;
    const options = [
      ...this.options('Testo', testo, Object.values(testo.probes_active), type, key, key),
      ...this.options('Fieldpiece', fp, fp.probes_active, type, key, FIELDPIECE_SLOTS[key] ?? key),
    ];
    return options.length > 0 ? [...options, { text: 'Cancel', role: 'cancel', handler: () => undefined }] : [];
  }

  private options(
    maker: string,
    driver: ProbeDriver,
    probes: ProbeStatus[],
    type: string,
    key: DataKey,
    slot: string,
  ): MappingOption[] {
    return probes
      .filter((probe) => probe.type === type)
      .map(({ serial }) => ({
        text: `${maker} S/N:${serial}`,
        handler: () => {
          driver.mapProbe(serial, slot);
          this.mapped_to_serial[key] = serial;
        },
      }));
  }
}
