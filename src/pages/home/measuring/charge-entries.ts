/*
 * Asks for the values that a guided charge needs by hand and puts them into the engine and the
 * equipment record. A step number selects either the choice of a charge method or a `Question`,
 * which bundles the title, the prefilled fields, the kind used for the limit check and a `store`
 * callback. Only after all numbers have passed the check does the callback write them. The project
 * is then saved and the engine told to confirm the step, so a cancelled or refused entry leaves
 * everything as it was.
 */
import { STEP } from '../../../providers/engine/state/charge-procedure';
import { isPossible } from '../../../components/entries/limits';
import { unitLabel } from '../../../components/entries/unit-label';
import type { NumberKind } from '../../../components/entries/unit-text';
import type { Dialogs } from '../../../providers/dialogs/dialogs';
import type { GlobalVars } from '../../../providers/global-vars/global-vars';
import type { EquipmentRecord } from '../../../providers/global-vars/records';
import { isEntered, type Loose } from '../../../providers/engine/formulas/presence';
import type { RAVAzedavo } from '../../../providers/engine/ravazedavo';
import { isAdjustingDevice } from '../../../providers/engine/state/mode-and-device';
import { chosenTonnage } from '../../../providers/engine/state/assumed-tonnage';
import { makeTonnageActive } from '../../../providers/engine/system/system-choices';
import { followCorrectedSystem } from '../../../providers/engine/saved-tests/corrected-system';
import { nameplateCharge } from '../../../providers/engine/formulas/charge-amount';
import type { EntryPrompt } from '../../../providers/engine/sides/charge-side';

/**
 * Derived from the second parameter of the prompt's `ask`, so the entries built here keep to the
 * shape that the prompt accepts.
 */
type NumberEntry = Parameters<EntryPrompt['ask']>[1][number];

/**
 * Each label leads to the metering device to activate and to whether the target is an approach.
 * Two labels share the TXV and differ only in that flag. The order of the keys is the order of the
 * buttons.
 */
const CHARGE_METHODS = {
  'Subcooling (TXV)': ['TXV', false],
  'Superheat (Fixed, Piston)': ['Piston', false],
  'Superheat (Fixed, Cap. Tube)': ['Cap. Tube', false],
  'Approach (TXV)': ['TXV', true],
} as const;
type ChargeMethod = keyof typeof CHARGE_METHODS;

interface Question {
  title: string;
  entries: NumberEntry[];
  kind?: NumberKind;
  /** Stores the numbers, in the order of the entries. */
  store(...numbers: number[]): void;
}

/**
 * Null and undefined give an empty field, while a stored 0 is shown as "0".
 */
const shown = (value: unknown): string => (typeof value === 'number' || typeof value === 'string' ? String(value) : '');
const entry = (name: string, placeholder: string, value: unknown): NumberEntry => ({
  name,
  placeholder,
  value: shown(value),
});

interface ChargeNeeds {
  engine: RAVAzedavo;
  globalVars: GlobalVars;
  dialogs: Dialogs;
  prompt: EntryPrompt;
}

/** What the technician enters by hand during the guided charge. Without a project only the engine keeps it. */
export class ChargeEntries {
  constructor(private readonly needs: ChargeNeeds) {}

  async ask(step: number): Promise<void> {
    if (step === STEP.method) return this.askMethod();
    const { engine, globalVars, dialogs, prompt } = this.needs;
    const question = this.questionOf(step);
    if (!question) return;
    const typed = await prompt.ask(question.title, question.entries);
    if (!typed) return;
    // An empty entry counts as 0. One invalid entry refuses all: half a charge would be a wrong one.
    const numbers = question.entries.map(({ name }) => Number(typed[name] ?? ''));
    // Text such as "abc" or "1,5" becomes NaN and is refused here, before `store` has written
    // anything.
    if (numbers.some((number) => !Number.isFinite(number) || !isPossible(question.kind, number)))
      return dialogs.tell('Invalid entry', 'Please try again', 'Dismiss', { in: 'message' });
    // Has to come before the save and the confirmation, since neither is handed the numbers. The
    // save is not awaited, so the charge moves on without waiting for storage.
    question.store(...numbers);
    void globalVars.storeProjectStructure();
    engine.calculateChargeAirflowStep('confirm');
    followCorrectedSystem(engine);
  }

  private async askMethod(): Promise<void> {
    const { engine, dialogs } = this.needs;
    const methods = Object.keys(CHARGE_METHODS) as ChargeMethod[];
    const method = await dialogs.choose<ChargeMethod | 'Cancel'>('Choose Charge Method', [...methods, 'Cancel']);
    if (!method || method === 'Cancel') return;
    const [device, byApproach] = CHARGE_METHODS[method];
    // The method only names the usual valve, a TXV: a system with another adjusting device keeps it.
    if (device !== 'TXV' || !isAdjustingDevice(engine.metering_device)) engine.makeMeteringDeviceActive(device);
    // Set before the step is calculated, and set for every method, so that a change from approach
    // to superheat also clears the flag.
    engine.showChargeAirflowApproach = byApproach;
    engine.calculateChargeAirflowStep('confirm');
    engine.updatePoints();
  }

