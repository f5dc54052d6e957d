// `npm start`: does all the set-up that is missing, then starts Brivon. What follows "--" goes to Brivon.
import { buildIfChanged, installPackages } from './setup.mjs';

await installPackages();
await buildIfChanged();
await import('../out/main.cjs');
