import { Injectable } from '@angular/core';

/** The hub that lies on the Project tab. One that belongs to an earlier project goes before the next one opens. */
@Injectable({ providedIn: 'root' })
export class OpenHub {
  close?: () => Promise<void>;
}
