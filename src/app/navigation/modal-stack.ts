import { Component } from '@angular/core';
import { IonNav } from '@ionic/angular/ion-nav';
import type { PageParams } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';

/** A modal's content: a stack of its own, so that pages in it can open further ones. */
@Component({
  selector: 'zv-modal-stack',
  imports: [IonNav],
  template: `<ion-nav [root]="page" [rootParams]="params" />`,
})
export class ModalStack {
  page!: PageName;
  params!: PageParams;
}
