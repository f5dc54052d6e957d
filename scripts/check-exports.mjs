// Names the exports that nothing uses but tests, and the methods that nothing uses at all. Some are there for a contract alone: "@contract" in the
// comment above says so, and keeps others from deleting them.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const EXPORT = /^(?<comment>(?:\/\*\*(?:(?!\*\/)[^])*\*\/\n)?)export (?:async )?(?:function\*?|const|class) (?<name>[\w$]+)/gm;
const METHOD = /^(?<comment>(?: {4}\/\*\*(?:(?!\*\/)[^])*\*\/\n)?) {4}(?:(?:static|async|get|set) )*(?<name>[a-z]\w*)(?:<.*>)?\(.*(?<!=> )\{$/gm;
/** React calls it. */
const OF_REACT = 'getDerivedStateFromError';
const isTest = file => /\.test\.|\/testing\/|^tests\//.test(file);
/** Lists of numbers are whole. */
const isConstant = name => name === name.toUpperCase();

const all = ['src', 'scripts', 'tests']
    .flatMap(folder => readdirSync(join(root, folder), { recursive: true }).map(name => `${folder}/${name}`))
    .filter(file => /\.(tsx?|mjs)$/.test(file) && !file.endsWith('.d.ts'))
    .map(file => ({ file, text: readFileSync(join(root, file), 'utf8') }));
const program = all.filter(({ file }) => !isTest(file));

/** How often each word stands in the code. */
function countWords(files) {
    const counts = new Map();
    for (const { text } of files) for (const [word] of text.replace(/\/\*\*[^]*?\*\/|\/\/.*/g, '').matchAll(/[\w$]+/g)) counts.set(word, (counts.get(word) ?? 0) + 1);
    return counts;
}

const problems = [];
function check(pattern, counts) {
    for (const { file, text } of program.filter(({ file }) => file.startsWith('src/')))
        for (const { groups } of text.matchAll(pattern)) {
            const { name, comment } = groups;
            if (isConstant(name) || name === OF_REACT) continue;
            const [isUsed, isMarked] = [counts.get(name) > 1, comment.includes('@contract')];
            if (!isUsed && !isMarked) problems.push(`${file}: nothing uses "${name}". Delete it, or say "@contract" above it if it belongs to a contract`);
            if (isUsed && isMarked) problems.push(`${file}: "${name}" is used: it needs no "@contract"`);
        }
}
check(EXPORT, countWords(program));
check(METHOD, countWords(all));
if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
