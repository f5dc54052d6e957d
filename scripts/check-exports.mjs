// Names the exports that nothing uses but tests, and the methods that nothing uses at all. Some are there for a contract alone: "@contract" in the
// comment above says so, and keeps others from deleting them.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const EXPORT = /^(?<comment>(?:\/\*\*(?:(?!\*\/)[^])*\*\/\n)?)export (?:async )?(?:function\*?|const|class) (?<name>[\w$]+)/gm;
const METHOD = /^(?<comment>(?: {4}\/\*\*(?:(?!\*\/)[^])*\*\/\n)?) {4}(?:(?:static|async|get|set) )*(?<name>[a-z]\w*)(?:<.*>)?\(.*(?<!=> )\{$/gm;
const IMPORT = /^(?:import|export) (?:type )?(\{[^}]*\}|\* as [\w$]+|[\w$]+(?:, \{[^}]*\})?) from ['"](\.[^'"]+)['"]/gm;
const LATE_IMPORT = /\bimport\(\s*['"](\.[^'"]+)['"]/g;
/** React calls it. */
const OF_REACT = 'getDerivedStateFromError';
const isTest = file => /\.test\.|\/testing\/|^tests\//.test(file);
/** Lists of numbers are whole. */
const isConstant = name => name === name.toUpperCase();

const all = ['src', 'scripts', 'tests']
    .flatMap(folder => readdirSync(join(root, folder), { recursive: true }).map(name => `${folder}/${name.replaceAll('\\', '/')}`))
    .filter(file => /\.(tsx?|mjs)$/.test(file) && !file.endsWith('.d.ts'))
    .map(file => ({ file, text: readFileSync(join(root, file), 'utf8') }));
const program = all.filter(({ file }) => !isTest(file));

/** How often each word stands in the code. */
function countWords(files) {
    const counts = new Map();
    for (const { text } of files) for (const [word] of text.replace(/\/\*\*[^]*?\*\/|\/\/.*/g, '').matchAll(/[\w$]+/g)) counts.set(word, (counts.get(word) ?? 0) + 1);
    return counts;
}

/** What others import of each file. Another thing of the same name is no use of it. */
function collectImports() {
    const imported = new Map();
    for (const { file, text } of program) {
        const add = (path, names) => {
            const target = join(dirname(file), path).replaceAll('\\', '/');
            if (!imported.has(target)) imported.set(target, new Set());
            for (const name of names) imported.get(target).add(name);
        };
        for (const [, clause, path] of text.matchAll(IMPORT)) add(path, clause.startsWith('*') ? countWords([{ text }]).keys() : [...clause.matchAll(/(?:type )?([\w$]+)(?: as [\w$]+)?/g)].map(([, name]) => name));
        // What is loaded late is taken apart somewhere in the file.
        for (const [, path] of text.matchAll(LATE_IMPORT)) add(path, countWords([{ text }]).keys());
    }
    return imported;
}

const problems = [];
/** `prepare` answers for a file how to know whether one of its names is used. */
function check(pattern, prepare) {
    for (const { file, text } of program.filter(({ file }) => file.startsWith('src/'))) {
        const found = [...text.matchAll(pattern)];
        const isNameUsed = found.length ? prepare(file, text) : undefined;
        for (const { groups } of found) {
            const { name, comment } = groups;
            if (isConstant(name) || name === OF_REACT) continue;
            const [isUsed, isMarked] = [isNameUsed(name), comment.includes('@contract')];
            if (!isUsed && !isMarked) problems.push(`${file}: nothing uses "${name}". Delete it, or say "@contract" above it if it belongs to a contract`);
            if (isUsed && isMarked) problems.push(`${file}: "${name}" is used: it needs no "@contract"`);
        }
    }
}
const imported = collectImports();
check(EXPORT, (file, text) => {
    const ownWords = countWords([{ text: text.replace(EXPORT, '') }]);
    return name => imported.get(file)?.has(name) || ownWords.has(name);
});
const words = countWords(all);
check(METHOD, () => name => words.get(name) > 1);
if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
