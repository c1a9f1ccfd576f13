import { toPlainBase64 } from '../../../platform/links/url-safe-base64';
import { isRecord } from '../../global-vars/records';

/** These keys would reach the prototype of whatever record receives them. */
const UNSAFE_KEYS: readonly string[] = ['__proto__', 'constructor', 'prototype'];

const safe = (key: string, value: unknown): unknown => (UNSAFE_KEYS.includes(key) ? undefined : value);

/** The record in a text; undefined when it holds none. */
export function parseRecord(text: string | null | undefined): Record<string, unknown> | undefined {
  try {
    const document: unknown = JSON.parse(text ?? '', safe);
    return isRecord(document) ? document : undefined;
  } catch {
    return undefined;
  }
}

/** Most apps write UTF-8; in the older ones' texts each byte is a character. */
function textOf(bytes: string): string {
  try {
    const codes = Uint8Array.from(bytes, (character) => character.charCodeAt(0));
    return new TextDecoder('utf-8', { fatal: true }).decode(codes);
  } catch {
    return bytes;
  }
}

/** The document of a link's "json" argument. */
export function readArgument(argument: string | undefined): Record<string, unknown> | undefined {
  try {
    return parseRecord(textOf(atob(toPlainBase64(argument ?? ''))));
  } catch {
    return undefined;
  }
}

/** One section of a foreign document. A field of another kind than is asked for counts as absent. */
export class Section {
  constructor(private readonly fields: Record<string, unknown>) {}

  static of(document: unknown, name: string): Section {
    const section = isRecord(document) ? document[name] : undefined;
    return new Section(isRecord(section) ? section : {});
  }

  /** A text, or a number as text. The empty text and 0 are unset. */
  text<F = undefined>(name: string, fallback?: F): string | F {
    const value = this.amount(name);
    return value === undefined ? (fallback as F) : String(value);
  }

  /** A number, also one that stands there as text. */
  amount<F = undefined>(name: string, fallback?: F): string | number | F {
    const value = this.fields[name];
    return (typeof value === 'string' || typeof value === 'number') && value ? value : (fallback as F);
  }

  /** A reading of an instrument, which may be 0. */
  reading(name: string): number | undefined {
    const value = this.fields[name];
    const number = typeof value === 'number' || (typeof value === 'string' && value.trim()) ? Number(value) : NaN;
    return Number.isFinite(number) ? number : undefined;
  }

  /** Degrees. */
  degrees(name: string): number | undefined {
    const value = Number(this.amount(name));
    return Math.abs(value) <= 180 ? value : undefined;
  }

  flag(name: string): boolean {
    return Boolean(this.fields[name]);
  }

  /** Another system's names for things, which go back to it as they came. */
  references<N extends string>(names: readonly N[]): Record<N, string | number | null> {
    return Object.fromEntries(names.map((name) => [name, this.amount(name, null)])) as Record<
      N,
      string | number | null
    >;
  }

  /** Several texts, under their own names. */
  texts<N extends string>(names: readonly N[]): Record<N, string | undefined>;
  texts<N extends string, F>(names: readonly N[], fallback: F): Record<N, string | F>;
  texts<N extends string, F>(names: readonly N[], fallback?: F): Record<N, string | F | undefined> {
    return Object.fromEntries(names.map((name) => [name, this.text(name, fallback)])) as Record<
      N,
      string | F | undefined
    >;
  }
}
