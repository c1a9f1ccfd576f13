import { startApp } from './app/start-app';
import sample from './settings.sample.json';

/** Tests run several local clouds side by side and name theirs in the address: `?cloud=http://localhost:4381`. */
const cloudURL = new URLSearchParams(location.search).get('cloud') ?? sample.cloudURL;

startApp({ ...sample, cloudURL, weatherURL: cloudURL, mapsURL: cloudURL }).catch((error: unknown) =>
  console.error(error),
);
