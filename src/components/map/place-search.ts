/*
 * Turns typed text into a short list of places and hands the tapped one to the parent. Each key
 * goes through type, which waits for a pause before it calls look, while Enter calls look at once.
 * The outcome goes to show, which fills the list and the note. A search and a call of show both
 * raise the shared turn counter, so an answer counts only if neither came after its search began.
 */
import { Component, inject, input, output, signal } from '@angular/core';
import { PLACES } from '../../providers/map-state/map-state.provider';
import type { Place } from '../../providers/map-state/places';

/** ms after the last key */
const PAUSE = 400;
/**
 * Counted after trimming and for typing alone: " ab " has 2 characters and clears the list, while
 * Enter searches for a single letter too.
 */
const SHORTEST = 3;
const MOST = 5;

/** The entry over the map. It offers the places that match what is typed, and a tap takes one. */
@Component({
  selector: 'zv-place-search',
  template: `
    <input
      #field
      id="addressSearchBar"
      class="zv-entry"
      type="search"
      enterkeyhint="search"
      autocomplete="off"
      autocapitalize="words"
      placeholder="Search for Location"
      aria-label="Search for Location"
      (input)="type(field.value)"
      (keydown.enter)="look(field.value)"
    />
    @if (note(); as text) {
      <p role="status">{{ text }}</p>
    }
    @for (place of found(); track $index) {
      <button type="button" (click)="field.value = place.name; take(place)">{{ place.name }}</button>
    }
  `,
  styles: `
    :host {
      display: block;
      border-radius: var(--zv-radius-entry);
      background: #ffffff;
      box-shadow: 0 2px 10px rgba(14, 27, 42, 0.35);
      overflow: hidden;
    }
    :host([hidden]) {
      display: none;
    }
    p,
    button {
      display: flex;
      align-items: center;
      width: 100%;
      min-height: 48px;
      margin: 0;
      padding: 6px 14px;
      border: 0;
      border-top: 1px solid var(--zv-line);
      background: transparent;
      color: var(--zv-ink);
      font: inherit;
      text-align: start;
    }
    p {
      color: var(--zv-ink-2);
    }
  `,
})
export class PlaceSearch {
  private readonly places = inject(PLACES);
  /** Without it the entry finds nothing. */
  readonly enabled = input(true);
  readonly chosen = output<Place>();

  protected readonly found = signal<Place[]>([]);
  protected readonly note = signal('');
  private pause?: ReturnType<typeof setTimeout>;
  private turn = 0;

  protected type(text: string): void {
    clearTimeout(this.pause);
    if (text.trim().length < SHORTEST) this.show([]);
    else this.pause = setTimeout(() => void this.look(text), PAUSE);
  }

  protected async look(text: string): Promise<void> {
    clearTimeout(this.pause);
    if (!this.enabled() || !text.trim()) return;
    // If one search takes turn 1 and the next turn 2, a late answer to the first finds 1 against 2
    // and is dropped, as is its failure.
    const turn = ++this.turn;
    try {
      const places = (await this.places.placesNamed(text.trim())).slice(0, MOST);
      if (turn === this.turn) this.show(places, places.length ? '' : 'No places found');
    } catch {
      if (turn === this.turn) this.show([], 'Places cannot be searched right now');
    }
  }

  /**
   * The template has already put the name into the entry. A value set by script fires no input
   * event, so this starts no new search.
   */
  protected take(place: Place): void {
    this.show([]);
    this.chosen.emit(place);
  }

  /** Also drops the answer of an earlier search that is still on its way. */
  private show(places: Place[], note = ''): void {
    this.turn++;
    this.found.set(places);
    this.note.set(note);
  }
}
