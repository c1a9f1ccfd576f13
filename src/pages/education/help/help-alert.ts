import { inject } from '@angular/core';
import { Dialogs } from '../../../providers/dialogs/dialogs';
import { APP_SETTINGS } from '../../../providers/settings/app-settings.provider';

/** For a field of a page: tells where to find more help. */
export function helpAlert(): () => Promise<void> {
  const dialogs = inject(Dialogs);
  const { educationPages, productURL } = inject(APP_SETTINGS);
  const text = `For additional help and more information, please visit ${educationPages.orvantec} or ${productURL}`;
  return () => dialogs.tell('Help', text, 'Dismiss');
}
