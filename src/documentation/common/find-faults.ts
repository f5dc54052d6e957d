/*
 * Compares the help files with the properties, inputs and outputs that the components really have,
 * and lists by file what lacks a finished text and what no reader would see. `findHelpFaults`
 * expects a loaded model with its texts attached, and handles the base classes before the
 * components. `findUnseen` needs no model, only a parsed file and the lists of parts to hold
 * against it.
 */
import type { ComponentInfo } from './component-info.ts';
import { type DocumentedComponents, helpFileOf } from './documented-components.ts';
import type { Documented } from './documented-class.ts';
import { getGeneratedText } from './markdown-builder.ts';
import { type HelpFile, NO_HELP_FILE } from './help-file.ts';

/** What is wrong in a help file, by the file's name. */
export type HelpFaults = Map<string, string[]>;

/** What has no text yet, and texts that nobody would see. */
export function findHelpFaults({ allComponentsNoSearchFilter: components, parentInfoMap }: DocumentedComponents): HelpFaults {
    const faults: HelpFaults = new Map();
    const add = (file: string, markdown: HelpFile, missing: string[], has: Parts) => {
        // An absent file is reported once, instead of once for each text that it lacks. Files
        // without faults get no entry, so an empty map means that nothing was found.
        const found = markdown === NO_HELP_FILE ? ['there is no such file'] : [...missing, ...findUnseen(markdown, has)];
        if (found.length > 0) faults.set(file, found);
    };
    for (const [key, { properties, markdown }] of parentInfoMap) {
        const missing = properties.filter(({ name }) => isUnfinished(markdown.properties.get(name))).map(({ name }) => `no text: property "${name}"`);
        add(key, markdown, missing, { properties, inputs: [], outputs: [] });
    }
    for (const component of components) add(helpFileOf(component), component.markdown, findMissing(component), component);
    return faults;
}

/**
 * An entry marked [EMPTY] counts as finished, since the parser stores it with `draft` false.
 */
const isUnfinished = (entry: { draft: boolean } | undefined) => !entry || entry.draft;

/** Of inherited properties, the file of the base class tells. */
function findMissing(component: ComponentInfo): string[] {
    // The strings are built in the form of `what` in `component.items`, because they are compared
    // with it below. What remains after the loop are the properties that only the base class
    // explains.
    const inherited = new Set(component.allProperties.map(({ name }) => `property "${name}"`));
    for (const { name } of component.properties) inherited.delete(`property "${name}"`);
    const isOutdated = ({ name }: Documented<unknown>) => {
        const text = getGeneratedText(component, name);
        // Both sides are trimmed, so blank lines at the ends make no difference. A missing entry
        // gives undefined and counts as outdated too.
        return text !== undefined && component.getPropertyDescriptionMarkdown(name)?.raw.trim() !== text.trim();
    };
    const isHidden = (['inputs', 'outputs'] as const).filter(list => component.markdown[`${list}Empty`] && component[list].length > 0);
    return [
        ...isHidden.map(list => `the ${list} are marked as [EMPTY], though there are some`),
        ...component.items.filter(({ what, entry }) => isUnfinished(entry) && !inherited.has(what)).map(({ what }) => `no text: ${what}`),
        ...component.properties.filter(isOutdated).map(({ name }) => `"${name}" is made anew by "npm run project -- help-texts"`)
    ];
}

const LISTS = ['properties', 'inputs', 'outputs'] as const;
type Parts = Record<(typeof LISTS)[number], readonly Documented<unknown>[]>;

/** Texts that nobody sees. They would be lost if the file was written anew. */
export function findUnseen(markdown: HelpFile, has: Parts): string[] {
    // Names have to match exactly: an entry "count" is reported if the property is called "Count".
    return [
        ...LISTS.flatMap(list =>
            [...markdown[list].keys()].filter(name => !has[list].some(item => item.name === name)).map(name => `there is no "${name}" among the ${list}`)
        ),
        ...markdown.unread.map(heading => `nobody sees what stands under the heading "${heading}"`)
    ];
}
