import type { KeyValueStore } from '../../../platform/key-value-store';
import type { LiveChannel, LiveChannels } from '../../../platform/live-channel/live-channel';
import type { WebClient } from '../../../platform/web-client';
import type { Dialogs } from '../../dialogs/dialogs';
import { heirOf } from '../../engine/equipment/earlier-unit';
import type { RAVAzedavo } from '../../engine/ravazedavo';
import type { GlobalVars, ZevarLive } from '../../global-vars/global-vars';
import { errorText } from '../error-text';
import { dropReadings, takeReadings } from './thermostat-readings';

export interface ThermostatNeeds {
  vars: GlobalVars;
  engine: RAVAzedavo;
  store: KeyValueStore;
  web: WebClient;
  channels: LiveChannels;
  dialogs: Dialogs;
  onDevice: boolean;
  /** The vendor's websocket service. */
  socketURL: string;
}

/** What the token endpoint answers with. */
const TOKEN_FIELDS = [
  'access_token',
  'refresh_token',
  'id_token',
  'token_type',
  'scope',
  'expires_in',
  'refresh_expires_in',
  'not-before-policy',
] as const;

/** ms */
const BEFORE_EXPIRY = 10_000;
const SHORTEST_WAIT = 1000;
/** After that long without a word, the last readings say nothing about the system any more. */
const LONGEST_SILENCE = 120_000;

/** A system, and the project that tests it. */
interface Tested {
  project: string;
  system: string;
}

/**
 * The thermostat vendor's sensors, read live: the technician signs in at the vendor's, whose answer comes back as a link;
 * the readings then arrive on the thermostat's own channel until he ends it. Tokens live in memory alone.
 */
export class ThermostatLive {
  private channel?: LiveChannel;
  /** The system that has the thermostat: another system must not get its readings. */
  private tested?: Tested;
  private device = '';
  /** A late answer to an older attempt opens nothing. */
  private attempt = 0;
  private silence?: ReturnType<typeof setTimeout>;

  constructor(private readonly needs: ThermostatNeeds) {}

  private get live(): ZevarLive {
    return this.needs.vars.zevar_live;
  }

  private get present(): Tested {
    const { vars } = this.needs;
    return { project: vars.activeProject ?? '', system: vars.projectOf()?.equipmentKey ?? '' };
  }

  /** Whether that system is still the active project's, perhaps under a better record of the same unit. */
  private isPresent({ project, system }: Tested): boolean {
    const { activeProject, equipment, projects } = this.needs.vars;
    const heir = heirOf(projects[project] ?? {}, [system, equipment[system] ?? {}]);
    return project === activeProject && heir === this.present.system;
  }

  /** Opens the vendor's sign-in in the system's browser. */
  async activateZevarPredict(): Promise<void> {
    const { live } = this;
    live.state_sent = crypto.randomUUID();
    await this.needs.store.set('zevar_live_state_sent', live.state_sent);
    const query = [
      `client_id=${encodeURIComponent(live.client_id)}`,
      // Encoded already.
      `redirect_uri=${live.redirect_uri}`,
      'response_type=code',
      'scope=openid',
      `state=${live.state_sent}`,
      `nonce=${crypto.randomUUID()}`,
    ];
    await this.needs.vars.viewWebsite(`${live.url}auth?${query.join('&')}`);
  }

  /** The vendor's answer. Anybody can open such a link, so only the one that was asked for counts. */
  async takeAnswer({ state, session_state, code }: Record<string, string | undefined>): Promise<void> {
    const { live } = this;
    if (!state || !session_state || !code || state !== live.state_sent) {
      console.warn("A sign-in at the thermostat's vendor that nobody asked for");
      return;
    }
    Object.assign(live, { state_returned: state, session_state, code });
    const { vars } = this.needs;
    this.tested = this.present;
    // The system may have ended the app while its browser was open.
    this.device = live.device_id ||= vars.equipmentOf()?.dozidaduzede_id || '';
    await this.zevarGetAccessToken();
  }

  zevarGetAccessToken(): Promise<void> {
    const { client_id, client_secret, redirect_uri, code = '' } = this.live;
    return this.askForTokens([
      ['grant_type', 'authorization_code'],
      ['client_id', client_id],
      ['client_secret', client_secret],
      ['scope', 'openid'],
      ['redirect_uri', decodeURIComponent(redirect_uri)],
      ['code', code],
    ]);
  }

