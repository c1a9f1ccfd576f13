import { inject } from '@angular/core';
import type { Keyboard } from '../../../platform/keyboard';
import { KEYBOARD } from '../../../platform/tokens';
import { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { recalculate } from '../../../providers/engine/pass/recalculate';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';

interface Ending {
  /** What the opener of a modal gets; it applies this itself, after the copy into the record. */
  result: object;
  /** Takes the choice into the engine. */
  apply?: () => void;
}

/** Ends a page on which a property of the system under test is chosen: once, however often it is tapped. */
export class FinishChoice {
  private finished = false;

  constructor(
    private readonly engine: RAVAzedavo,
    private readonly vars: GlobalVars,
    private readonly navigation: Pick<Navigation, 'leave'>,
    private readonly keyboard: Pick<Keyboard, 'hide'>,
  ) {}

  async finish({ result, apply }: Ending): Promise<void> {
    if (this.finished) return;
    this.finished = true;
    const { engine, vars, navigation } = this;
    void this.keyboard.hide();
    if (apply) {
      apply();
      recalculate(engine);
    }
    const closed = navigation.leave(result);
    if (vars.projectOf()) engine.setProjectFromActive();
    await closed;
  }
}

/** For a field of a page: each page ends by itself. */
export const finishChoice = (): FinishChoice =>
  new FinishChoice(inject(RAVAzedavo), inject(GlobalVars), inject(Navigation), inject(KEYBOARD));
