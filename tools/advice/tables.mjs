// What came of the simulated systems, as tables.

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
  const isAccused = ({ isWrong }) => isWrong;
  console.log('\nsound systems accused, %, at CFM per ton');
  const isIn = (family) => (one) => familyOf(one) === family;
  for (const family of families) {
    const cells = perTon.map((air) => {
      const own = sound.filter(isIn(family)).filter((one) => one.perTon === air);
      return `${air}: ${percent(own, isAccused).toFixed(0)}`.padEnd(10);
    });
    console.log(family.padEnd(32) + cells.join(''));
  }
  return [...families].some((family) => percent(sound.filter(isIn(family)), isAccused) > 12);
}
