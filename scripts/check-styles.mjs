// Checks the style sheets. Each custom property that is used is set somewhere, and each colour of one theme has its
// counterpart in the other. No area gives a class of a lower one another look everywhere: all sheets are in one page.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const TOKENS = 'ui/browser/theme/tokens.css';

const files = readdirSync(join(root, 'src'), { recursive: true }).filter(file => /\.(css|tsx?)$/.test(file));
const texts = new Map(files.map(file => [file.replaceAll('\\', '/'), readFileSync(join(root, 'src', file), 'utf8')]));
const problems = [];

/** Set in a rule, or by a view with a name that may end in a number. */
const set = new Set();
for (const text of texts.values()) for (const [, name] of text.matchAll(/(--[a-z][\w-]*)(?=\s*:|['"`$])/g)) set.add(name);
const isSet = name => set.has(name) || set.has(name.replace(/\d+$/, ''));

for (const [file, text] of texts) {
    // One with a fallback may be missing, and one whose name is put together can't be looked up.
    for (const [, name] of text.matchAll(/var\((--[\w-]+)\s*\)/g)) if (!isSet(name)) problems.push(`src/${file} uses ${name}, which nobody sets`);
}

const themes = Object.fromEntries(
    ['light', 'dark'].map(theme => {
        const start = texts.get(TOKENS).indexOf(`[data-theme='${theme}'] {`);
        const rule = texts.get(TOKENS).slice(start, texts.get(TOKENS).indexOf('\n}', start));
        return [theme, new Set([...rule.matchAll(/^\s*(--[\w-]+):/gm)].map(([, name]) => name))];
    })
);
const compare = (one, other) => {
    for (const name of themes[one]) if (!themes[other].has(name)) problems.push(`src/${TOKENS}: the ${other} theme has no ${name}`);
};
compare('light', 'dark');
compare('dark', 'light');

const { areas } = JSON.parse(readFileSync(join(root, 'config/rooms.json'), 'utf8'));
const levelOf = file => areas.indexOf(file.split('/')[0]);
const sheets = [...texts].filter(([file]) => file.endsWith('.css')).map(([file, text]) => [file, text.replace(/\/\*[^]*?\*\//g, '')]);
/** The lowest sheet that styles a class. */
const owners = new Map();
for (const [file, text] of sheets) {
    for (const [, name] of text.replace(/\{[^{}]*\}/g, '{}').matchAll(/\.([a-z][\w-]*)/g)) {
        if (!owners.has(name) || levelOf(file) < levelOf(owners.get(name))) owners.set(name, file);
    }
}
for (const [file, text] of sheets) {
    for (const [, name] of text.matchAll(/(?<=^|[,}])\s*\.([a-z][\w-]*)(?=\s*[,{])/g)) {
        if (levelOf(owners.get(name)) < levelOf(file)) problems.push(`src/${file} changes .${name} of src/${owners.get(name)} everywhere`);
    }
}

// The browser files rules under the name of the element that they describe, and tries one without a name on every element.
for (const [file, text] of sheets) {
    for (const [, rule] of text.matchAll(/([^{};]+)\{/g)) {
        let selectors = rule.replace(/\[[^\]]*\]/g, '[]');
        const brackets = /:([\w-]+)\(([^()]*)\)/g;
        while (selectors.search(brackets) >= 0)
            selectors = selectors.replace(brackets, (_, name, inside) => (/^(is|where)$/.test(name) && /[,|]/.test(inside) ? '|' : ''));
        const unfiled = selectors.split(',').some(selector => /(^|[\s>+~])\|[^.#[\s>+~]*$/.test(selector.trim()));
        if (unfiled) problems.push(`src/${file}: write the list in "${rule.trim()}" out, or the rule is tried on every element of the page`);
        // The browser would look for what depends on it whenever an element comes or goes, or gets a style from a view.
        if (/(^|[\s>+~])[a-z*]\w*\s*[+~]/.test(selectors) || rule.includes('[style')) problems.push(`src/${file}: "${rule.trim()}" needs a class for what stands before, or in place of the style`);
    }
}

if (problems.length) {
    console.error(problems.join('\n'));
    process.exit(1);
}
