/*
 * Shows the one resource that ResourcesPage hands over when a row is opened. The title comes from
 * nameOf and the text from bodyOf, so the differences between formulas, terms and tips stay in
 * resource.ts. Only a formula gets the additional bold line above its text.
 */
import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { helpCircleOutline } from 'ionicons/icons';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { helpAlert } from '../help/help-alert';
import { bodyOf, nameOf, type Resource } from './resource';

/** A formula, a term or a tip on a page of its own. */
@Component({
  selector: 'page-resources-view',
  imports: [IonHeader, IonContent, Icon, PageHeader],
  template: `
    <ion-header>
      <zv-page-header [title]="nameOf(item)">
        <button end type="button" class="zv-bar-button" aria-label="Help" (click)="getInfo()">
          <zv-icon name="help-circle-outline" aria-hidden="true" />
        </button>
      </zv-page-header>
    </ion-header>
    <ion-content>
      <div class="zv-form">
        @if (formula || body) {
          <section class="zv-card zv-card-text">
            @if (formula) {
              <p class="formula">{{ formula }}</p>
            }
            <p [innerHTML]="body"></p>
          </section>
        }
      </div>
    </ion-content>
  `,
  styles: `
    section {
      color: var(--zv-ink);
      line-height: 25px;
    }
    .formula {
      font-size: 20px;
      font-weight: 700;
      line-height: 28px;
    }
  `,
})
export class ResourcesViewPage {
  /**
   * Has to be set before the first rendering: the title and both getters look into it, and the in
   * operator throws on undefined.
   */
  item!: Resource;
  /**
   * A template reaches only members of its class, so the imported function is passed on through a
   * field.
   */
  protected readonly nameOf = nameOf;
  protected readonly getInfo = helpAlert();

  constructor() {
    addIcons({ helpCircleOutline });
  }

  protected get formula(): string | undefined {
    // Undefined for terms and tips, which leaves out the bold line.
    return 'formula' in this.item ? this.item.formula : undefined;
  }

  protected get body(): string | undefined {
    // Undefined for a term without a definition. The template then leaves out the whole card
    // instead of showing an empty one.
    return bodyOf(this.item);
  }
}
