// Neither Gradle nor Xcode runs among the checks: this finds what would stop them, or the first use of a permission.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { getSupportedBrowsers } from '@angular/build/private';
import { XMLValidator } from 'fast-xml-parser';
import { describe, expect, it } from 'vitest';
import { dependencies, version } from '../package.json';

const root = join(import.meta.dirname, '..');
/**
 * Takes a path from the repository root. A missing file throws, so a test that reads one fails
 * even without an expectation of its own.
 */
const read = (path: string): string => readFileSync(join(root, path), 'utf8');
/**
 * Gives only the first group of each match, in the order of the text. A pattern needs the g flag,
 * since matchAll throws without it, and a second group would be dropped.
 */
const all = (text: string, pattern: RegExp): string[] => [...text.matchAll(pattern)].map((match) => match[1]);

/** Made by each build, or each sync. */
const GENERATED = ['public', 'assets', 'build', '.gradle', 'capacitor-cordova-android-plugins', 'DerivedData'];
/**
 * The Xcode project refers to these although a fresh checkout may lack them, so the iOS check
 * leaves them out instead of calling them missing.
 */
const MADE_BY_SYNC = ['public', 'capacitor.config.json', 'config.xml', 'App.app'];

/**
 * Walks the folder depth first and gives paths from the root, with forward slashes, which read
 * takes as they are. A folder named in GENERATED is skipped at any depth; a file of such a name is
 * kept.
 */
function filesIn(folder: string): string[] {
  return readdirSync(join(root, folder), { withFileTypes: true }).flatMap((entry) => {
    const path = `${folder}/${entry.name}`;
    if (!entry.isDirectory()) return [path];
    return GENERATED.includes(entry.name) ? [] : filesIn(path);
  });
}

const MANIFEST = 'android/app/src/main/AndroidManifest.xml';
const RESOURCES = 'android/app/src/main/res';
const CATALOG = 'ios/App/App/Assets.xcassets';
const plist = read('ios/App/App/Info.plist');

// The validator gives true or an object that tells the error, so comparing with true itself makes
// a failing test print where the XML breaks.
it.each([...filesIn('android'), ...filesIn('ios')].filter((path) => /\.(xml|plist|storyboard|xcprivacy)$/.test(path)))(
  '%s can be read',
  (path) => expect(XMLValidator.validate(read(path))).toBe(true),
);

it('finds every resource that is named on Android', () => {
  const own = filesIn(RESOURCES);
  const texts = own.filter((path) => path.endsWith('.xml'));
  // Builds names in the form in which XML refers to them. A file drawable-hdpi/splash.png becomes
  // drawable/splash: the qualifier after the dash and everything from the first dot go. Strings,
  // colors and styles have no file of their own, so their names come from the elements inside the
  // XML files.
  const known = new Set([
    ...own.map((path) => `${basename(dirname(path)).split('-')[0]}/${basename(path).split('.')[0]}`),
    ...texts.flatMap((path) =>
      [...read(path).matchAll(/<(string|color|style) name="([^"]+)"/g)].map(([, kind, name]) => `${kind}/${name}`),
    ),
  ]);
  const named = [MANIFEST, ...texts].flatMap((path) => all(read(path), /[">]@(\w+\/[\w.]+)["<]/g));
  // Guards the next check, which would pass on an empty list if the pattern ever stopped matching.
  expect(named.length).toBeGreaterThan(10);
  expect(named.filter((name) => !known.has(name))).toEqual([]);
});

it('finds every file that is named on iOS', () => {
  const project = read('ios/App/App.xcodeproj/project.pbxproj');
  // The dot doesn't cross a line break, so each match stays within the one line of its file
  // reference. The path may stand with or without quotes.
  const files = all(project, /isa = PBXFileReference;.*? path = "?([^";]+)/g).filter((f) => !MADE_BY_SYNC.includes(f));
  // Paths are tried from ios/App/App, where this one would mean ios/App/debug.xcconfig. It is
  // expected to be missing there, exactly once, and the next line looks for it at
  // ios/debug.xcconfig instead.
  expect(files.filter((file) => !existsSync(join(root, 'ios/App/App', file)))).toEqual(['../debug.xcconfig']);
  expect(existsSync(join(root, 'ios/debug.xcconfig'))).toBe(true);
  const images = ['Main', 'LaunchScreen'].flatMap((name) =>
    all(read(`ios/App/App/Base.lproj/${name}.storyboard`), / image="([^"]+)"/g).map((image) => `${image}.imageset`),
  );
  // A set that a storyboard names but the catalog lacks fails already in read, as its
  // Contents.json can't be opened.
  for (const set of [...images, 'AppIcon.appiconset'])
    for (const file of all(read(`${CATALOG}/${set}/Contents.json`), /"filename" : "([^"]+)"/g))
      expect(existsSync(join(root, CATALOG, set, file)), `${set}/${file}`).toBe(true);
});

