/** The weather service wants its name beside its figures. */
export const weatherCredit = (address: string): string => `<a href="${address}">Powered by Dark Sky</a>`;
