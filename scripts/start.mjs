// `npm start`: does all the set-up that is missing, then starts Brivon. What follows "--" goes to Brivon.
import { buildIfChanged, installPackages } from './setup.mjs';

// Without a window it needs no browser.
await installPackages(process.argv.includes('--serve') ? [] : ['chromium']);
await buildIfChanged();
// npm has left the folder in which it was called, and in which files are named.
process.chdir(process.env.INIT_CWD ?? '.');
await import('../out/main.cjs');
