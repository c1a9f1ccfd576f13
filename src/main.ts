/*
 * Starts the app with its settings; a failed start is logged.
 */
import { startApp } from './app/start-app';
import { settings } from './app/settings';

startApp(settings).catch((error: unknown) => console.error(error));
