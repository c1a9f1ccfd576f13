/*
 * Shows the help article whose type the page was opened with and follows the links in it. The type
 * is looked up once, in ngOnInit, and an unknown one leaves the content empty. A link opens the
 * manual as a PDF, the formulas, or this same page with another type.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import { ArticleCard } from '../../../components/article/article';
import type { Article } from '../../../components/article/article-text';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { APP_LIFECYCLE, SHIPPED_PDF } from '../../../platform/tokens';
import { Navigation } from '../../../providers/navigation/navigation';
import { helpAlert } from './help-alert';
import { helpArticle } from './help-articles';

/** One help article, on the Education tab or over the measuring screen. */
@Component({
  selector: 'page-sub',
  imports: [IonHeader, IonContent, Icon, ArticleCard, PageHeader],
  template: `
    <ion-header>
      <zv-page-header title="Resources & Help" [level]="2">
        <button end type="button" class="zv-bar-button" aria-label="Help" (click)="getInfo()">
          <zv-icon name="information-circle-outline" aria-hidden="true" />
        </button>
      </zv-page-header>
    </ion-header>
    <ion-content>
      <div class="zv-form">
        @if (article; as text) {
          <zv-article [article]="text" [showTitle]="true" (follow)="openLink($event)" />
        }
      </div>
    </ion-content>
  `,
})
export class HelpSubPage implements OnInit {
  private readonly navigation = inject(Navigation);
  private readonly lifecycle = inject(APP_LIFECYCLE);
  private readonly openPdf = inject(SHIPPED_PDF);

  /**
   * Set from outside before ngOnInit. The empty default is the type of no article.
   */
  type = '';
  protected article?: Article;
  /**
   * Called while the fields are set up, because helpAlert uses inject, which works only in an
   * injection context. The function it returns can run at any later time.
   */
  protected readonly getInfo = helpAlert();

  constructor() {
    // The template asks for this icon by the same name in kebab case.
    addIcons({ informationCircleOutline });
  }

  ngOnInit(): void {
    this.article = helpArticle(this.type);
  }

  /** Links lead to the manual, to the formulas, or to another article by its type. */
  protected async openLink(name: string): Promise<void> {
    // Any name other than these two is taken for an article type: 'nist' in the questions opens
    // the article on the non-invasive test.
    if (name === 'manual') await this.viewManual();
    else if (name === 'formulas') await this.navigation.push('ResourcesPage', { item: 'Formulas' });
    else await this.navigation.push('HelpSubPage', { type: name });
  }

  async viewManual(): Promise<void> {
    // The PDF is opened only after the lifecycle reports ready, so a tap that comes early waits.
    // If ready fails, the error passes to the caller and nothing opens.
    await this.lifecycle.ready();
    await this.openPdf('user-manual.pdf');
  }
}
