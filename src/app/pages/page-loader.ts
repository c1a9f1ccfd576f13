import type { Type } from '@angular/core';
import type { PageName } from '../../providers/navigation/page-names';

/** The class of a page, loaded when the page is first opened. */
export type PageLoader = () => Promise<Type<unknown>>;
export type PageLoaders = Partial<Record<PageName, PageLoader>>;
