/*
 * Follows a technician through the saved projects: the list and map of the "Results" tab, the
 * pages of a project, its site and its equipment, and the choice of a site while measuring.
 * `begin` starts the app and plants two earlier visits in its state; the tests then work through
 * the visible page and mostly end with `restart`, which loads the app again and returns what it
 * found stored. Tabs keep their own stacks of pages, so the helpers go through `top`, which picks
 * the uppermost visible page of the chosen tab. `openList` has to come before anything that taps a
 * project in the list.
 */
import type { Locator, Page } from '@playwright/test';
import { type App, expect, test } from './app';

interface Placed {
  latitude?: number;
  longitude?: number;
}
/**
 * Covers just the fields that these tests touch. The cast to `Developer` goes through `unknown`,
 * so the compiler does not compare this with the app's own types; a field renamed there shows up
 * only when a test fails.
 */
interface Vars {
  activeProject: string;
  projects: Record<
    string,
    Placed & { name?: string; siteKey?: string; equipmentKey?: string; tests?: { timestamp_created: number }[] }
  >;
  sites: Record<string, Placed & { site_name?: string; location?: { address?: string; city?: string } }>;
  equipment: Record<string, Placed & { name?: string }>;
  storeProjectStructure(): Promise<boolean>;
}
type Developer = Window & { zelvora: { vars: Vars } };

/** A technician who has visited two customers before. */
async function begin(app: App, page: Page): Promise<void> {
  await app.start();
  await page.evaluate(async () => {
    const { vars } = (window as unknown as Developer).zelvora;
    const visits = { elm: 41.42, quarry: 41.5 };
    // One key serves a whole visit: `elm` names the site "elm house", the equipment "elm unit" and
    // the project "elm tune-up", which refers to the other two by that same key. The latitudes
    // 41.42 and 41.5 keep the two pins apart on the map.
    for (const [key, latitude] of Object.entries(visits)) {
      vars.sites[key] = {
        site_name: `${key} house`,
        location: { address: `1 ${key} Street` },
        latitude,
        longitude: -81.69,
      };
      vars.equipment[key] = { name: `${key} unit`, latitude, longitude: -81.69 };
      vars.projects[key] = { name: `${key} tune-up`, siteKey: key, equipmentKey: key, tests: [] };
      // Assigned separately because `Vars` does not declare these fields, and a literal that held
      // them would not compile.
      Object.assign(vars.projects[key], {
        specialProjectType: 'efficiency',
        created_timestamp: '12/1/2026, 8:00:00 AM',
      });
    }
    // Without this the visits would only be in memory, and a `restart` soon afterwards might not
    // find them.
    await vars.storeProjectStructure();
  });
}

/** Ends the app at once, whatever it was about to do, and starts it again. */
async function restart(page: Page): Promise<Vars> {
  await page.goto(page.url());
  await expect(page.getByRole('tab', { name: 'Results' })).toBeVisible();
  return page.evaluate(() => {
    const { activeProject, equipment, projects, sites } = (window as unknown as Developer).zelvora.vars;
    // The round trip through JSON leaves plain data, without methods or undefined fields, which
    // can be handed from the page to the test.
    return JSON.parse(JSON.stringify({ activeProject, equipment, projects, sites })) as Vars;
  });
}

const tab = (page: Page, name: string) => page.getByRole('tab', { name }).click();
/** The page on top of the chosen tab. */
const top = (page: Page): Locator =>
  page.locator('[data-chosen-tab] > ion-nav > .ion-page:not(.ion-page-hidden)').last();
const back = (page: Page) => top(page).getByRole('button', { name: 'Back', exact: true }).click();

/**
 * The "Results" tab opens on the tests of a project, with the list one step behind it. The heading
 * is awaited first, so that "Back" is not tapped on a page that is still on its way.
 */
async function openList(page: Page): Promise<void> {
  await tab(page, 'Results');
  await expect(top(page).getByRole('heading', { name: 'Test Results' })).toBeVisible();
  await back(page);
  await expect(top(page).getByText('Delete Synced Projects')).toBeVisible();
}

