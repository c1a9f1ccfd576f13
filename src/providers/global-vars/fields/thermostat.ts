/** A sign-in at the thermostat's vendor, and the live data that follow it. Only `state_sent` outlives the app. */
export interface ThermostatSession {
  /** State value of the authorization that was asked for. */
  state_sent?: string;
  /** The accepted answer. */
  state_returned?: string;
  session_state?: string;
  code?: string;

  access_token?: string;
  refresh_token?: string;
  id_token?: string;
  token_type?: string;
  scope?: string;
  /** s */
  expires_in?: number;
  refresh_expires_in?: number;
  'not-before-policy'?: number;
  session_state_access_token?: string;

  /** From the first token until the user ends live data. */
  active?: boolean;
  timeout_refresh_access_token?: ReturnType<typeof setTimeout>;
  /** The thermostat's, from the job that was imported. */
  device_id?: string | null;
  /** The thermostat that the newest readings came from. */
  icdId?: string;
}
