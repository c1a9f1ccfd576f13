import type { Dialogs } from '../../dialogs/dialogs';

/** The user has asked for the document, and waits for it. */
export const tellFailure = (dialogs: Pick<Dialogs, 'tell'>): void =>
  void dialogs.tell(
    'Document Not Created',
    'The document could not be created or opened. Free some storage on this device, and check that it has an app for such files. Then try again.',
    'OK',
  );
