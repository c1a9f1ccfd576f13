import { Directive, inject, type OnInit } from '@angular/core';
import type { RefrigerantRecord } from '../../../providers/engine/calculations/refrigerant-table';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { Navigation } from '../../../providers/navigation/navigation';
import { HIGH_GLIDE } from './high-glide';
import { recordsOf } from './refrigerant-rows';

/** A page on which one refrigerant of the table is chosen. */
@Directive()
export abstract class RefrigerantPicker implements OnInit {
  protected readonly engine = inject(RAVAzedavo);
  protected readonly navigation = inject(Navigation);
  private readonly highGlide = inject(HIGH_GLIDE);

  incomingData?: readonly RefrigerantRecord[];
  currentValue?: string;

  protected table: readonly RefrigerantRecord[] = [];
  /** One choice at a time, and none after the last. */
  protected busy = false;

  /** Takes the refrigerant over, and closes the page. */
  protected abstract take(refrigerant: RefrigerantRecord): Promise<void>;

  async ngOnInit(): Promise<void> {
    this.table = this.incomingData?.length ? this.incomingData : await this.engine.getRefrigerants();
  }

  async choose(name: string): Promise<void> {
    const [refrigerant] = recordsOf(this.table, [name]);
    if (!refrigerant || this.busy) return;
    this.busy = true;
    if (await this.highGlide.accepted(refrigerant)) await this.take(refrigerant);
    else this.busy = false;
  }
}
