import { marked } from 'marked';

/** One text: a description, or what is said of a property, an input or an output. */
export interface HelpEntry {
    readonly draft: boolean;
    /** Nothing needs to be said of it: readers don't see it. */
    readonly empty: boolean;
    /** Markdown. */
    readonly raw: string;
}

export type HelpEntries = ReadonlyMap<string, HelpEntry>;

/** What the help file of a component, or of one of their base classes, says. */
export interface HelpFile {
    readonly description?: HelpEntry;
    readonly properties: HelpEntries;
    readonly inputs: HelpEntries;
    readonly outputs: HelpEntries;
    readonly examples?: HelpEntry;
    readonly propertiesEmpty: boolean;
    readonly inputsEmpty: boolean;
    readonly outputsEmpty: boolean;
    readonly lineEndings: '\n' | '\r\n';
    /** Headings that open nothing: what stands under them is not read. */
    readonly unread: readonly string[];
}

const LISTS = { PROPERTIES: 'properties', INPUTS: 'inputs', OUTPUTS: 'outputs' } as const;
const SECTIONS = ['DESCRIPTION', 'PROPERTIES', 'INPUTS', 'OUTPUTS', 'EXAMPLES'] as const;

/** Where the text that follows a heading goes. */
type Take = (raw: string) => void;

/** Reads a help file: "# " opens a section, "## " an entry of a section with several. Any other heading ends the text before it. */
export function parseHelpFile(text: string): HelpFile {
    const entries = { properties: new Map<string, HelpEntry>(), inputs: new Map<string, HelpEntry>(), outputs: new Map<string, HelpEntry>() };
    const texts: { description?: HelpEntry; examples?: HelpEntry } = {};
    const areEmpty = { propertiesEmpty: false, inputsEmpty: false, outputsEmpty: false };
    const unread: string[] = [];

    let list: Map<string, HelpEntry> | undefined;
    let take: Take | undefined;
    let raw = '';

    const openSection = (heading: string): Take | undefined => {
        const section = SECTIONS.find(name => heading.startsWith(name));
        const [draft, empty] = [heading.includes('DRAFT'), heading.includes('EMPTY')];
        list = undefined;
        if (section === 'DESCRIPTION') return raw => void (raw && (texts.description = { draft, empty: false, raw }));
        if (section === 'EXAMPLES') return raw => void ((raw || empty) && (texts.examples = { draft, empty, raw }));
        if (!section) return undefined;
        list = entries[LISTS[section]];
        areEmpty[`${LISTS[section]}Empty`] = empty;
        return () => {};
    };
    const openEntry = (heading: string, list: Map<string, HelpEntry>): Take => {
        const [, name = heading, mark] = /^(.*)\[(DRAFT|EMPTY)\]$/.exec(heading) ?? [];
        return raw => {
            if (raw) list.set(name.trim(), { draft: mark === 'DRAFT', empty: false, raw });
            else if (mark === 'EMPTY') list.set(name.trim(), { draft: false, empty: true, raw: '' });
        };
    };

    for (const token of marked.lexer(text)) {
        if (token.type !== 'heading') {
            // Blank lines after a heading belong to it.
            if (raw || token.type !== 'space') raw += token.raw;
            continue;
        }
        take?.(raw);
        raw = '';
        const heading = (token.text as string).trim();
        take = token.depth === 1 ? openSection(heading) : token.depth === 2 && list ? openEntry(heading, list) : undefined;
        if (!take) unread.push(heading);
    }
    take?.(raw);
    return { ...texts, ...entries, ...areEmpty, unread, lineEndings: /^[^\n]*\r\n/.test(text) ? '\r\n' : '\n' };
}

export const NO_HELP_FILE = parseHelpFile('');
