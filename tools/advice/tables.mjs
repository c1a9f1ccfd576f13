// What came of the simulated systems, as tables.
import { LEFT_OUT, SITUATION_NAMES, SOUND_KINDS } from './cases.mjs';
import { FLOOR } from './floor.mjs';

const season = ({ heats }) => (heats ? 'heating' : 'cooling');
const familyOf = (one) => `${season(one)} ${one.device} ${one.fault}`;
const percent = (list, is) => (100 * list.filter(is).length) / (list.length || 1);

/** A row for each family and one for all, with how many of it each column means. */
function table(title, list, columns) {
  const row = (name, cells) => console.log(name.padEnd(32) + cells.map((cell) => String(cell).padStart(12)).join(''));
  const counts = (own) => Object.values(columns).map((is) => own.filter(is).length || '·');
  console.log();
  row(title, Object.keys(columns));
  for (const family of new Set(list.map(familyOf))) row(family, counts(list.filter((one) => familyOf(one) === family)));
  row('all', counts(list));
}

const isRight = ({ how, charge, airflow, sound }) =>
  how === 'complete' && sound && Math.abs(charge - 1) <= 0.1 && Math.abs(airflow - 1) <= 0.1;

/** Whether the guide does harm. */
export function showGuided(runs) {
  table('guided charges, ended', runs, {
    runs: () => true,
    right: isRight,
    'another day': ({ how }) => how === 'another day',
    worse: ({ isWorse }) => isWorse,
    'no end': ({ how }) => how === 'no end',
  });
  return percent(runs, ({ isWorse }) => isWorse) > 1 || runs.some(({ how }) => how === 'no end');
}

const isAccused = ({ isWrong }) => isWrong;
/** % */
const MOST_ACCUSED = 12;

/** Whether too many sound systems are accused. */
export function showRead(systems) {
  table('diagnosis, the fault is named', systems, {
    systems: () => true,
    first: ({ place }) => place === 0,
    later: ({ place }) => place > 0,
    'not at all': ({ place, fault }) => place < 0 && fault !== 'none',
    'a wrong one': ({ isWrong }) => isWrong,
  });
  const sound = systems.filter(({ fault }) => fault === 'none');
  const perTon = [...new Set(sound.map((one) => one.perTon))];
  const families = new Set(sound.map(familyOf));
  console.log('\nsound systems accused, %, at CFM per ton');
  const isIn = (family) => (one) => familyOf(one) === family;
  for (const family of families) {
    const cells = perTon.map((air) => {
      const own = sound.filter(isIn(family)).filter((one) => one.perTon === air);
      return `${air}: ${percent(own, isAccused).toFixed(0)}`.padEnd(10);
    });
    console.log(family.padEnd(32) + cells.join(''));
  }
  return [...families].some((family) => percent(sound.filter(isIn(family)), isAccused) > MOST_ACCUSED);
}

/** Whether too many sound systems are accused where the technician leaves something out. */
export function showPartlyKnown(systems) {
  const names = Object.keys(LEFT_OUT);
  let isBad = false;
  console.log('\nair conditioners, %: sound ones accused, or the fault named first / at all, where he leaves out');
  console.log(' '.repeat(32) + names.map((name) => name.padStart(14)).join(''));
  for (const family of new Set(systems.map(familyOf))) {
    const cells = names.map((name) => {
      const own = systems.filter((one) => one.leftOut === name && familyOf(one) === family);
      const share = (is) => percent(own, is).toFixed(0);
      if (own[0].fault !== 'none') return `${share(({ place }) => place === 0)} / ${share(({ place }) => place >= 0)}`;
      isBad ||= percent(own, isAccused) > MOST_ACCUSED;
      return share(isAccused);
    });
    console.log(family.padEnd(32) + cells.map((cell) => cell.padStart(14)).join(''));
  }
  return isBad;
}

/**
 * In how many houses one of the faults is named, by family and situation. A name counts only where the same house isn't
 * called that when it is sound. Of sound houses it is how many are accused.
 */
export function countNamed(houses) {
  const placeOf = ({ heats, device, situation, number }) => [heats, device, situation, number].join();
  const sound = new Map(houses.filter(({ fault }) => fault === 'none').map((house) => [placeOf(house), house.named]));
  const isNamed = (house) =>
    house.fault === 'none'
      ? house.named.length > 0
      : house.named.some((type) => house.meant.includes(type) && !sound.get(placeOf(house)).includes(type));
  const counts = {};
  for (const house of houses) {
    const row = (counts[familyOf(house)] ??= SITUATION_NAMES.map(() => 0));
    if (isNamed(house)) row[SITUATION_NAMES.indexOf(house.situation)]++;
  }
  return counts;
}

/** Whether the app has become more silent, all in all, than it once was; a "!" marks where. */
export function showNamed(houses) {
  console.log('\nfaults that must be named, of 24 houses each: now, and once');
  console.log(' '.repeat(44) + SITUATION_NAMES.map((name) => `${name} `.padStart(14)).join(''));
  let [now, once] = [0, 0];
  for (const [family, row] of Object.entries(countNamed(houses))) {
    const isSound = family.endsWith('none');
    const cells = row.map((count, place) => {
      const before = FLOOR[family][place];
      if (!isSound) [now, once] = [now + count, once + before];
      return `${count} (${before})${(isSound ? count > before : count < before) ? '!' : ' '}`.padStart(14);
    });
    console.log((isSound ? `${family}: accused` : family).padEnd(44) + cells.join(''));
  }
  console.log(`all: ${now} (${once})`);
  return now < once;
}

/** What fewer than so many % of a kind have comes of an unusual day or house. */
const FREQUENT = 5;

/** What is said against sound systems, down to the smallest finding. */
export function showFindings(systems) {
  const kinds = Object.keys(SOUND_KINDS).flatMap((kind) =>
    ['TXV', 'Piston'].map((device) => systems.filter((one) => one.kind === kind && one.device === device)),
  );
  const row = (name, shares) => {
    const texts = shares.map((share) => (share ? share.toFixed(0) : '·'));
    const cells = Object.keys(SOUND_KINDS).map((_, place) => texts.slice(2 * place, 2 * place + 2).join(' / '));
    console.log(name.padEnd(44) + cells.map((cell) => cell.padStart(15)).join(''));
  };
  console.log('\nsound systems with a finding, %: those with a valve / with a piston');
  console.log(
    ' '.repeat(44) +
      Object.keys(SOUND_KINDS)
        .map((kind) => kind.padStart(15))
        .join(''),
  );
  const sharesOf = (finding) => kinds.map((own) => percent(own, ({ findings }) => findings.includes(finding)));
  const rows = [...new Set(systems.flatMap(({ findings }) => findings))].map((finding) => [finding, sharesOf(finding)]);
  const most = ([, shares]) => Math.max(...shares);
  for (const one of rows.sort((a, b) => most(b) - most(a))) if (most(one) >= FREQUENT) row(...one);
  row(
    'without any',
    kinds.map((own) => percent(own, ({ findings }) => !findings.length)),
  );
}
