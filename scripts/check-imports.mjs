// Checks that imports run downwards only: from an area to itself or to one listed before it in config/rooms.json,
// from a room to the rooms it may see, and never in a ring, neither of files nor of folders. Names the modules that nothing uses, and
// refuses what works from the sources only, tables that the main process doesn't load, and what passes by the one place that has to do it.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, normalize, relative, sep } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const { areas, rooms, areasWithRings } = JSON.parse(readFileSync(join(root, 'config/rooms.json'), 'utf8'));
const IMPORT = /^\s*(?:import|export)\s+(type\s)?(?:[^'";]*?\sfrom\s+)?['"](\.[^'"]+)['"]|\bimport\(\s*['"](\.[^'"]+)['"]/gm;
/** What is done in these places alone: elsewhere somebody would forget what they know of systems, or of strangers (docs/architecture.md, "Trust"). */
const OWNERS = [
    {
        sign: /^(?!import type ).*['"](node:)?child_process['"]/m,
        places: ['base/node/programs/'],
        rule: 'programs are started with startProgram or askProgram of src/base/node/programs/, which know the ways of each system'
    },
    { sign: /Program\('git'/, places: ['platform/node/git.ts'], rule: 'git is asked with src/platform/node/git.ts, which runs nothing that a repository names' },
    {
        sign: /<iframe\b|createElement\('iframe'\)/,
        places: ['ui/browser/foreign-page/', 'platform/node/server/gate-page.ts'],
        rule: 'pages of others are shown by ForeignPage of src/ui/browser/foreign-page/, which knows what they may do'
    },
    {
        sign: /\bnew Database\(/,
        places: ['platform/node/database/', 'platform/node/workers/', 'history/node/', 'notebooks/node/'],
        rule: 'database files are opened with withDatabaseFile of src/platform/node/database/, which looks at them before SQLite does'
    },
    { sign: /'yauzl'/, places: ['base/node/zip-reader.ts'], rule: 'archives are read with src/base/node/zip-reader.ts, which refuses those that harm' },
    {
        sign: /\bfetchBytes\b/,
        places: ['base/node/fetch-url.ts', 'project/node/own-network.ts'],
        rule: 'what a project names in the web is fetched by src/project/node/own-network.ts, which asks before it reaches a device nearby'
    }
];
/** A line that loads a package late. */
const LATE_PACKAGE = /^.*\bawait import\('(?!\.|node:)([^']+)'\).*$/gm;

const problems = [];
const graph = new Map();
/** Every module that another one names, however: late imports and programs of the build too. */
const named = new Set();
/** The folders of the areas, and the files beside them, each with the imports that lead to others. */
const folders = new Map();
/** The files that declare tables. */
const tables = [];

for (const file of readdirSync(join(root, 'src'), { recursive: true }).map(name => name.split(sep).join('/')).sort()) {
    if (!isFile(file) || file.endsWith('.d.ts')) continue;
    graph.set(file, importsOf(file));
}
noteNames('tests');
noteNames('scripts');
for (const ring of findRings(graph)) problems.push(`These files import each other in a ring: ${ring.join(' -> ')}`);
checkFolders();
checkTables();

if (problems.length) {
    console.error(problems.join('\n'));
    console.error(`${problems.length} import ${problems.length === 1 ? 'rule is' : 'rules are'} broken. docs/architecture.md explains the rooms.`);
    process.exit(1);
}
console.log(`Imports: ${graph.size} files follow the rules.`);
const unused = [...graph.keys()].filter(file => !named.has(file) && !isTest(file));
if (unused.length) console.log(`Nothing uses these modules yet: ${unused.join(', ')}`);

function noteNames(folder) {
    for (const name of readdirSync(join(root, folder), { recursive: true })) {
        if (!/\.(mjs|ts)$/.test(name)) continue;
        for (const [, path] of readFileSync(join(root, folder, name), 'utf8').matchAll(/['"](?:(?:\.\.\/)+)?src\/([^'"]+)['"]/g)) named.add(path);
    }
}

function isTest(file) {
    return /\.test\.tsx?$/.test(file) || file.includes('/testing/');
}

/** The files that this one loads when it loads; types and late imports are checked for direction but make no ring. */
function importsOf(file) {
    const from = placeOf(file);
    if (!areas.includes(from.area)) problems.push(`src/${file}: the area "${from.area}" is not listed in config/rooms.json`);
    else if (!rooms[from.room]) problems.push(`src/${file}: a source file lives in ${Object.keys(rooms).join('/, ')}/ of its area`);
    const loaded = [];
    const text = readFileSync(join(root, 'src', file), 'utf8');
    if (!isTest(file) && /\bconstructor\.name\b/.test(text)) problems.push(`src/${file}: classes have other names in the built application; getClassName tells the registered one`);
    if (!isTest(file) && /= createStore\(/.test(text)) tables.push(file);
    if (!isTest(file)) for (const { sign, places, rule } of OWNERS) if (sign.test(text) && !places.some(place => file.startsWith(place))) problems.push(`src/${file}: ${rule}`);
    for (const [line, name] of text.matchAll(LATE_PACKAGE))
        if (!line.includes('.default') && !isModule(name))
            problems.push(`src/${file}: "${name}" is a CommonJS package, of which a late import brings only "default" once it is built`);
    for (const [, isType, early, late] of text.matchAll(IMPORT)) {
        const target = normalize(join(dirname(file), early ?? late)).split(sep).join('/');
        if (target.startsWith('..')) continue;
        named.add(target);
        checkDirection(file, from, target, placeOf(target));
        if (from.area === placeOf(target).area && !isTest(file) && !file.endsWith('.gallery.tsx')) noteFolders(file, target);
        if (early && !isType) loaded.push(target);
    }
    return loaded;
}

function isModule(packageName) {
    const file = fileURLToPath(import.meta.resolve(packageName));
    if (/\.[cm]js$/.test(file)) return file.endsWith('.mjs');
    let folder = dirname(file);
    while (!existsSync(join(folder, 'package.json'))) folder = dirname(folder);
    return JSON.parse(readFileSync(join(folder, 'package.json'), 'utf8')).type === 'module';
}

function checkDirection(file, from, target, to) {
    if (areas.indexOf(to.area) > areas.indexOf(from.area))
        problems.push(`src/${file} imports src/${target}: "${from.area}" stands below "${to.area}"`);
    if (!isTest(file) && rooms[from.room] && !rooms[from.room].includes(to.room))
        problems.push(`src/${file} imports src/${target}: "${from.room}" code can't use "${to.room}" code`);
}

function noteFolders(file, target) {
    const [from, to] = [file, target].map(path => path.split('/').slice(0, 3).join('/'));
    if (from === to) return;
    if (!folders.has(from)) folders.set(from, new Map());
    const imports = folders.get(from);
    imports.set(to, [...(imports.get(to) ?? []), `src/${file} imports src/${target}`]);
}

/** Folders of an area never know each other in a ring, types included; files in one folder may. */
function checkFolders() {
    const rings = findRings(new Map([...folders].map(([folder, imports]) => [folder, [...imports.keys()]]))).filter(ring => !ring.every(isFile));
    const broken = new Set();
    for (const ring of rings.filter(([folder]) => !areasWithRings.includes(placeOf(folder).area))) {
        const steps = ring.slice(1).map((to, index) => folders.get(ring[index]).get(to));
        broken.add(steps.reduce((fewest, step) => (step.length < fewest.length ? step : fewest)).join(', '));
    }
    for (const imports of broken) problems.push(`${imports}: these folders then know each other in a ring`);
    for (const area of areasWithRings.filter(area => !rings.some(([folder]) => placeOf(folder).area === area)))
        problems.push(`The folders of "${area}" know each other in no ring any more: take it from "areasWithRings" in config/rooms.json`);
}

/** When the database opens, it gets the tables that are declared by then. Workers read and remove their rows. */
function checkTables() {
    for (const program of ['main/node/start-application.ts', 'main/node/worker.ts']) {
        const loaded = new Set([program]);
        for (const file of loaded) for (const next of graph.get(file) ?? []) loaded.add(next);
        for (const file of tables.filter(table => !loaded.has(table)))
            problems.push(`src/${file} declares a table that src/${program} doesn't load, not even through others (docs/data.md)`);
    }
}

function isFile(path) {
    return /\.tsx?$/.test(path);
}

function placeOf(file) {
    const [area, room] = relative('.', file).split(sep);
    return { area, room };
}

function findRings(graph) {
    const rings = [];
    const done = new Set();
    const path = [];
    const visit = file => {
        if (done.has(file) || !graph.has(file)) return;
        const start = path.indexOf(file);
        if (start >= 0) {
            rings.push([...path.slice(start), file]);
            return;
        }
        path.push(file);
        for (const next of graph.get(file)) visit(next);
        path.pop();
        done.add(file);
    };
    for (const file of graph.keys()) visit(file);
    return rings;
}
