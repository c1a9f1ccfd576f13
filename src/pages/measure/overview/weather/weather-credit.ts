/** The weather service wants its name beside its figures. */
export const weatherCredit = (address: string): string =>
  `<a class="zv-alone" href="${address}">Powered by Dark Sky</a>`;

/** What the weather is good for. */
export const weatherNote = (address: string): string =>
  `<p><b>Environmental / Weather</b> conditions correct the density of the air in every airflow and capacity, and help
  to suggest the best set-up for the equipment.</p><p align="center">${weatherCredit(address)}</p>`;
