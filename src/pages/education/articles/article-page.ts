/*
 * Joins the pieces of an article page: the parent gives the article, the bar shows its title, and
 * the card gets the article with the links. A link followed in the card comes back as a name, is
 * looked up in links and opens in the browser.
 */
import { Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { ArticleCard } from '../../../components/article/article';
import type { Article } from '../../../components/article/article-text';
import { PageHeader } from '../../../components/frame/page-header';
import { APP_LIFECYCLE, BROWSER } from '../../../platform/tokens';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';

/** A page with one article, whose title stands in the bar. Its links open over the app. */
@Component({
  selector: 'zv-article-page',
  imports: [IonContent, IonHeader, ArticleCard, PageHeader],
  template: `
    <ion-header><zv-page-header [title]="article().title" /></ion-header>
    <ion-content>
      <div class="zv-form"><zv-article [article]="article()" [links]="links" (follow)="viewWebsite($event)" /></div>
    </ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class ArticlePage {
  private readonly settings = inject(APP_SETTINGS);
  private readonly lifecycle = inject(APP_LIFECYCLE);
  private readonly browser = inject(BROWSER);
  /**
   * Angular throws if this is read before the parent has bound it.
   */
  readonly article = input.required<Article>();

  /**
   * Built once per instance from settings, whose initializer must therefore stand above. The
   * training entry comes last and so wins over a key of the same name in educationPages.
   */
  protected readonly links: Readonly<Record<string, string>> = {
    ...this.settings.educationPages,
    training: this.settings.trainingURL,
  };

  protected async viewWebsite(name: string): Promise<void> {
    // Nothing opens until ready has resolved; if it rejects, the browser is not called.
    await this.lifecycle.ready();
    await this.browser.inside(this.links[name]);
  }
}