it('has an icon without transparent parts, which the App Store would refuse', () => {
  const png = readFileSync(join(root, CATALOG, 'AppIcon.appiconset/AppIcon-512@2x.png'));
  const OPAQUE = 2;
  // In a PNG the header chunk comes first, with the width at byte 16, the height at byte 20 and
  // the color type at byte 25. Type 2 is RGB without an alpha channel; type 6 would have one.
  expect([png.readUInt32BE(16), png.readUInt32BE(20), png[25]]).toEqual([1024, 1024, OPAQUE]);
});

describe('both projects hold the plugins of package.json, as `npm run sync` writes them', () => {
  // A dependency counts as a plugin for a system if its own package.json has an entry for it under
  // "capacitor". The packages must be installed for this, and devDependencies aren't looked at.
  const pluginsOf = (system: string): string[] =>
    Object.keys(dependencies).filter(
      (name) => JSON.parse(read(`node_modules/${name}/package.json`)).capacitor?.[system],
    );

  it.each([
    ['android', 'android/capacitor.settings.gradle', /'\.\.\/node_modules\/(.+)\/android'/g],
    ['ios', 'ios/App/CapApp-SPM/Package.swift', /path: "[./]+\/node_modules\/(.+?)"/g],
  ])('%s: %s', (system, path, pattern) => {
    // Sorted on both sides, so the order doesn't matter, but a plugin that is listed twice, left
    // over or missing does.
    expect(all(read(path), pattern).sort()).toEqual(pluginsOf(system).sort());
  });
});

