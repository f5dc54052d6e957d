// Starts the simulated bench instrument. `npm run instrument -- --help` tells what it can do.
import { loadSource } from './setup.mjs';

await loadSource('src/instrument/node/simulator/main.ts');