  zevarRefreshAccessToken(): Promise<void> {
    const { client_id, client_secret, refresh_token = '' } = this.live;
    return this.askForTokens([
      ['grant_type', 'refresh_token'],
      ['refresh_token', refresh_token],
      ['client_id', client_id],
      ['client_secret', client_secret],
    ]);
  }

  private async askForTokens(form: [string, string][]): Promise<void> {
    const { web, dialogs, onDevice } = this.needs;
    const { attempt } = this;
    try {
      const { text } = await web.send({ method: 'POST', address: `${this.live.url}token`, form });
      if (text && attempt === this.attempt) this.zevarSaveTokens(JSON.parse(text));
    } catch (error) {
      if (attempt !== this.attempt) return;
      const details = onDevice ? 'Error Details: ' : 'HTTP Error Details: ';
      void dialogs.tell('Error Getting Access Token', `Please try again<br><br>${details}${errorText(error)}`, 'OK');
    }
  }

  zevarSaveTokens(reply: Record<string, unknown>): void {
    const { live } = this;
    for (const field of TOKEN_FIELDS) if (reply[field]) Object.assign(live, { [field]: reply[field] });
    if (reply['session_state']) live.session_state_access_token = String(reply['session_state']);
    if (!reply['access_token']) return;
    live.active = true;
    this.zevarScheduleRefreshAccessToken();
    void this.zevarGetData();
  }

  zevarScheduleRefreshAccessToken(): void {
    const { live } = this;
    clearTimeout(live.timeout_refresh_access_token);
    const lasts = Number(live.expires_in) * 1000;
    if (!lasts) return;
    live.timeout_refresh_access_token = setTimeout(
      () => void this.zevarRefreshAccessToken(),
      Math.max(lasts - BEFORE_EXPIRY, SHORTEST_WAIT),
    );
  }

  /** Joins the thermostat's channel, in place of one that is open. */
  async zevarGetData(): Promise<void> {
    const { live } = this;
    if (!live.active || !live.access_token) return;
    const attempt = ++this.attempt;
    const before = this.channel;
    this.channel = undefined;
    try {
      await before?.leave();
      if (attempt !== this.attempt) return;
      const channel = await this.needs.channels.join({
        address: this.needs.socketURL,
        topic: `device:${this.device}`,
        params: { authorization: `bearer ${live.access_token}` },
        event: 'live-data',
        heard: (event) =>
          attempt === this.attempt && this.tested && this.isPresent(this.tested) && this.zevarMapData(event),
        noted: (what) => console.log(`Thermostat's live data: ${what}`),
      });
      if (attempt === this.attempt) this.channel = channel;
      else await channel.leave();
    } catch (error) {
      console.warn("Thermostat's live data:", String(error));
    }
  }

  zevarMapData(event: unknown): void {
    const { vars, engine } = this.needs;
    const withFurnace = vars.equipmentOf()?.indoor_equipment_type === 'Furnace';
    if (!takeReadings(engine, event, withFurnace)) return;
    const { present } = this;
    clearTimeout(this.silence);
    this.silence = setTimeout(() => this.isPresent(present) && this.zevarUnmapData(), LONGEST_SILENCE);
    this.live.icdId = (event as { payload: { icdId?: string } }).payload.icdId;
    this.recalculate();
  }

  zevarUnmapData(): void {
    dropReadings(this.needs.engine);
    this.recalculate();
  }

  private recalculate(): void {
    const { vars, engine } = this.needs;
    if (vars.mode === 'Gas Furnace') engine.checkHeatingTargets('logit');
    else engine.runCalculations('logit');
    // The screen refreshes between the pass and the drawing.
    setTimeout(() => engine.updatePoints());
  }

  /** Ends live data; the indoor readings go with it. */
  async zevarLeaveAndDisconnect(): Promise<void> {
    const { live, channel } = this;
    this.attempt++;
    this.channel = undefined;
    clearTimeout(live.timeout_refresh_access_token);
    clearTimeout(this.silence);
    await channel?.leave();
    live.active = false;
    // If another system is active by now, the readings are its own, and stay.
    if (!this.tested || this.isPresent(this.tested)) this.zevarUnmapData();
  }
}
