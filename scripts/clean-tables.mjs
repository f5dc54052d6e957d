import { readFileSync } from 'node:fs';

/** Other ways to write markup: a newer version of the library may use them. */
const UNKNOWN = /\.innerHTML\s*[+=](?!=)|\.outerHTML\s*=(?!=)|insertAdjacentHTML|document\.write|createContextualFragment|parseFromString|srcdoc/;

/**
 * What tables show may come from instruments and strangers, and the library takes nearly all of it as markup. In a bundle it writes each
 * piece through `tableMarkup` (`safe-tables.ts`), which cleans it, the attributes that options name through `setTableAttribute`, and can
 * ask no address.
 */
export const safeTables = {
    name: 'safe-tables',
    setup: ({ onLoad }) =>
        onLoad({ filter: /tabulator-tables[\\/]dist[\\/]js[\\/]tabulator_esm\.mjs$/ }, ({ path }) => {
            const contents = readFileSync(path, 'utf8').replaceAll('.innerHTML = ', '.tableMarkup = ').replaceAll('.setAttribute(key, ', '.setTableAttribute(key, ');
            const unknown = UNKNOWN.exec(contents)?.[0];
            if (unknown) return { errors: [{ text: `The library of tables writes markup in a way that isn't cleaned: ${unknown}` }] };
            return { contents: `const fetch = () => Promise.reject(new Error('Tables load nothing by themselves'));\n${contents}` };
        })
};
