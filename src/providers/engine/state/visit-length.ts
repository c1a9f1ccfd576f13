/**
 * ms that a technician stays with one customer at most. What is older in the quick tests belongs to a previous
 * customer.
 */
export const VISIT_LENGTH = 4 * 60 * 60 * 1000;
