import { readAt, writeAt } from './answer-paths';
import { asks, isTitle24Type } from './project-types';
import type { CustomerRecord, SiteRecord } from './records';

/*
 * "Project Info" on the measuring screen, where the quick tests' customers are named, asks for the name in one field:
 * `customer.name`. The forms of most projects show it as "Company Name". The others ask for a person, for the owner of
 * the building, or for a client. There, a name in that field would outlast what is typed in the form.
 */

type Contact = Pick<CustomerRecord, 'name' | 'first_name' | 'last_name' | 'phone' | 'email'>;
type Fields = Partial<Record<keyof Contact, string>>;

const personIn = (prefix: string): Fields => ({
  first_name: `customer.${prefix}first_name`,
  last_name: `customer.${prefix}last_name`,
  phone: `customer.${prefix}phone`,
  email: `customer.${prefix}email`,
});
const PERSON = personIn('');
const OWNER = personIn('property_owner_');
const CLIENT: Fields = {
  name: 'title24.project_information.client_name',
  phone: 'title24.project_information.client_phone',
  email: 'customer.email',
};

/** The fields in which the form of such a project shows its customer; undefined if it shows `customer.name`. */
function fieldsOfForm(type?: string): Fields | undefined {
  if (isTitle24Type(type)) return CLIENT;
  if (asks(type, 'owner')) return OWNER;
  return asks(type, 'company') ? undefined : PERSON;
}

const joined = ({ first_name, last_name }: Contact): string => [first_name, last_name].filter(Boolean).join(' ');

/** Parts a name into first and last name, which is its last word. */
function parted(name: string): Contact {
  const words = name.trim().split(/\s+/);
  const last_name = words.pop();
  return { first_name: words.join(' '), last_name };
}

/** Moves a customer who was typed in the quick tests to the fields that the project's form shows. */
export function moveContact(site: SiteRecord, type?: string): void {
  const { name, first_name, last_name, phone, email } = site.customer ?? {};
  const person = { first_name, last_name };
  const fields = fieldsOfForm(type);
  // If a company is named beside the person, both stay where they are.
  if (!fields || (name && joined(person))) return;
  const contact: Contact = { name: name || joined(person), ...(name ? parted(name) : person), phone, email };
  for (const field of Object.keys(contact)) writeAt(site, `customer.${field}`, '');
  for (const [field, path] of Object.entries(fields)) writeAt(site, path, contact[field as keyof Contact] ?? '');
}

/**
 * The fields of such a project's form, if they say who the customer is: reports prefer the name of a saved customer, which
 * the form may not show.
 */
function fieldsInUse({ customer = {} }: SiteRecord, type?: string): Fields {
  // A form that asks for a company may name a person alone.
  const fields = fieldsOfForm(type) ?? (joined(customer) ? PERSON : undefined);
  const isSaved = customer.name || (fields === OWNER && joined(customer));
  return (fields === CLIENT || !isSaved ? fields : undefined) ?? {};
}

/** What "Project Info" shows of the customer. */
export function contactOf(site: SiteRecord, type?: string): Contact {
  const fields = fieldsInUse(site, type);
  const read = (field: keyof Contact): string | undefined =>
    (fields[field] && (readAt(site, fields[field]) as string)) || site.customer?.[field];
  const person = { first_name: read('first_name'), last_name: read('last_name') };
  return { name: fields.first_name ? joined(person) : read('name'), phone: read('phone'), email: read('email') };
}

/** Writes one field of "Project Info" to where the project's form shows it. */
export function writeContact(site: SiteRecord, field: 'name' | 'phone' | 'email', text: string, type?: string): void {
  const fields = fieldsInUse(site, type);
  const texts: Contact = field === 'name' && fields.first_name ? parted(text) : { [field]: text };
  for (const [part, value] of Object.entries(texts))
    writeAt(site, fields[part as keyof Contact] ?? `customer.${part}`, value);
}