test('a project that is made active stays so, though the hub of another one lies three pages deep', async ({
  app,
  page,
}) => {
  await begin(app, page);
  await tab(page, 'Project');
  await top(page)
    .getByRole('button', { name: /^A\/C System Test/ })
    .click();
  await page.getByRole('button', { name: 'Start Blank' }).click();
  await top(page)
    .getByRole('button', { name: /Job Site/ })
    .click();
  await top(page)
    .getByRole('button', { name: /Customer Information/ })
    .click();
  await expect(top(page).getByLabel('First Name')).toBeVisible();

  // Three pages of the new project stay open on the "Project" tab while another project is chosen
  // here. They must neither win the choice back nor be what that tab shows later.
  await openList(page);
  await top(page).getByText('elm tune-up').click();
  await top(page).getByRole('button', { name: 'Set as Active' }).click();
  // The button goes away once the choice has been taken; restarting earlier could cut it off.
  await expect(top(page).getByRole('button', { name: 'Set as Active' })).toHaveCount(0);
  expect((await restart(page)).activeProject).toBe('elm');
  await tab(page, 'Project');
  await expect(top(page).getByLabel('Project Name')).toHaveValue('elm tune-up');
});

test('a project is deleted by a slide or from the map, but not the active one, and not the quick tests', async ({
  app,
  page,
}) => {
  await begin(app, page);
  await openList(page);
  // Drags a row 140 pixels to the left, from 200 to 60, with a drift of two pixels downwards as a
  // finger has. The steps in between make it a movement rather than a jump.
  const slide = async (name: string) => {
    const row = (await top(page).locator('.record').filter({ hasText: name }).boundingBox())!;
    await page.mouse.move(row.x + 200, row.y + 30);
    await page.mouse.down();
    await page.mouse.move(row.x + 60, row.y + 32, { steps: 5 });
    await page.mouse.up();
  };
  // The row can be slid like the others, but must not offer "Delete".
  await slide('Quick Tests');
  await expect(top(page).getByRole('button', { name: 'Delete', exact: true })).toHaveCount(0);
  await slide('quarry tune-up');
  await top(page).getByRole('button', { name: 'Delete', exact: true }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(top(page).getByText('quarry tune-up')).toHaveCount(0);

  // The second project goes by way of its pin, so both ways of deleting end in the same check of
  // what is stored.
  await top(page).getByText('Map', { exact: true }).click();
  await top(page).getByAltText('Project elm tune-up').click();
  await top(page).getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(top(page).getByAltText('Project elm tune-up')).toHaveCount(0);
  const { projects, sites } = await restart(page);
  expect(Object.keys(projects)).toEqual(['staging']);
  // Sites are kept when their projects go, as other projects may refer to them.
  expect(Object.keys(sites)).toEqual(expect.arrayContaining(['elm', 'quarry']));
});

test('a site is added, placed with its address and named; another project may share it, and keeps it', async ({
  app,
  page,
}) => {
  await begin(app, page);
  await openList(page);
  await top(page).getByText('elm tune-up').click();
  await top(page).getByText('Site:').click();
  await top(page).getByRole('button', { name: 'Change Site' }).click();
  const houses = top(page).locator('.record').filter({ hasText: 'house' });
  // An array here checks the number of rows and their order as well as their texts.
  await expect(houses).toHaveText([/^elm house/, /^quarry house/]);
  await top(page).getByRole('button', { name: 'Add' }).click();
  // Its pin stands where the phone is; the address there is found once the pin has been moved.
  await top(page).getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Move Pin to Current Location' }).click();
  await expect(top(page).locator('.leaflet-popup')).toContainText('Cleveland');
  const { projects, sites } = await restart(page);
  // "Add" must create a record of its own. Had the project kept the key `elm`, moving the pin
  // would have moved the old house instead.
  const key = projects['elm'].siteKey!;
  expect(key).not.toBe('elm');
  expect(sites[key].location).toMatchObject({ city: 'Cleveland' });
  expect(sites[key].latitude).toBeGreaterThan(41);

  await openList(page);
  await top(page).getByText('quarry tune-up').click();
  await top(page).getByText('Site:').click();
  await top(page).getByRole('button', { name: 'Change Site' }).click();
  // The elm site has no project left that uses it, since the elm project now has the new one.
  // Picking it here shows that it is still offered.
  await top(page).getByText('elm house').click();
  await expect(top(page).locator('.leaflet-popup')).toContainText('elm house');
  expect((await restart(page)).projects['quarry'].siteKey).toBe('elm');
});

test('"Delete Synced Projects" leaves what the cloud lacks', async ({ app, page, context }) => {
  await begin(app, page);
  await openList(page);
  // Expects the list on top and leaves the "Project" tab open, so `openList` has to follow before
  // the next look at the list. The network is cut only after the exit has been begun, and stays as
  // set: after an offline run the caller must turn it on again.
  const exitAndSync = async (name: string, offline = false) => {
    await top(page).getByText(name).click();
    await top(page).getByRole('button', { name: 'Set as Active' }).click();
    await expect(top(page).getByRole('button', { name: 'Set as Active' })).toHaveCount(0);
    await tab(page, 'Project');
    await top(page).getByRole('button', { name: 'Exit', exact: true }).click();
    await context.setOffline(offline);
    await page.getByRole('button', { name: 'Exit & Sync' }).click();
    await expect(top(page).getByText('Create New Project')).toBeVisible();
  };
  const signs = (says: string) => top(page).locator('.record').getByRole('img', { name: says });
  await exitAndSync('elm tune-up');
  await openList(page);
  await expect(signs('Cloud Sync complete')).toHaveCount(1);

  await exitAndSync('quarry tune-up', true);
  // The failed sync reports itself in a dialog, which would cover the tabs.
  await page.getByRole('alertdialog').getByRole('button', { name: 'Dismiss' }).click();
  await openList(page);
  await expect(signs('Project not synced')).toHaveCount(1);
  await context.setOffline(false);
  await exitAndSync('quarry tune-up');
  await openList(page);
  // Both projects are in the cloud now, which makes the edit below the only difference between
  // them.
  await expect(signs('Cloud Sync complete')).toHaveCount(2);

  // Many pages leave an edit in memory, to be stored later.
  await page.evaluate(() => {
    const { sites } = (window as unknown as Developer).zelvora.vars;
    // The edit touches the site and not the project itself, and nothing stores it. The project
    // must still count as unsynced at the moment of deletion, although its row has just said the
    // opposite.
    sites['quarry'].site_name = 'Quarry mill';
  });
  await top(page).getByRole('button', { name: 'Delete Synced Projects' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(top(page).getByText('elm tune-up')).toHaveCount(0);
  await expect(signs('Project not synced')).toHaveCount(1);
  // Elm was synced and is gone; quarry has a site name that the cloud lacks, so it stays, next to
  // the project of the quick tests.
  expect(Object.keys((await restart(page)).projects)).toEqual(['staging', 'quarry']);
});

test('without a network the map says so, and everything else goes on', async ({ app, page, context }) => {
  await begin(app, page);
  await openList(page);
  // Here, unlike on a phone, a page is loaded when it is first opened.
  await top(page).getByText('elm tune-up').click();
  // Opens the equipment page once while there is a network, so that its code is loaded when it is
  // needed offline.
  await top(page).getByText('Equipment:').click();
  await expect(top(page).getByRole('button', { name: 'Actions' })).toBeVisible();
  // Twice, from the equipment to its project and from there to the list.
  await back(page);
  await back(page);

  await context.setOffline(true);
  await top(page).getByText('Map', { exact: true }).click();
  await expect(top(page).getByText('Be sure you have internet connection')).toBeVisible();
  await top(page).getByText('List', { exact: true }).click();
  await top(page).getByText('quarry tune-up').click();
  await top(page).getByText('Equipment:').click();
  // The form has to work although the map on the same page cannot load.
  await top(page).getByLabel('Name', { exact: true }).fill('Upstairs');
  await top(page).getByRole('button', { name: 'Submit' }).last().click();
  await expect(top(page).getByText('Upstairs')).toBeVisible();
  await context.setOffline(false);
  // Nothing is tapped between the return of the network and this check: the notice must go and the
  // tiles must come by themselves.
  await expect(top(page).getByText('Be sure you have internet connection')).toHaveCount(0);
  await expect(top(page).locator('.leaflet-tile-loaded')).not.toHaveCount(0);
  expect((await restart(page)).equipment['quarry'].name).toBe('Upstairs');
});

test('a site that is completed at home in the evening lies where its test was saved', async ({
  app,
  page,
  context,
}) => {
  await app.start();
  await page.getByRole('button', { name: 'Actions' }).click();
  await page.getByRole('button', { name: 'Save Snapshot' }).click();
  await page.getByRole('button', { name: 'Dismiss' }).click();
  const site = () => page.evaluate(() => (window as unknown as Developer).zelvora.vars.sites['staging']);
  // The site gets its position some time after the snapshot is saved, hence the poll. 41.41 is
  // where the phone is at this point.
  await expect.poll(async () => (await site()).latitude).toBe(41.41);

  await context.setGeolocation({ latitude: 41.6, longitude: -81.69 });
  await page.evaluate(() => {
    const [test] = (window as unknown as Developer).zelvora.vars.projects['staging'].tests!;
    // Moves the test back by 7,200,000 milliseconds, so it appears to have been saved two hours
    // before the phone came to 41.6.
    test.timestamp_created -= 2 * 3_600_000;
  });
  await tab(page, 'Results');
  await top(page).getByText('Site:').click();
  // `\D` demands a character other than a digit before the number, so that 2110 Main Street would
  // not pass for 110.
  await expect(top(page).locator('.leaflet-popup')).toContainText(/\D110 Main Street/);
  // Opening the site far from the test must not pull it to the phone's new position.
  expect((await site()).latitude).toBe(41.41);
  await back(page);
  await expect(top(page).locator('.customer')).toHaveText('110 Main Street');
});

test('"Results" shows a new test, whatever was looked up there before; without one it stays where it was', async ({
  app,
  page,
}) => {
  await begin(app, page);
  const save = async () => {
    await tab(page, 'Home');
    await page.getByRole('button', { name: 'Actions' }).click();
    await page.getByRole('button', { name: 'Save Snapshot' }).click();
    await page.getByRole('button', { name: 'Dismiss' }).click();
    await tab(page, 'Results');
  };
  // Locators are looked up anew at each use, so these two follow whatever page is on top later.
  const title = top(page).locator('ion-title');
  const tests = top(page).getByRole('button', { name: 'A/C System Snapshot' });
  await save();
  await expect(title).toHaveText('Quick Tests');
  await expect(tests).toHaveCount(1);
  await tests.click();
  // A view of a saved test that leads back to the test first.
  await top(page).getByRole('button', { name: 'Diagnostics' }).click();
  await tab(page, 'Home');
  await tab(page, 'Results');
  // No test was saved in between, so the tab must come back to the page it was left on.
  await expect(title).toContainText('A/C System Snapshot');
  await save();
  // Now there is a new test, and the tab must leave the page of the old one to show it.
  await expect(title).toHaveText('Quick Tests');
  await expect(tests).toHaveCount(2);
  // A single step leads to the list, so the pages opened earlier are no longer in between.
  await back(page);
  await expect(title).toHaveText('Results');
});

test("a landlord's sites, which are all called the same, are told apart by their streets", async ({ app, page }) => {
  await begin(app, page);
  await page.evaluate(() => {
    const { sites } = (window as unknown as Developer).zelvora.vars;
    // Only the addresses, "1 elm Street" and "1 quarry Street", still tell the two apart.
    sites['elm'].site_name = sites['quarry'].site_name = 'Residence';
  });
  await page.locator('page-measuring').getByRole('button', { name: 'Air Conditioning' }).click();
  const running = page.locator('page-modes');
  await running.getByText('Project Info').click();
  await running.getByRole('button', { name: /^Site/ }).click();
  const residences = page.locator('page-sites .record').filter({ hasText: 'Residence' });
  await expect(residences).toHaveText([/1 elm Street/, /1 quarry Street/]);
});

test('visits to one system lie on each other on the map, and each tap reaches the next one', async ({ app, page }) => {
  await begin(app, page);
  const visits = ['Spring', 'Summer', 'Autumn'];
  await page.evaluate((visits) => {
    const { projects } = (window as unknown as Developer).zelvora.vars;
    // The copies keep elm's `siteKey`, `equipmentKey` and position, so the three pins fall on the
    // same spot. The originals are removed to leave no other visits on the map.
    for (const name of visits) projects[name] = { ...projects['elm'], name };
    delete projects['elm'];
    delete projects['quarry'];
  }, visits);
  await openList(page);
  await top(page).getByText('Map', { exact: true }).click();
  const pin = top(page).getByAltText('Project Spring');
  const head = top(page).locator('.leaflet-popup');
  // Holds the visits that have not been shown yet. If the first tap opens Summer, the next must
  // open Spring or Autumn; the loop ends when the set is empty.
  const left = new Set(visits);
  while (left.size) {
    // A tap may miss while the map still moves.
    await expect(async () => {
      // Forced, because another pin may lie over this one and Playwright would otherwise wait for
      // it to be uncovered. The tap goes to whichever pin is uppermost there.
      await pin.click({ force: true });
      await expect(head).toContainText(new RegExp([...left].join('|')), { timeout: 1000 });
    }).toPass({ timeout: 20_000 });
    const text = await head.innerText();
    for (const name of visits) if (text.includes(name)) left.delete(name);
  }
});
