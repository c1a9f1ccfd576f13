import type { Loose } from '../../providers/engine/formulas/presence';

export interface Choice<T extends Loose> {
  value: T;
  text: string;
}

/** Options whose shown text is the stored value may be given as the value alone. */
export type ChoiceOption<T extends Loose> = T | Choice<T>;

export const toChoice = <T extends Loose>(option: ChoiceOption<T>): Choice<T> =>
  typeof option === 'object' && option !== null ? option : { value: option, text: String(option ?? '') };

/** Compares as text, since records hold 240 as well as "240". Nothing stored matches only an option for nothing. */
export const chosen = <T extends Loose>(choices: readonly Choice<T>[], value: Loose): number =>
  choices.findIndex((choice) => String(choice.value ?? '') === String(value ?? ''));
