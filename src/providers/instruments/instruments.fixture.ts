/*
 * Builds what a spec of a probe driver runs on: an engine over a memory store, dialogs that answer
 * from a queue, bytes from hex text and repeatable numbers. `probeBench` gives the same objects
 * singly and inside `needs`, so a spec can see and change what its driver works with.
 */
import { Dialogs } from '../dialogs/dialogs';
import { createEngine } from '../engine/create-engine';
import { MemoryStore } from '../../platform/storage/memory-store';
import { SilentDialogs } from '../engine/stand-ins';
import type { ProbeNeeds } from './probes/probe-driver';

/** Notes what it was asked, and gives the answers in `answers` one after another. */
export class TestDialogs extends SilentDialogs {
  readonly said: string[] = [];
  readonly answers: string[] = [];
  sheet: readonly string[] = [];
  override tell: Dialogs['tell'] = async (title) => void this.said.push(title);
  /**
   * An answer leaves the queue only if this question offers it as a button. Otherwise the result
   * is null and the answer waits for a later question.
   */
  override ask: Dialogs['ask'] = async (title, _text, buttons) => {
    this.said.push(title);
    return buttons.find((button) => button === this.answers[0]) ? (this.answers.shift() as (typeof buttons)[0]) : null;
  };
  /**
   * Unlike `ask`, this takes the next answer whether or not `buttons` has it.
   */
  override choose: Dialogs['choose'] = async (_title, buttons) => {
    this.sheet = buttons;
    return (this.answers.shift() as (typeof buttons)[0] | undefined) ?? null;
  };
}

/** What a probe driver needs, around an engine of its own. */
export function probeBench() {
  const store = new MemoryStore();
  const { engine, globals } = createEngine({ store });
  const dialogs = new TestDialogs();
  const needs: ProbeNeeds = { engine, globalVars: globals, store, dialogs };
  return { engine, globals, store, dialogs, needs };
}

/**
 * '0aff' gives [10, 255]. A single digit left at the end is dropped, and an empty text gives no
 * bytes.
 */
export const packet = (hex: string): Uint8Array =>
  Uint8Array.from(hex.match(/../g) ?? [], (byte) => parseInt(byte, 16));

/** Repeatable numbers from 0 to 1. */
export function seededRandom(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}