it('has on Android the plugins of its own that the pages call', () => {
  const java = 'android/app/src/main/java/com/zelvora/app';
  // Goes from the class that MainActivity registers to the name in that class's annotation,
  // because the scripts know a plugin by that name and not by its class. Each class needs a file
  // of its own name in this folder.
  const registered = all(read(`${java}/MainActivity.java`), /registerPlugin\((\w+)\.class\)/g).flatMap((name) =>
    all(read(`${java}/${name}.java`), /@CapacitorPlugin\(name = "(\w+)"\)/g),
  );
  // Matches only calls with a type argument and a name in single quotes, such as
  // registerPlugin<Power>('Power').
  const called = filesIn('src/platform')
    .filter((path) => path.endsWith('.ts'))
    .flatMap((path) => all(read(path), /registerPlugin<[^']+'(\w+)'/g));
  expect(called.length).toBeGreaterThan(0);
  expect(registered.sort()).toEqual(called.sort());
});

it('finds in the Bluetooth plugin the list of links that it empties on Android', () => {
  const own = read('android/app/src/main/java/com/zelvora/app/EndedLinks.java');
  // The Java code reaches the field by its name, as a string, which no compiler checks against the
  // plugin. The name is read from there, so it stands in one place only.
  const [field] = all(own, /getDeclaredField\("(\w+)"\)/g);
  const plugin = filesIn('node_modules/@capacitor-community/bluetooth-le/android').filter((path) =>
    path.endsWith('/BluetoothLe.kt'),
  );
  // Expects exactly one such file, and in it a private field of that name that is set to some kind
  // of map. An update of the plugin that renames the field fails here.
  expect(plugin.map(read)).toEqual([expect.stringMatching(`private va[lr] ${field} = \\w*Map<`)]);
});

it('starts only where the web view is as new as the one that the scripts are built for', () => {
  // Entries that span versions, such as "ios_saf 17.2-17.3", count with their lower end. If no
  // entry names the browser, the minimum is Infinity and the comparisons below fail.
  const oldest = (browser: string): number =>
    Math.min(
      ...all(getSupportedBrowsers(root, console).join('\n'), new RegExp(`^${browser} ([\\d.]+)`, 'gm')).map(Number),
    );
  const targets = all(read('ios/App/App.xcodeproj/project.pbxproj'), /IPHONEOS_DEPLOYMENT_TARGET = ([\d.]+)/g);
  // The project states a target for several build configurations, so the lowest one decides.
  expect(Math.min(...targets.map(Number))).toBeGreaterThanOrEqual(oldest('ios_saf'));
  expect(JSON.parse(read('capacitor.config.json')).android.minWebViewVersion).toBeGreaterThanOrEqual(oldest('chrome'));
});

it('may do on Android what it needs', () => {
  const granted = all(read(MANIFEST), /<uses-permission\s+android:name="android\.permission\.(\w+)"/g);
  // Other permissions may stand beside these; only a missing one fails.
  expect(granted).toEqual(
    expect.arrayContaining([
      'INTERNET',
      'CAMERA',
      'ACCESS_COARSE_LOCATION',
      'ACCESS_FINE_LOCATION',
      'BLUETOOTH',
      'BLUETOOTH_ADMIN',
      'BLUETOOTH_SCAN',
      'BLUETOOTH_CONNECT',
    ]),
  );
});

it('may go on reading instruments while another app shows, with a notice whose icon is there', () => {
  const manifest = read(MANIFEST);
  const types = all(manifest, /android:foregroundServiceType="(\w+)"/g);
  expect(types).toEqual(['connectedDevice']);
  // Compared in the order of the manifest, so moving these lines there fails the test too.
  expect(all(manifest, /permission\.(FOREGROUND_SERVICE\w*|WAKE_LOCK)"/g)).toEqual([
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_CONNECTED_DEVICE',
    'WAKE_LOCK',
  ]);
  // The icon is named in a script as plain text, so a renamed drawable would show up only when the
  // notice does. Exactly one name is expected, with an XML file in the folder drawable.
  const icons = all(read('src/platform/capacitor/power.ts'), /smallIcon: '(\w+)'/g);
  expect(icons.map((icon) => existsSync(join(root, RESOURCES, `drawable/${icon}.xml`)))).toEqual([true]);
  // The mode has to be the first in its array to match.
  expect(plist).toMatch(/<key>UIBackgroundModes<\/key>\s*<array>\s*<string>bluetooth-central</);
});

// iOS ends an app that asks for such access without a text in its Info.plist. Each text must be
// there once, begin with the app's name and end with a full stop.
it.each([
  'BluetoothAlways',
  'Camera',
  'PhotoLibrary',
  'PhotoLibraryAdd',
  'LocationWhenInUse',
  'LocationAlwaysAndWhenInUse',
])('tells on iOS what for: %s', (use) =>
  expect(all(plist, new RegExp(`<key>NS${use}UsageDescription</key>\\s*<string>([^<]+)`, 'g'))).toEqual([
    expect.stringMatching(/^Zelvora .+\.$/),
  ]),
);

it('is opened by links of the scheme "zv" on both systems', () => {
  // Android gets the scheme through a string resource, so both the reference and its value are
  // checked; on iOS it stands in the plist itself.
  expect(read(MANIFEST)).toContain('<data android:scheme="@string/custom_url_scheme" />');
  expect(read(`${RESOURCES}/values/strings.xml`)).toContain('<string name="custom_url_scheme">zv</string>');
  expect(plist).toMatch(/<key>CFBundleURLSchemes<\/key>\s*<array>\s*<string>zv<\/string>/);
});

it('has one version, on both systems', () => {
  const project = read('ios/App/App.xcodeproj/project.pbxproj');
  const gradle = read('android/app/build.gradle');
  // The two files must give three entries in all, each equal to the version of package.json.
  // Another build configuration or flavor with its own entry changes that count.
  expect([...all(gradle, /versionName "(.+)"/g), ...all(project, /MARKETING_VERSION = (.+);/g)]).toEqual(
    Array(3).fill(version),
  );
  // The build numbers needn't follow package.json, only agree with each other: three entries, one
  // distinct value.
  const numbers = [...all(gradle, /versionCode (.+)/g), ...all(project, /CURRENT_PROJECT_VERSION = (.+);/g)];
  expect([numbers.length, new Set(numbers).size]).toEqual([3, 1]);
});
