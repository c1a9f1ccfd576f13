import { nameplateCharge } from '../../../providers/engine/formulas/charge-amount';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import type { PartnerRecord } from '../../../providers/global-vars/fields/partner';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';

type Weight = number | string | null | undefined;

/** A typed 0 is a charge; a scale that shows nothing is none. */
function chargeOf(weight: Weight): number | undefined {
  const pounds = weight === 0 ? NaN : parseFloat(String(weight ?? ''));
  return Number.isFinite(pounds) ? pounds : undefined;
}

/**
 * How much of the new refrigerant to begin with, lb: four fifths of the smaller charge. Where all had leaked out, the
 * nameplate alone tells.
 */
export function startingCharge(nameplate: Weight, recovered: Weight): string {
  const [full, left] = [nameplate, recovered].map(chargeOf);
  const charges = [full, left || full === undefined ? left : undefined].filter((charge) => charge !== undefined);
  return charges.length ? (0.8 * Math.min(...charges)).toFixed(1) : '--';
}

/** What is on the nameplate, and what came out of the system. */
export type ChargeKind = 'nameplate' | 'recovered';

/** The two charges of a retrofit, typed or taken from the scale. */
export class Recovery {
  constructor(
    private readonly engine: Pick<RAVAzedavo, 'data'>,
    private readonly vars: Pick<GlobalVars, 'equipmentOf' | 'storeProjectStructure'>,
    private readonly record: () => PartnerRecord,
    private readonly project?: string,
  ) {}

  /**
   * Whether the charge was taken from the scale. After a restart the engine's mark is gone, but a typed charge is a
   * text, and one from the scale a number.
   */
  isCaptured(kind: ChargeKind): boolean {
    const mark = this.engine.data[`${kind}_weight_refrigerant_captured`];
    return mark ?? typeof this.record()[`${kind}_charge`] === 'number';
  }

  /** What the row shows: the scale's present weight until that is captured. Not rounded. */
  shown(kind: ChargeKind): string {
    const { use_scale, [`${kind}_charge` as const]: charge } = this.record();
    return String((use_scale && !this.isCaptured(kind) ? this.engine.data.weight_refrigerant : charge) ?? '');
  }

  captureWeight(kind: ChargeKind): void {
    const { data } = this.engine;
    data[`${kind}_weight_refrigerant_captured`] = true;
    this.write(kind, (data.weight_refrigerant ?? undefined) as number | undefined);
    void this.vars.storeProjectStructure();
  }

  clearWeight(kind: ChargeKind): void {
    this.engine.data[`${kind}_weight_refrigerant_captured`] = false;
    this.write(kind, undefined);
    void this.vars.storeProjectStructure();
  }

  write(kind: ChargeKind, charge: string | number | undefined): void {
    const record = this.record();
    if (charge === undefined) delete record[`${kind}_charge`];
    else record[`${kind}_charge`] = charge;
    this.setStartingCharge(kind === 'nameplate');
  }

  /**
   * Works out the starting charge, and gives the nameplate's charge to the system, where the guided charge reads it. A
   * charge that the system has already stays, and counts here too, unless another one was `entered` on this page.
   */
  setStartingCharge(entered = false): void {
    const record = this.record();
    const equipment = this.vars.equipmentOf(this.project);
    const ofSystem = nameplateCharge(equipment);
    if (equipment && (entered || (record.nameplate_charge && ofSystem === undefined)))
      Object.assign(equipment, { lbsFactoryCharge: record.nameplate_charge, ouncesFactoryCharge: null });
    else if (record.nameplate_charge && ofSystem !== undefined && ofSystem !== Number(record.nameplate_charge))
      record.nameplate_charge = String(ofSystem);
    record.starting_charge = startingCharge(record.nameplate_charge, record.recovered_charge);
  }
}
