import { ChangeDetectorRef, Component, inject } from '@angular/core';
import { IonBadge } from '@ionic/angular/ion-badge';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonNav } from '@ionic/angular/ion-nav';
import { IonTabBar } from '@ionic/angular/ion-tab-bar';
import { IonTabButton } from '@ionic/angular/ion-tab-button';
import { addIcons } from 'ionicons';
import {
  construct,
  constructOutline,
  home,
  homeOutline,
  list,
  listOutline,
  podium,
  podiumOutline,
  school,
  schoolOutline,
} from 'ionicons/icons';
import { GlobalVars } from '../../../providers/global-vars/global-vars';
import { STAGING } from '../../../providers/global-vars/records';
import { Navigation } from '../../../providers/navigation/navigation';
import type { PageName } from '../../../providers/navigation/page-names';
import type { TabHost, TabName } from './tab-host';

interface Tab {
  name: TabName;
  title: string;
  icon: string;
  root: PageName;
}

@Component({
  selector: 'page-tabs',
  imports: [IonBadge, IonIcon, IonLabel, IonNav, IonTabBar, IonTabButton],
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.css',
})
export class TabsPage implements TabHost {
  readonly globalVars = inject(GlobalVars);
  private readonly navigation = inject(Navigation);
  private readonly screen = inject(ChangeDetectorRef);

  /** Their first pages are fixed when the tabs are made. */
  readonly tabs: readonly Tab[] = [
    { name: 'education', title: 'Education', icon: 'school', root: 'EducationPage' },
    { name: 'results', title: 'Results', icon: 'podium', root: 'ProjectsPage' },
    { name: 'home', title: 'Home', icon: 'home', root: this.globalVars.homePage },
    { name: 'project', title: 'Project', icon: 'list', root: 'TestModesPage' },
    { name: 'toolbox', title: 'Toolbox', icon: 'construct', root: 'DevicesPage' },
  ];
  chosenTab: TabName = 'home';
  /** The tabs whose pages are built. The others follow one by one, once the first page is on the screen. */
  readonly built = new Set<TabName>();

  constructor() {
    addIcons({
      construct,
      constructOutline,
      home,
      homeOutline,
      list,
      listOutline,
      podium,
      podiumOutline,
      school,
      schoolOutline,
    });
  }

  /** Whether a project other than the quick tests is under way. */
  get projectIsActive(): boolean {
    const { activeProject } = this.globalVars;
    return !!activeProject && activeProject !== STAGING;
  }

  protected buildNext(standing: TabName): void {
    this.built.add(standing);
    const next = this.tabs.find(({ name }) => !this.built.has(name));
    // A turn later, so that the new page is painted first.
    if (next) setTimeout(() => this.built.add(next.name), 50);
  }

  /** A second tap goes back to the tab's first page, as far as the pages between let themselves be left. */
  async tap(tab: TabName): Promise<void> {
    if (tab !== this.chosenTab) await this.navigation.selectTab(tab);
    else while (await this.navigation.pop());
  }

  chooseTab(tab: TabName): void {
    this.chosenTab = tab;
    this.globalVars.projectTabEnabled = tab !== 'project';
    this.screen.detectChanges();
  }
}
