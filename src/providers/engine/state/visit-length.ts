/**
 * ms without an entry, after which a visit is over. With shorter pauses it may last much longer. What is older in the
 * quick tests, when the next entry is made, belongs to a previous customer.
 */
export const VISIT_LENGTH = 4 * 60 * 60 * 1000;
