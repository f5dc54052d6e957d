// The programs that a computer must have besides Node, by the names of Debian's packages.
import { spawnSync } from 'node:child_process';
import { existsSync, readFileSync } from 'node:fs';
import { isAbsolute, join } from 'node:path';

const browsers = JSON.parse(readFileSync(new URL('../src/platform/node/desktop/browsers.json', import.meta.url), 'utf8'));

/** One of them is enough. */
const PROGRAMS = {
    chromium: [...browsers.names, ...browsers.linuxPlaces],
    xvfb: ['Xvfb'],
    'g++': ['g++'],
    make: ['make'],
    python3: ['python3'],
    git: ['git'],
    umockdev: ['umockdev-run']
};

/** Compile the database library where no ready-made one can be downloaded. */
export const COMPILER = ['python3', 'make', 'g++'];

const isThere = program =>
    isAbsolute(program) ? existsSync(program) : (process.env.PATH ?? '').split(':').some(folder => existsSync(join(folder, program)));

/** Other systems have their programs elsewhere: there each command tells what it doesn't find. */
export const findMissing = packages =>
    process.platform === 'linux' ? packages.filter(name => !(name === 'chromium' && process.env.BRIVON_BROWSER) && !PROGRAMS[name].some(isThere)) : [];

const isDebianItself = () => existsSync('/etc/os-release') && /^ID="?debian"?$/m.test(readFileSync('/etc/os-release', 'utf8'));

/** Debian's browser starts without its sandbox only where users may make namespaces, and so in few containers. */
const withSandbox = packages => packages.flatMap(name => (name === 'chromium' && isDebianItself() ? [name, 'chromium-sandbox'] : [name]));

/** "chromium, make and g++" */
const list = names => names.join(', ').replace(/, ([^,]*)$/, ' and $1');

/** Installs programs where that can be done without a question. Answers what the user has to do, if there is anything. */
export function provide(programs) {
    const missing = withSandbox(programs);
    const isDebian = existsSync('/etc/debian_version');
    if (!isDebian) return `Install ${list(missing)}, as your system calls them, and start again.`;
    if (process.getuid() !== 0) return `Install what is missing, and start again:\n\n    sudo apt install ${missing.join(' ')}`;
    console.log(`Installing ${list(missing)} ...`);
    const apt = (...args) => spawnSync('apt-get', args, { stdio: ['ignore', 'ignore', 'inherit'], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }).status === 0;
    return apt('update', '-qq') && apt('install', '-y', '-qq', ...missing) ? undefined : `${list(missing)} could not be installed. The lines above say why.`;
}
