import type { CloudId } from '../../global-vars/fields/cloud';
import type { CloudTransport } from '../transport';
import { isGone } from './cloud-record';
import type { Row } from './columns';

/** What is sent of a record: a new one goes with all its columns. */
export type Body = object | ((isNew: boolean) => object);
const written = (body: Body, isNew: boolean): object => (typeof body === 'function' ? body(isNew) : body);

/** Null when the cloud has none; undefined where it cannot be told, or was never asked. */
export type CloudRow = Row | null | undefined;

export const systemsAt = (site: CloudId): string => `/api/dt/sites/${site}/equipment`;

/** Null when the site has no such system any more. */
export async function systemAt(cloud: CloudTransport, site: CloudId, id: CloudId): Promise<Row | null> {
  try {
    const { data } = await cloud.apiCallGET<Row>(`${systemsAt(site)}/${id}`);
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
