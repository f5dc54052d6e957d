// Names the exports that nothing uses but tests. Some are there for a contract alone: "@contract" in the comment above says so, and keeps others from
// deleting them.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const EXPORT = /^(?<comment>(?:\/\*\*(?:(?!\*\/)[^])*\*\/\n)?)export (?:async )?(?:function\*?|const|class) (?<name>[\w$]+)/gm;
const isTest = file => /\.test\.|\/testing\//.test(file);
/** Lists of numbers are whole. */
const isConstant = name => name === name.toUpperCase();

const files = ['src', 'scripts']
    .flatMap(folder => readdirSync(join(root, folder), { recursive: true }).map(name => `${folder}/${name}`))
    .filter(file => /\.(tsx?|mjs)$/.test(file) && !file.endsWith('.d.ts') && !isTest(file))
    .map(file => ({ file, text: readFileSync(join(root, file), 'utf8') }));

/** How often each word stands in the code. */
const uses = new Map();
for (const { text } of files) for (const [word] of text.replace(/\/\*\*[^]*?\*\/|\/\/.*/g, '').matchAll(/[\w$]+/g)) uses.set(word, (uses.get(word) ?? 0) + 1);

const problems = [];
for (const { file, text } of files.filter(({ file }) => file.startsWith('src/')))
    for (const { groups } of text.matchAll(EXPORT)) {
        if (isConstant(groups.name)) continue;
        const [isUsed, isMarked] = [uses.get(groups.name) > 1, groups.comment.includes('@contract')];
        if (!isUsed && !isMarked) problems.push(`${file}: nothing uses "${groups.name}". Delete it, or say "@contract" above it if it belongs to a contract`);
        if (isUsed && isMarked) problems.push(`${file}: "${groups.name}" is used: it needs no "@contract"`);
    }
if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
