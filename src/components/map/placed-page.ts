import { afterNextRender, ElementRef, inject, Injector } from '@angular/core';
import { DEVICE_KIND } from '../../platform/tokens';
import { GlobalVars } from '../../providers/global-vars/global-vars';
import { LOCATION_PROVIDER } from '../../providers/location/location.provider';
import type { PinDragEvent } from '../../providers/map-state/map-pin';
import { MAP_STATE } from '../../providers/map-state/map-state.provider';
import { Navigation, type PageHooks } from '../../providers/navigation/navigation';
import { PROJECT_TEMPLATE } from '../../providers/project-template/project-template.provider';
import { entryAt, type TemplateEntry } from '../../providers/project-template/template-tree';
import { mapHost, type MapPlace } from './map-host';

/** A page on which a map with one pin stands over a project's forms. */
export abstract class PlacedPage implements PageHooks {
  protected readonly vars = inject(GlobalVars);
  protected readonly template = inject(PROJECT_TEMPLATE);
  protected readonly mapState = inject(MAP_STATE);
  protected readonly location = inject(LOCATION_PROVIDER);
  protected readonly navigation = inject(Navigation);
  protected readonly onDevice = inject(DEVICE_KIND).onDevice;

  protected readonly map = mapHost();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  /** Navigation parameter: the project's key. */
  project = '';
  /** The project's template, unless it is the active one, whose template is loaded anyway. */
  private own?: TemplateEntry;

  /** What the pin is called. */
  protected abstract pinName(): string | undefined;
  protected abstract takeMove(move: PinDragEvent): void;
  protected abstract saveGeolocation(here: MapPlace): void;

  /** A part of what the project needs, such as "job_site.customer_information". */
  protected entry(path: string): TemplateEntry | undefined {
    if (this.project === this.vars.activeProject) return this.template.entry(path);
    return this.own && entryAt(this.own, path);
  }

  /** Looks up anew how far the project is, for its forms may have been filled in since. */
  protected async judgeOwn(): Promise<void> {
    if (this.project === this.vars.activeProject) return;
    // The quick tests have no template.
    this.own = await this.template.templateOf(this.project).catch(() => undefined);
  }

  protected findPhone(): Promise<MapPlace> {
    return this.map.here();
  }

  pageShown(): void {
    if (!this.vars.projects[this.project]) return void this.navigation.pop();
    void this.judgeOwn();
    this.map.begin();
    // Kept after the page is left, for an address that comes late.
    this.mapState.drag.subscribe((move) => {
      this.takeMove(move);
      void this.vars.storeProjectStructure();
    });
    void this.map.open(
      () => this.findPhone(),
      (place) => this.saveGeolocation(place),
    );
    this.location.logLocation();
    afterNextRender(() => this.showMissing(), { injector: this.injector });
  }

  /** The next form to fill in may stand below the screen's edge. */
  private showMissing(): void {
    this.element.querySelector('.mark.missing')?.closest('zv-status-row')?.scrollIntoView({ block: 'nearest' });
  }

  pageHidden(): void {
    this.location.stopLoggingLocation();
    this.map.end();
    void this.vars.storeProjectStructure();
  }

  protected async retryConnect(): Promise<void> {
    await this.map.retry(
      () => this.findPhone(),
      (place) => this.saveGeolocation(place),
    );
  }

  protected changePinHeader(): void {
    const [pin] = this.mapState.pins;
    if (pin) pin.toolTipHeader = this.pinName();
  }

  protected async submit(): Promise<void> {
    this.template.validateProject();
    await this.navigation.pop();
  }
}
