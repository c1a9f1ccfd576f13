/** An open overlay with a text; its text may change while it shows. */
export interface Busy {
  say(text: string): void;
  close(): Promise<void>;
}

/** Where an alert's text stands. Texts are escaped; "<br>" alone becomes a line break. */
export interface AlertPlace {
  /** Only a button closes it: no tap beside it, nor Android's back button. */
  stays?: boolean;
  /** "markup" is a message shown as it is: the app's own words, and whatever else is in it must have been escaped. */
  in?: 'subtitle' | 'message' | 'markup';
  /** The filled button; the last one, unless given. */
  main?: string;
}

/** Alerts, questions, sheets, overlays and toasts in the app's fixed wording shapes. */
export abstract class Dialogs {
  /** Whether a question is open, or the user is in an entry. What the app asks by itself has to wait. */
  isAsking?(): boolean;
  /** One sentence and one button; settles when it is closed. */
  abstract tell(title: string, text: string, button?: string, place?: AlertPlace): Promise<void>;
  /** The way back first, then the action. Gives the text of the button, or null when closed otherwise. */
  abstract ask<B extends string>(
    title: string,
    text: string,
    buttons: readonly B[],
    place?: AlertPlace,
  ): Promise<B | null>;
  /** An action sheet, as a rule with "Cancel" last. What takes something away for good stands out. */
  abstract choose<B extends string>(title: string, buttons: readonly B[], destructive?: B): Promise<B | null>;
  /** Gives one text as it was typed; null when the user thinks better of it. */
  abstract askText(title: string, placeholder: string, button: string, message?: string): Promise<string | null>;
  abstract busy(text: string): Busy;
  /** A toast below the header, for 3 s. */
  abstract brief(text: string): Promise<void>;
}
