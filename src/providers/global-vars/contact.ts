import { writeAt } from './answer-paths';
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

const isPerson = ({ name }: CustomerRecord, type?: string): boolean => !name && fieldsOfForm(type) === PERSON;

/** A customer's name as the one field of "Project Info" shows it. */
export const nameIn = (customer: CustomerRecord, type?: string): string | undefined =>
  isPerson(customer, type) ? joined(customer) : customer.name;

/** Writes a name from that field where the project's form shows it. */
export function writeName(customer: CustomerRecord, name: string, type?: string): void {
  Object.assign(customer, isPerson(customer, type) ? parted(name) : { name });
}
