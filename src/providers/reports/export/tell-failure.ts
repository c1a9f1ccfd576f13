import type { Dialogs } from '../../dialogs/dialogs';

/** Tells the user, who waits for a document, that there is none. */
export const tellFailure = (dialogs: Pick<Dialogs, 'tell'>): void =>
  void dialogs.tell(
    'Document Not Created',
    'The document could not be created or opened. Free some storage on this device, and check that it has an app for such files. Then try again.',
    'OK',
  );
