// Checks that the fonts have the icons that the code names: of others the page would show the beginning of their names.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import opentype from 'opentype.js';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');

/** The words that a font draws as one glyph. */
function readIcons(name) {
    const bytes = readFileSync(join(root, `node_modules/@fontsource/${name}/files/${name}-latin-400-normal.woff`));
    const font = opentype.parse(new Uint8Array(bytes).buffer);
    const letters = new Map(Array.from('abcdefghijklmnopqrstuvwxyz0123456789_', letter => [font.charToGlyphIndex(letter), letter]));
    return font.substitution.getLigatures('rlig', 'latn').map(({ sub }) => sub.map(glyph => letters.get(glyph)).join(''));
}

const icons = new Set(['material-icons', 'material-icons-outlined'].flatMap(readIcons));
const problems = [];
for (const name of readdirSync(join(root, 'src'), { recursive: true }).sort()) {
    if (!/\.tsx?$/.test(name) || /\.test\./.test(name)) continue;
    for (const [, icon] of readFileSync(join(root, 'src', name), 'utf8').matchAll(/['"]material:(\w+)['"]/g))
        if (!icons.has(icon)) problems.push(`src/${name}: there is no icon "material:${icon}"`);
}
if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
