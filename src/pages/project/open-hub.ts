import { Injectable } from '@angular/core';

/** Closes the hub that is open on the Project tab: that of an earlier project goes before the next one opens. */
@Injectable({ providedIn: 'root' })
export class OpenHub {
  close?: () => Promise<void>;
}
