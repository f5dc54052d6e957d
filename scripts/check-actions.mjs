// Checks that the code of actions uses no output and no property that its file doesn't declare: a misspelled name would be told only by a run.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const USE = /\b(?:(?:propagateValue|passOn|evalProperty|assignProperty)\(|read(?:Text|Number|Optional)(?:<\w+>)?\(\w+,)\s*'([^'@]+)'/g;

const problems = [];
for (const name of readdirSync(join(root, 'src/actions'), { recursive: true }).sort()) {
    if (!/\.ts$/.test(name) || name.endsWith('.test.ts')) continue;
    const text = readFileSync(join(root, 'src/actions', name), 'utf8');
    const others = text.replace(USE, '');
    for (const [use, property] of text.matchAll(USE))
        if (!others.includes(`'${property}'`) && !others.includes(`declare ${property}`)) problems.push(`src/actions/${name}: nothing here declares "${property}": ${use}`);
}
if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
