/*
 * Lists one group of reference material, chosen by the name in item, and narrows it as the reader
 * searches. ngOnInit fills resArray with the whole list, and getItems replaces it with the rows
 * that match. A tapped row goes through open, which tells the kinds of rows apart by the keys they
 * have, not by the group. For that reason the shapes of calculators, standards and other resources
 * must stay distinguishable.
 */
import { Component, inject, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonHeader } from '@ionic/angular/ion-header';
import { IonSearchbar } from '@ionic/angular/ion-searchbar';
import { IonToolbar } from '@ionic/angular/ion-toolbar';
import { addIcons } from 'ionicons';
import { chevronForward, helpCircleOutline, link, search } from 'ionicons/icons';
import { Note } from '../../../components/frame/note';
import { PageHeader } from '../../../components/frame/page-header';
import { Icon } from '../../../components/icons/icon';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { Navigation } from '../../../providers/navigation/navigation';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';
import { SlideShow } from '../../start/welcome/slide-show';
import { Zoom } from '../../start/welcome/zoom';
import { getCalculators } from '../calculators/calculators';
import { helpAlert } from '../help/help-alert';
import { formulaList } from './formulas';
import { nameOf, type ListedResource } from './resource';
import { getStandards } from './standards';
import { getTermsAndDefinitions } from './terms';

/**
 * Photos are listed as bare paths. ListedResource therefore includes strings, and the code below
 * has to rule them out before it uses the in operator, which throws on a string.
 */
const PHOTOS = ['images/unit 1.jpg', 'images/broken unit.jpg', 'images/package unit.jpg'];

/** One group of reference material as a list that can be searched. */
@Component({
  selector: 'page-resources',
  imports: [IonHeader, IonContent, Icon, IonSearchbar, IonToolbar, Note, PageHeader, SlideShow, Zoom],
  templateUrl: './resources.page.html',
  styleUrl: './resources.page.css',
})
export class ResourcesPage implements OnInit {
  private readonly navigation = inject(Navigation);
  private readonly vars = inject(GlobalVars);
  /**
   * The web addresses behind the standards; getStandards puts them into its rows.
   */
  private readonly pages = inject(APP_SETTINGS).educationPages;
  protected readonly getInfo = helpAlert();
  protected readonly nameOf = nameOf;

  /**
   * The name of the group, as EducationPage passes it when it opens this page. It must be there
   * before ngOnInit and match a case of wholeList to the letter.
   */
  item = '';
  /**
   * The rows now on show, which may be fewer than the group has.
   */
  resArray: ListedResource[] = [];

  constructor() {
    addIcons({ chevronForward, helpCircleOutline, link, search });
  }

  ngOnInit(): void {
    this.initArray();
  }

  /**
   * Drops any search result and goes back to the full group.
   */
  initArray(): void {
    this.resArray = this.wholeList();
  }

  private wholeList(): ListedResource[] {
    switch (this.item) {
      case 'Calculators':
        return getCalculators();
      case 'Standards':
        return getStandards(this.pages);
      case 'Formulas':
        return formulaList();
      case 'Photos':
        return PHOTOS;
      case 'Terms and Definitions':
        return getTermsAndDefinitions();
      default:
        // An unknown or empty group name gives an empty list, not an error.
        return [];
    }
  }

  getItems(query: string): void {
    // Each search starts from the whole list. Filtering the last result instead would never bring
    // back rows when the reader deletes a letter.
    this.initArray();
    // An empty query, or one of blanks only, leaves the whole group on show.
    if (!query.trim()) return;
    // Upper and lower case count the same: among the terms, cfm finds ACFM, CFM and SCFM. The
    // filter makes a new array, so the shared PHOTOS constant keeps its entries.
    this.resArray = this.resArray.filter((row) => nameOf(row).toLowerCase().includes(query.toLowerCase()));
  }

  /** Calculators and standards have a link; of a standard it is a web address. */
  protected async open(row: ListedResource): Promise<void> {
    // A photo has no page to open.
    if (typeof row === 'string') return;
    // This test must come before the one for link, since calculators have a link too. In the other
    // order a calculator's link would be opened as a web address.
    if ('desc' in row) await this.navigation.push('CalculatorPage', { item: row });
    else if ('link' in row) await this.vars.viewWebsite(row.link);
    else await this.navigation.push('ResourcesViewPage', { item: row });
  }

  protected lineOf(row: ListedResource): string | undefined {
    // Gives the address for standards alone; calculators are ruled out by desc, photos by their
    // type.
    return typeof row === 'object' && 'link' in row && !('desc' in row) ? row.link : undefined;
  }
}
