import { WebError } from '../../../platform/web-client';
import { isRecord } from '../../global-vars/records';
import type { CloudId } from '../../global-vars/fields/cloud';
import { OLDER_CALLS } from '../older-calls';
import type { CloudTransport } from '../transport';
import type { CloudKind, Row } from './columns';
import { parseRecord } from './job-document';

/** What is sent of a record: a new one goes with all its columns. */
export type Body = object | ((isNew: boolean) => object);
const written = (body: Body, isNew: boolean): object => (typeof body === 'function' ? body(isNew) : body);

/** Null when the cloud has none; undefined where it cannot be told, or was never asked. */
export type CloudRow = Row | null | undefined;

/** The cloud's own words for a record that it once gave an id and no longer has. */
export const saysGone = (error: unknown): boolean => typeof error === 'string' && error.includes('No query results');
export const isGone = (error: unknown): boolean =>
  saysGone(error) || (error instanceof WebError && error.status === 404);

/** Whether the record is gone from the cloud, or refused there because its owner is gone. */
export const missesOwner = (error: unknown): boolean =>
  isGone(error) || /zv.(customer|site|equipment).id/i.test(error instanceof WebError ? error.text : String(error));

const OLDER = {
  customers: 'getCustomer',
  sites: 'getSites',
  equipment: 'getEquipment',
  projects: 'getProject',
} as const;

/** The calls that list all records of a customer, a site or a system. */
const OF_OWNER = {
  sites: 'getSitesByCustomerId',
  equipment: 'getEquipmentBySiteId',
  projects: 'getProjectByEquipmentId',
} as const;

/** No connection came about, the sign-in has expired, or the cloud behind it is away or too busy for a moment. */
const AWAY = [0, 401, 429, 502, 503, 504];

/** ms */
const BEFORE_SECOND_TRY = 1000;

/**
 * The row of a record, from the older calls: what they answer is not settled. Null when the cloud has none, undefined
 * when it cannot be told.
 */
export const olderRow = (cloud: CloudTransport, kind: CloudKind, id: CloudId): Promise<CloudRow> =>
  asked(cloud, `${OLDER_CALLS[OLDER[kind]][1]}/${id}`, (data) => {
    if (Array.isArray(data) && !data.length) return null;
    const row: unknown = Array.isArray(data) ? data[0] : data;
    return isRecord(row) && String(row['id']) === String(id) ? row : undefined;
  });

/** All records of a customer, a site or a system, as far as that can be told. */
export const rowsOf = async (cloud: CloudTransport, kind: keyof typeof OF_OWNER, owner: CloudId): Promise<Row[]> =>
  (await asked(cloud, `${OLDER_CALLS[OF_OWNER[kind]][1]}/${owner}`, (data) =>
    Array.isArray(data) ? data.filter((row): row is Row => isRecord(row) && !!row['id']) : undefined,
  )) ?? [];

/** Finds a record whose number nobody knows by its `record_key`. */
export const rowOfName = (rows: Row[], name: string): Row | undefined =>
  rows.find((row) => parseRecord(row['o_json'] as string | undefined)?.['record_key'] === name);

async function asked<Answer>(
  cloud: CloudTransport,
  path: string,
  read: (data: unknown) => Answer | undefined,
  isSecondTry = false,
): Promise<Answer | null | undefined> {
  try {
    const { data } = await cloud.apiCallGET(path);
    const row = read(data);
    if (row !== undefined) return row;
  } catch (error) {
    // The cloud can't be reached for a moment. Nothing may be sent, since colleagues' changes would be overwritten.
    if (error instanceof WebError && AWAY.includes(error.status)) throw error;
    if (saysGone(error)) return null;
  }
  if (isSecondTry) return undefined;
  // Asks again after a single failure, since without the row colleagues' changes may be overwritten.
  await new Promise((resolve) => setTimeout(resolve, BEFORE_SECOND_TRY));
  return asked(cloud, path, read, true);
}

export const systemsPath = (site: CloudId): string => `/api/dt/sites/${site}/equipment`;

/** Null when the site has no such system any more. */
export async function systemAt(cloud: CloudTransport, site: CloudId, id: CloudId): Promise<Row | null> {
  try {
    const { data } = await cloud.apiCallGET<Row>(`${systemsPath(site)}/${id}`);
    if (!data?.['id']) throw new Error('The cloud gave no system');
    return data;
  } catch (error) {
    if (isGone(error)) return null;
    throw error;
  }
}

/** Changes the row of that id, or creates one; `renews`: also in the place of one that the cloud has lost. */
export async function saveRow(
  cloud: CloudTransport,
  path: string,
  id: CloudId | null | undefined,
  body: Body,
  renews = false,
): Promise<CloudId> {
  if (id)
    try {
      await cloud.apiCallPOST(`${path}/${id}/update`, written(body, false));
      return id;
    } catch (error) {
      if (!renews || !isGone(error)) throw error;
    }
  const { data } = await cloud.apiCallPOST<{ id?: CloudId }>(path, written(body, true));
  if (!data?.id) throw new Error('The cloud gave no id');
  return data.id;
}
