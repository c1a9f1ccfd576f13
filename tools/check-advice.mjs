// node tools/check-advice.mjs [word...]: tries the app's advice on simulated systems. One table shows how a guided charge
// ends when it is followed to the letter, the next what the diagnosis names at first sight, another one what is left of
// that without the humidity or the size, one how many houses get each fault named beside how many once did, and the last
// what is said against sound systems, down to the smallest finding. Words choose systems and show each of them: "TXV
// cooling filter".
import { cpus } from 'node:os';
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';
import { cases, faultyHouses, partlyKnown, soundSystems } from './advice/cases.mjs';

const words = process.argv.slice(2);
const nameOf = ({ heats, device, fault, degree, perTon, refrigerant, weather }) =>
  `${heats ? 'heating' : 'cooling'} ${device} ${perTon} ${degree ? 'strong' : 'mild'} ${fault}, ${refrigerant}, ` +
  `${weather.outdoor.toFixed(0)} °F out, ${weather.indoor.toFixed(0)} °F in, ${weather.atmosphere.toFixed(1)} psia`;

/** A part of the work: every so many systems. */
async function work({ part, parts }) {
  const { stopClock } = await import('./advice/clock.mjs');
  const { followGuide } = await import('./advice/technician.mjs');
  const { diagnose, listFindings, nameFaults } = await import('./advice/diagnosis.mjs');
  stopClock();
  const tryOn = (houses, advice) =>
    [...houses]
      .map((house) => ({ name: nameOf(house), ...house }))
      .filter(({ name }, index) => index % parts === part && words.every((word) => name.includes(word)))
      .map((house) => ({ ...house, ...advice(house) }));
  return {
    guided: tryOn(cases(4, [false]), followGuide),
    read: tryOn(cases(12, [false, true]), diagnose),
    partlyKnown: words.length ? [] : tryOn(partlyKnown(12), diagnose),
    // The table compares whole families.
    faulty: words.length ? [] : tryOn(faultyHouses(24), nameFaults),
    sound: words.length ? [] : tryOn(soundSystems(60), listFindings),
  };
}

if (isMainThread) {
  const { showFindings, showGuided, showNamed, showPartlyKnown, showRead } = await import('./advice/tables.mjs');
  const parts = Math.max(cpus().length - 1, 1);
  const start = (part) =>
    new Promise((resolve, reject) => {
      const worker = new Worker(new URL(import.meta.url), { workerData: { part, parts }, argv: words });
      worker.on('message', resolve).on('error', reject);
    });
  const answers = await Promise.all(Array.from({ length: parts }, (_, part) => start(part)));
  const [guided, read, partly, faulty, sound] = ['guided', 'read', 'partlyKnown', 'faulty', 'sound'].map((kind) =>
    answers.flatMap((answer) => answer[kind]),
  );
  if (words.length) {
    const percent = (share) => `${(100 * share).toFixed(0)} %`;
    for (const { name, how, charge, airflow, said } of guided)
      console.log(`${name}: ${how}, charge ${percent(charge)}, air ${percent(airflow)}\n  ${said.join('\n  ')}`);
    for (const { name, named } of read) console.log(`${name}: ${named.join(', ') || 'nothing'}`);
  }
  const isBad = [showGuided(guided), showRead(read)];
  if (!words.length) isBad.push(showPartlyKnown(partly), showNamed(faulty));
  if (!words.length) showFindings(sound);
  process.exitCode = isBad.some(Boolean) ? 1 : 0;
} else parentPort.postMessage(await work(workerData));
