/*
 * Posts a test with its project, equipment and site to the cloud's PDF generator, and turns the
 * outcome into a dialog. The sign-in is read first, then ownership is checked, and the sign-in is
 * compared again right before sending, since the check may have to ask the cloud.
 */
import type { KeyValueStore } from '../../platform/key-value-store';
import type { WebClient } from '../../platform/web-client';
import type { Dialogs } from '../dialogs/dialogs';
import type { GlobalVars } from '../global-vars/global-vars';
import { parseJson, storedToken } from './auth-tokens';
import { errorText } from './error-text';
import { SIGN_IN_EXPIRED, type Notice } from './sign-in-notices';
import { isUnauthorised } from './sign-in-expired';
import { reasonNotToSendThese, type Leaving } from './ownership';
import { NotSignedIn, type CloudTransport } from './transport';

interface PrintNeeds {
  web: WebClient;
  store: KeyValueStore;
  dialogs: Dialogs;
  vars: Pick<GlobalVars, 'cloudURL' | 'profile' | 'username'>;
  cloud: Pick<CloudTransport, 'askWhoAmI'>;
}

const FAILED = 'There was an issue submitting your test results. Please try again.';

/** Sends a test to the cloud's PDF generator, and tells the user how it went. */
export async function printTest({ web, store, dialogs, vars, cloud }: PrintNeeds, test: Leaving): Promise<void> {
  // Being signed out, a failed ownership check and a failed request all end in the `catch`, so the
  // caller gets no rejection from them.
  try {
    const token = await storedToken(store);
    if (token === null) throw new NotSignedIn('Not signed in');
    const reason = await reasonNotToSendThese(cloud, vars, test);
    if (reason) return void dialogs.tell(...reason, 'Dismiss');
    // Another user has signed in meanwhile.
    if (token !== (await storedToken(store))) return;
    const headers = { Accept: 'application/json', Authorization: `Bearer ${token}` };
    const address = `${vars.cloudURL}/api/dt/pdf/generatePdf`;
    const { text } = await web.send({ method: 'POST', address, headers, json: test });
    // An answer that is no JSON gives an empty object, so it counts as a failure like any status
    // but 'Success'.
    const { Status } = (parseJson(text) ?? {}) as { Status?: string };
    if (Status === 'Success') void dialogs.tell('Success', 'Test Results Submitted!', 'Dismiss');
    else void dialogs.tell('Error', FAILED, 'Dismiss');
  } catch (error) {
    const notice: Notice = isUnauthorised(error) ? SIGN_IN_EXPIRED : ['Error', `${FAILED}\r\n${errorText(error)}`];
    void dialogs.tell(...notice, 'Dismiss');
  }
}
