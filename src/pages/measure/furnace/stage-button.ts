import { Component, inject, input } from '@angular/core';
import { addIcons } from 'ionicons';
import { flame, swapHorizontal } from 'ionicons/icons';
import { finishEntry } from '../../../components/entries/finish-entry';
import { Icon } from '../../../components/icons/icon';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { stageToFill, turnToNextStage } from './stage';

/**
 * Says which stage or cell is being filled, and turns to the next one. The measuring screen does so, too, but not while
 * a program's furnace is tested in another mode.
 */
@Component({
  selector: 'zv-stage-button',
  imports: [Icon],
  template: `
    @if (stage; as name) {
      <div class="zv-card">
        <button type="button" class="zv-row" (click)="turn()">
          <zv-icon name="flame" aria-hidden="true" />
          <span class="zv-row-label">
            <b>{{ name }}</b>
            <small>(Tap to change)</small>
          </span>
          <zv-icon class="zv-row-end" name="swap-horizontal" aria-hidden="true" />
        </button>
      </div>
    }
  `,
  styles: `
    small {
      display: block;
    }
  `,
})
export class StageButton {
  private readonly engine = inject(RAVAzedavo);

  readonly isFlueGas = input(false);

  constructor() {
    addIcons({ flame, swapHorizontal });
  }

  protected get stage(): string | undefined {
    return stageToFill(this.engine, this.isFlueGas());
  }

  /** What is being typed still belongs to the stage on the screen. */
  protected turn(): void {
    finishEntry();
    turnToNextStage(this.engine);
  }
}
