import { Directive, inject, type OnInit } from '@angular/core';
import type { RefrigerantRecord } from '../../../providers/engine/formulas/refrigerant-table';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { Navigation } from '../../../providers/navigation/navigation';
import { HIGH_GLIDE } from './high-glide';
import { getRefrigerant } from './refrigerant-rows';

/** A page on which one refrigerant of the table is chosen. */
@Directive()
export abstract class RefrigerantPicker implements OnInit {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly navigation = inject(Navigation);
  private readonly highGlide = inject(HIGH_GLIDE);

  incomingData?: readonly RefrigerantRecord[];
  currentValue?: string;

  protected table: readonly RefrigerantRecord[] = [];
  /** True from the first tap on a refrigerant: further taps choose nothing. */
  protected busy = false;

  /** Puts the refrigerant into the system that the page is about. */
  protected abstract setNewRefrigerant(refrigerant: RefrigerantRecord): void;
  abstract closeModal(): Promise<void>;

  async ngOnInit(): Promise<void> {
    this.table = this.incomingData?.length ? this.incomingData : await this.engine.getRefrigerants();
  }

  async choose(name: string): Promise<void> {
    const refrigerant = getRefrigerant(this.table, name);
    if (!refrigerant || this.busy) return;
    this.busy = true;
    if (await this.highGlide.accepted(refrigerant)) {
      this.setNewRefrigerant(refrigerant);
      await this.closeModal();
    } else this.busy = false;
  }
}
