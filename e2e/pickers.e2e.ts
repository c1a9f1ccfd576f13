/*
 * One test walks through a table of choices on the measuring screen, without a reload in between,
 * so later pickers open with the earlier choices in force.
 */
import { expect, test } from './app';

/** A tap on what the system view shows opens its picker; a choice closes it, and stands in its place. */
const CHOICES = [
  { shows: 'Refrigerant: R410A', opens: 'Refrigerants', choice: 'R404A', then: 'Refrigerant: R404A' },
  {
    shows: 'Design airflow: 400 SCFM /Ton',
    opens: 'Design Airflow',
    choice: '450 SCFM /Ton (Dry Climates)',
    then: 'Design airflow: 450 SCFM /Ton',
  },
  {
    shows: 'Seasonal efficiency: 13-16 SEER',
    opens: 'Choose SEER/CTOA',
    choice: '10-12 SEER CTOA = 25.0°F',
    then: 'Seasonal efficiency: 10-12 SEER',
  },
  {
    shows: 'Metering device: TXV',
    opens: 'Indoor M/D',
    choice: 'Piston (Fixed Metering Device)',
    then: 'Metering device: Piston',
  },
];

test('a technician describes the system under test from the measuring screen', async ({ app, page }) => {
  await app.start();
  // Exact names matter, as the button is found by its full label, value included: once R404A is
  // chosen, the R410A label no longer matches.
  const button = (name: string) => page.getByRole('button', { name, exact: true }).first();
  for (const { shows, opens, choice, then } of CHOICES) {
    await button(shows).click();
    await expect(page.locator('ion-modal ion-title')).toHaveText(opens);
    await button(choice).click();
    // The picker must have left the document before the next round, or the title check could meet
    // two of them.
    await expect(page.locator('ion-modal')).toHaveCount(0);
    await expect(button(then)).toBeVisible();
  }
});
