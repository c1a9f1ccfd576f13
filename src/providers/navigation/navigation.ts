import type { Observable } from 'rxjs';
import type { PageName } from './page-names';

/** Set as plain fields on the page before its `ngOnInit`. */
export type PageParams = Record<string, unknown>;

export interface ModalOptions {
  /** Whether a tap beside the modal closes it; it does unless this is false. */
  tapOutsideCloses?: boolean;
}

/** Optional hooks of a page, also called when its tab is chosen or left. */
export interface PageHooks {
  /** The page is now what the user sees. */
  pageShown?(): void;
  /** The page is covered, left, or its tab is no longer chosen. */
  pageHidden?(): void;
  /** False keeps the page: asked by the bar's back button, the swipe and Android's button alike. */
  canLeave?(): boolean | Promise<boolean>;
}

/** Opens pages by name, on the stack of the chosen tab or of the modal in front. */
export abstract class Navigation {
  abstract push(page: PageName, params?: PageParams): Promise<void>;
  /** False when the page refused to be left, or is the only one. */
  abstract pop(): Promise<boolean>;
  /** Replaces the stack in front. */
  abstract setRoot(page: PageName, params?: PageParams): Promise<void>;
  /** Replaces the whole app's root page: login, tabs. */
  abstract setAppRoot(page: PageName, params?: PageParams): Promise<void>;
  /** Shows a page as a modal and gives what it is closed with. */
  abstract modal<T = unknown>(page: PageName, params?: PageParams, options?: ModalOptions): Promise<T | undefined>;
  /** Closes the modal in front. */
  abstract closeModal(result?: unknown): Promise<void>;
  /** Closes all modals: what they show is over. */
  abstract closeModals(): Promise<void>;
  /** Leaves the page in front: back to the one under it, or, when it is a modal's first, by closing that with a result. */
  abstract leave(result?: unknown): Promise<void>;
  abstract selectTab(tab: 'education' | 'results' | 'home' | 'project' | 'toolbox'): Promise<void>;
  /** Back to a tab's first page, whichever tab is chosen: what lies on it is over. */
  abstract returnToStart(tab: 'home' | 'results'): Promise<void>;
  /** Fires when the root page of the whole app has been replaced. */
  abstract readonly appRootChanged: Observable<PageName>;
}
