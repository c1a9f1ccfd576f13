import { asks } from './project-types';
import type { CustomerRecord } from './records';

/*
 * "Project Info" on the measuring screen, where the quick tests' customers are named, asks for the name in one field:
 * `customer.name`. The forms of most projects show it as "Company Name". Some ask for a first and a last name alone:
 * there, a name in that field would outlast what is typed in the form.
 */

type Names = Pick<CustomerRecord, 'name' | 'first_name' | 'last_name'>;

const namesPerson = ({ first_name, last_name }: Names): boolean => !!first_name || !!last_name;

const asksForPersonAlone = (type?: string): boolean => asks(type, 'person') && !asks(type, 'company');

/** Whether the customer's name belongs in the fields for first and last name. A company's stays where it is. */
export const isPerson = (customer: Names, type?: string): boolean =>
  !customer.name && (namesPerson(customer) || asksForPersonAlone(type));

/** Splits a name into first and last name, which is its last word. */
export function splitName(name: string): Names {
  const words = name.trim().split(/\s+/);
  const last_name = words.pop();
  return { first_name: words.join(' '), last_name };
}

/** Moves the name of a customer who was typed in the quick tests to where the project's form asks for it. */
export function moveName(customer: CustomerRecord, type?: string): void {
  const { name } = customer;
  // If a company is named beside the person, both stay where they are.
  if (name && !namesPerson(customer) && asksForPersonAlone(type))
    Object.assign(customer, { name: '', ...splitName(name) });
}
