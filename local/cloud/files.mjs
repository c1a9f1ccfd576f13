/*
 * Plays both the cloud's file records and the storage service that takes the bytes. An upload
 * needs three calls in order: a form route adds a record and hands out its signed fields, /storage
 * receives the file with those fields, and set_uploaded releases it. Until that last call the file
 * is missing from imagesOf and cannot be fetched. The key among the signed fields links the steps,
 * as it names the record in storage.
 */
import { accepted, find, refused } from './records.mjs';
import { add, newFile, SIGNED_FIELDS } from './data.mjs';

/** The pictures of an owner, each under an address that needs no token. */
export const imagesOf = ({ data, origin }, owner) =>
  data.files
    .filter((file) => file.kind === 'images' && file.owner === owner && file.uploaded)
    .map((file) => ({
      id: file.id,
      s_label: file.label ?? null,
      s_expiring_signed_uri: `${origin}/storage/${file.inputs.key}`,
    }));

/** Leave to upload one file. `owners`: the kinds of record whose ids stand in the path; the last one gets the file. */
const form = (kind, ...owners) => {
  return ({ ids, data, user, origin }) => {
    // The ids are paired with the owners by position: for sites/12/equipment/34 both records must
    // be found, and the file then belongs to equipment/34. A company must be the user's own.
    const missing = owners.find((owner, index) =>
      owner === 'companies' ? Number(ids[index]) !== user.company_id : !find(data, owner, ids[index], user),
    );
    if (missing) return refused(`No query results for ${missing}`);
    const { id, inputs } = add(data, 'files', newFile(kind, `${owners.at(-1)}/${ids.at(-1)}`));
    return accepted({
      upload_form_data: { attributes: { action: `${origin}/storage` }, inputs },
      [kind === 'images' ? 'image' : 'zv_file']: { id },
    });
  };
};

async function store({ body, data }) {
  const fields = body instanceof FormData ? [...body] : [];
  const file = data.files.find(({ inputs }) => inputs.key === body?.get?.('key'));
  // The order counts as well as the values: the six signed fields exactly as handed out, then
  // `file` as the seventh and last. A body that is no form has no fields and fails here.
  const asAsked =
    file &&
    fields.length === SIGNED_FIELDS.length + 1 &&
    SIGNED_FIELDS.every((name, index) => fields[index][0] === name && fields[index][1] === file.inputs[name]) &&
    fields.at(-1)[0] === 'file';
  if (!asAsked) return { status: 403, text: 'AccessDenied', type: 'text/plain' };
  const content = fields.at(-1)[1];
  // `uploaded` stays as it was; setUploaded changes it, and looks for these bytes first.
  Object.assign(file, { bytes: Buffer.from(await content.arrayBuffer()), type: content.type });
  return { status: 204, text: '' };
}

const setUploaded = (kind) => {
  return ({ ids: [id], body, data }) => {
    const file = data.files.find((one) => one.kind === kind && String(one.id) === id);
    if (!file?.bytes) return refused(`No file has arrived for ${id}`);
    Object.assign(file, { uploaded: true, label: body.s_label });
    return accepted({ id: file.id });
  };
};

function remove({ ids: [id], data }) {
  // An id that matches no picture is accepted as well, so deleting twice gives the same answer.
  // Files of kind zv_files stay.
  data.files = data.files.filter((file) => file.kind !== 'images' || String(file.id) !== id);
  return accepted({});
}

/**
 * The key in the address is the only thing checked, which is why the addresses from imagesOf work
 * without a token.
 */
function fetchFile({ ids: [key], data }) {
  const file = data.files.find(({ inputs, uploaded }) => uploaded && inputs.key === key);
  return file ? { text: file.bytes, type: file.type } : { status: 403, text: 'AccessDenied', type: 'text/plain' };
}

export const fileRoutes = [
  ['POST', '/api/dt/customers/{}/images', form('images', 'customers')],
  ['POST', '/api/dt/customers/{}/zv_files', form('zv_files', 'customers')],
  ['POST', '/api/dt/sites/{}/equipment/{}/images', form('images', 'sites', 'equipment')],
  ['POST', '/api/dt/companies/{}/images', form('images', 'companies')],
  ['POST', '/api/dt/images/{}/set_uploaded', setUploaded('images')],
  ['POST', '/api/dt/zv_files/{}/set_uploaded', setUploaded('zv_files')],
  ['DELETE', '/api/dt/images/{}', remove],
  ['POST', '/storage', store, 'open'],
  ['GET', '/storage/{}', fetchFile, 'open'],
];
