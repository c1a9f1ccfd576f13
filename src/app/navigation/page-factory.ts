import { ChangeDetectorRef, inject, Injectable, Injector, ElementRef, type ComponentRef } from '@angular/core';
import { AngularDelegate } from '@ionic/angular/common';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { Navigation, type PageHooks } from '../../providers/navigation/navigation';
import type { PageName } from '../../providers/navigation/page-names';
import { PAGES } from '../pages/index';
import { untilLoaded } from '../until-loaded';
import { AppNavigation } from './app-navigation';
import { dropUnbuilt, orClose } from './failing-pages';
import { OpenPages } from './open-pages';

/**
 * Without these pages the app can't be used, so it waits until their scripts can be loaded. They open before all
 * projects' tests have been read, since they show only those of the active project.
 */
const FIRST_PAGES: readonly PageName[] = [
  'ZVPage',
  'LoginPage',
  'TabsPage',
  'VOZWelcomePage',
  'ZVDisclaimerPage',
  'EducationPage',
  'ProjectsPage',
  'VOZPage',
  'HomePage',
  'DezoradPage',
  'TestModesPage',
  'DevicesPage',
];
/** ms for which other pages wait for the tests at most. */
const LONGEST_WAIT = 10_000;

/** Where nothing on a page takes the keyboard, its text does, so that it can be scrolled. */
async function scrollByKeyboard(page: Element): Promise<void> {
  const content = page.querySelector('ion-content');
  const scroller = await content?.getScrollElement();
  if (scroller && !content?.querySelector('a, button, input, select, textarea, ion-button')) scroller.tabIndex = 0;
}

/**
 * Makes the pages of every stack from their names, and remembers which page stands in which element. A page's own
 * `Navigation` works on the stack that the page lies on, even while another tab is chosen.
 */
@Injectable()
export class PageFactory extends AngularDelegate {
  private readonly pages = inject(OpenPages);
  private readonly services = inject(Injector);

  override create(
    ...[environment, injector, ...rest]: Parameters<AngularDelegate['create']>
  ): ReturnType<AngularDelegate['create']> {
    const stack = injector.get(ElementRef, null)?.nativeElement as Element | undefined;
    const own =
      stack?.localName === 'ion-nav'
        ? Injector.create({
            parent: injector,
            providers: [
              {
                provide: Navigation,
                useFactory: () => this.services.get(AppNavigation).on(stack as HTMLIonNavElement),
              },
            ],
          })
        : injector;
    const delegate = dropUnbuilt(super.create(environment, own, ...rest));
    const attach = delegate.attachViewToDom.bind(delegate);
    const views: WeakMap<Element, ComponentRef<PageHooks>> = delegate['elRefMap'];
    delegate.attachViewToDom = async (container: Element, component, params, classes) => {
      const attached: Promise<Element> =
        typeof component === 'string'
          ? this.attachByName(component as PageName, (type, all) => attach(container, type, all, classes), params)
          : attach(container, component, params, classes);
      const element = await orClose(container, attached);
      const view = views.get(element);
      // `view.changeDetectorRef` is that of the view around the page, which can't be detached.
      if (view) this.pages.add(element, view.instance, view.injector.get(ChangeDetectorRef));
      return element;
    };
    return delegate;
  }

  private async attachByName(
    name: PageName,
    attach: (type: unknown, params: Record<string, unknown>) => Promise<Element>,
    params?: Record<string, unknown>,
  ): Promise<Element> {
    const load = PAGES[name];
    const isFirst = FIRST_PAGES.includes(name);
    const type = await (isFirst ? untilLoaded(load, this.services.get(GlobalVars)) : load());
    if (!isFirst) await this.recordsRead();
    const element = await attach(type, { ...params });
    element.setAttribute('data-page', name);
    void scrollByKeyboard(element);
    return element;
  }

  /** Right after the start, the tests of most projects are still being read. */
  private recordsRead(): Promise<unknown> {
    const { complete } = this.services.get(GlobalVars).recordKeeper.records;
    return Promise.race([complete, new Promise((resolve) => setTimeout(resolve, LONGEST_WAIT))]);
  }
}
