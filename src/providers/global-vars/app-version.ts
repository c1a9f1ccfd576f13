/** Written by the build. */
declare const BUILT_VERSION: string | undefined;

/** Number, day and time of the build, as the About page and each submission name it. */
export const APP_VERSION = typeof BUILT_VERSION === 'string' ? BUILT_VERSION : 'Not built for release';
