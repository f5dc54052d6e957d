// Starts the simulated bench instrument. `npm run instrument -- --help` tells what it can do.
import { installPackages, loadSource } from './setup.mjs';

await installPackages();
await loadSource('src/instrument/node/simulator/main.ts');
