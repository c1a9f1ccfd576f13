// The browser in which other scripts draw, print and measure; not run by itself.
import { chromium } from '@playwright/test';
import { installBrowser } from './install.mjs';

/** The browser in which the tools draw, print and measure. */
export const openBrowser = () => chromium.launch({ executablePath: installBrowser(), args: ['--no-sandbox'] });