  /**
   * Builds the question afresh on each call, so the fields show the values of that moment. A step
   * that takes no number gives undefined, and `ask` then ends without a prompt.
   */
  private questionOf(step: number): Question | undefined {
    switch (step) {
      case STEP.subcoolingTarget:
        return this.subcooling();
      case STEP.approachTarget:
        return this.approach();
      case STEP.nameplateCharge:
        // The unit decides only which form appears: both forms write the same two fields of the
        // record.
        return this.needs.globalVars.units.weight_units === 'kg' ? this.chargeInKilograms() : this.chargeInPounds();
      case STEP.tonnage:
        return this.tonnage();
    }
    return undefined;
  }

  private get equipment(): EquipmentRecord | undefined {
    return this.needs.globalVars.equipmentOf();
  }

  private get unit(): string | undefined {
    return unitLabel('temperature_differential1', this.needs.globalVars.units);
  }

  /** A temperature difference in the user's degrees. */
  private shownDifference(difference: Loose): string {
    return isEntered(difference) ? this.needs.engine.prettifyData(difference, 'temperature_differential1', true) : '';
  }

  private subcooling(): Question {
    const { engine } = this.needs;
    const { targets } = engine;
    return {
      title: `Enter target subcooling (${this.unit})`,
      kind: 'temperature_differential1',
      entries: [entry('subcooling', 'Target Subcooling', this.shownDifference(targets.subcooling))],
      store: (typed) => {
        // Typed numbers are converted with the key without the 1, whereas `shownDifference`
        // formats with the key that ends in 1.
        const subcooling = engine.convertData(typed, 'temperature_differential');
        Object.assign(targets, { subcooling_non_fixed: subcooling, subcooling });
        const { equipment } = this;
        // The spread keeps the other targets of the record, and also works when the record has no
        // targets yet.
        if (equipment) equipment.targets = { ...equipment.targets, subcooling_non_fixed: subcooling, subcooling };
      },
    };
  }

  private approach(): Question {
    const { engine } = this.needs;
    const { targets } = engine;
    return {
      title: `Enter target approach (${this.unit})`,
      kind: 'temperature_differential1',
      entries: [entry('approach', 'Target Approach', this.shownDifference(targets.approach_user_defined))],
      store: (typed) => {
        const approach = engine.convertData(typed, 'temperature_differential');
        targets.approach_user_defined = approach;
        const difference: Loose = targets.temperature_difference_condenser;
        // Target subcooling is the condenser's temperature difference less the approach: 12 and 4
        // give 8. Without an entered difference, `subcooling_non_fixed` keeps its earlier value,
        // and the next statement copies that one.
        if (isEntered(difference) && isEntered(approach))
          targets.subcooling_non_fixed = Number(difference) - Number(approach);
        targets.subcooling = targets.subcooling_non_fixed;
        const { equipment } = this;
        // Read only after the calculation, so that the record receives the derived subcooling
        // along with the approach.
        const { subcooling, subcooling_non_fixed } = targets;
        if (equipment)
          equipment.targets = {
            ...equipment.targets,
            approach_user_defined: approach,
            subcooling,
            subcooling_non_fixed,
          };
      },
    };
  }

  private chargeInPounds(): Question {
    const { equipment } = this;
    return {
      title: 'Enter nameplate charge in lbs, oz, or lbs and oz.',
      entries: [
        entry('lbs', 'Pounds', equipment?.lbsFactoryCharge),
        entry('oz', 'Ounces', equipment?.ouncesFactoryCharge),
      ],
      // The parameters follow the order of the entries. Pounds "5" with the ounces left empty
      // arrive as 5 and 0.
      store: (pounds, ounces) => {
        if (equipment) Object.assign(equipment, { lbsFactoryCharge: pounds, ouncesFactoryCharge: ounces });
      },
    };
  }

  private chargeInKilograms(): Question {
    const { engine } = this.needs;
    const { equipment } = this;
    const pounds = nameplateCharge(equipment);
    return {
      title: 'Enter nameplate charge in kg.',
      entries: [entry('kg', 'Kilograms', pounds ? engine.prettifyData(pounds, 'kg', true) : '')],
      store: (kilograms) => {
        if (!equipment) return;
        // The record holds pounds whatever unit was typed: 2 kg are kept as about 4.41 pounds.
        equipment.lbsFactoryCharge = engine.convertData(kilograms, 'weight');
        // The kilograms are the whole charge, ounces included.
        equipment.ouncesFactoryCharge = null;
      },
    };
  }

  private tonnage(): Question {
    const { engine } = this.needs;
    return {
      title: 'Enter nominal tonnage',
      // An assumed one would become a choice with a tap on "Submit".
      entries: [entry('tonnage_nominal', 'Nominal Tonnage', chosenTonnage(engine))],
      // An empty or 0 entry chooses no tonnage, so it cannot replace one chosen earlier.
      store: (tons) => {
        // A calculation could turn to another step than the next question.
        if (tons) makeTonnageActive(engine, tons, false);
      },
    };
  }
}
