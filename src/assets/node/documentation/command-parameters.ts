/*
 * Turns the written syntax of a command into typed parameters, with the help of a table from the
 * manual. The syntax is split at its commas, and each parameter is looked up in the table, where
 * the next two cells give its type and range. A discrete type needs an enumeration: one with the
 * same members is reused, otherwise a new one is made from the range. Enumerations and messages
 * build up in the instance over all calls, so later commands share what earlier ones brought.
 * Trouble with a parameter is reported as a message and doesn't stop the reading.
 */
import { camelize, capitalize } from '../../../base/common/text.ts';
import type { DocumentationMessage, DocumentedEnum, DocumentedParameter, KnownEnum } from '../../common/documentation/documentation.ts';
import type { ValueType } from '../../common/scpi/value-types.ts';
import { elementsBelow, type HtmlElement, isCell, parentOf, siblingsAfter, textOf } from './html-tree.ts';
import { getCommandFromSyntax } from './manual-pages.ts';

/** What manuals call the types. */
const TYPES: Readonly<Record<string, string>> = {
    nr1: 'nr1',
    integer: 'nr1',
    nr2: 'nr2',
    nr3: 'nr3',
    real: 'nr3',
    boolean: 'boolean',
    bool: 'boolean',
    'quoted string': 'quoted-string',
    'ascii string': 'quoted-string',
    'data block': 'data-block',
    channellist: 'channel-list'
};

interface TypeAndRange {
    type: string;
    range: string;
}

/** Reads the parameters of commands, and collects the enumerations that they need. */
export class CommandParameters {
    /**
     * Holds only what was made here; the enumerations given to the constructor are not in it.
     */
    readonly newEnums: DocumentedEnum[] = [];
    readonly messages: DocumentationMessage[] = [];
    /** Enumerations by their members. */
    private readonly namesByMembers = new Map<string, string>();
    private readonly names = new Set<string>();
    /**
     * Each table is searched once, however many parameters are looked up in it. The weak keys
     * don't keep a parsed document in memory.
     */
    private readonly tables = new WeakMap<HtmlElement, Map<string, HtmlElement>>();

    constructor(enums: readonly KnownEnum[]) {
        // The members are joined in order, so "A|B" and "B|A" count as different enumerations.
        for (const { name, members } of enums) this.remember(name, members.join('|'));
    }

    /** The parameters of a syntax such as "APPLy <channel>,[<voltage>]"; the table tells their types. */
    read(syntax: string, table: HtmlElement | undefined, file: string): DocumentedParameter[] {
        const written = syntax.trim();
        const command = getCommandFromSyntax(written);
        // A syntax that is nothing but the command has no parameters, and without a table there is
        // nothing to tell their types.
        if (!table || command === written) return [];
        const tell = (message: string, more: object = {}) => void this.messages.push({ file, command, message, ...more });
        const parameters: DocumentedParameter[] = [];
        let areOthersOptional = false;
        // Relies on the command being the beginning of the syntax. From "APPLy
        // <channel>,[<voltage>]" remain " <channel>" and "[<voltage>]"; the second loses its
        // brackets and becomes optional.
        for (const part of written.slice(command.length).split(',')) {
            const { text, isOptional, areNextOptional } = readPart(part, areOthersOptional);
            areOthersOptional = areNextOptional;
            // Skipped only after its brackets have been taken into account, as they may make later
            // parameters optional.
            if (text === '...') continue;
            if (text === undefined || !/^<.*>$/s.test(text)) tell('Invalid params spec', { syntax: written });
            else parameters.push({ name: text.slice(1, -1), type: this.readTypes(text, written, table, tell), isOptional });
        }
        // This "..." was written as "<...>" and is a parameter of its own, unlike the bare one
        // skipped above. It is reported but stays in the result.
        if (parameters.slice(0, -1).some(({ name }) => name === '...')) tell('Type "..." should be at the end');
        const firstOptional = parameters.findIndex(({ isOptional }) => isOptional);
        // Can happen with braces, which are never optional: in "[<a>],{<b>}" the second follows an
        // optional one and is required.
        if (firstOptional >= 0 && parameters.slice(firstOptional).some(({ isOptional }) => !isOptional)) tell('All optional should be at the end');
        return parameters;
    }

    /**
     * The parameter comes with its angle brackets, because that is how the table's cells show it.
     * Several types, as in "nr1|discrete", give several entries.
     */
    private readTypes(parameter: string, syntax: string, table: HtmlElement, tell: (message: string) => void): ValueType[] {
        const name = parameter.slice(1, -1);
        const found = this.getParameterTypeAndRange(parameter, table);
        if (!found) {
            tell(`type or range undefined for parameter "${name}" in "${syntax}"`);
            return [];
        }
        return found.type
            .trim()
            .toLowerCase()
            .split('|')
            .flatMap((word): ValueType[] => {
                // This enumeration has a fixed name and is not added to newEnums.
                if (word === 'channel') return [{ type: 'discrete', enumeration: 'Channel' }];
                if (word === 'discrete') return [{ type: 'discrete', enumeration: this.extractEnumFromRange(name, found.range) }];
                // Object.hasOwn keeps words such as "constructor" from finding what every object
                // inherits.
                if (Object.hasOwn(TYPES, word)) return [{ type: TYPES[word]! }];
                tell(`unknown type "${word}" for parameter "${name}" in "${syntax}"`);
                return [];
            });
    }

    /** They stand in the cells beside the one with the parameter. */
    private getParameterTypeAndRange(parameter: string, table: HtmlElement): TypeAndRange | undefined {
        const cell = this.findCells(table).get(parameter);
        // Both stay undefined if the parameter has no cell, and the range does if only one cell
        // follows. An empty text in a cell is still found.
        const [type, range] = cell ? siblingsAfter(cell) : [];
        return type && range && { type: textOf(type), range: textOf(range) };
    }

    /** The cells of a table by the paragraphs that stand in them. */
    private findCells(table: HtmlElement): Map<string, HtmlElement> {
        let cells = this.tables.get(table);
        if (cells) return cells;
        this.tables.set(table, (cells = new Map()));
        for (const element of elementsBelow(table)) {
            const cell = element.tagName === 'p' ? parentOf(element) : undefined;
            const text = cell && isCell(cell) ? textOf(element).trim() : '';
            // If a text stands in several cells, the first one in the document counts. A cell with
            // several paragraphs can be found by each of them.
            if (text && !cells.has(text)) cells.set(text, cell!);
        }
        return cells;
    }

    /** The enumeration with the words of a range such as "FIXed|LIST (default FIXed)". */
    private extractEnumFromRange(parameter: string, range: string): string {
        // Line breaks are dropped and the blanks around each bar removed, so that "FIXed | LIST"
        // becomes one unbroken run.
        const words = range.replace(/[\r\n]/g, '').split('|').map(word => word.trim()).join('|');
        // In "FIXed|LIST (default FIXed)" the runs are "FIXed|LIST", "default" and "FIXed", and
        // the longest gives the members. Of equally long runs the first wins; a range without
        // letters or digits gives no members.
        const longest = (words.match(/[\p{L}\p{N}|]+/gu) ?? []).reduce((longest, run) => (run.length > longest.length ? run : longest), '');
        const members = longest.split('|').filter(Boolean);
        const known = this.namesByMembers.get(members.join('|'));
        if (known !== undefined) return known;
        const name = this.getUniqueEnumName(capitalize(camelize(parameter)));
        this.newEnums.push({ name, members: members.map(name => ({ name, value: '' })) });
        // From now on a parameter with the same members gets this enumeration, and its name is
        // taken.
        this.remember(name, members.join('|'));
        return name;
    }

    private getUniqueEnumName(base: string): string {
        // If "Mode" is taken, "Mode1" is tried, then "Mode2".
        let name = base;
        for (let number = 1; this.names.has(name); number++) name = base + number;
        return name;
    }

    private remember(name: string, members: string): void {
        this.names.add(name);
        // Among enumerations with the same members the first stays the one that is reused, but all
        // their names count as taken.
        if (!this.namesByMembers.has(members)) this.namesByMembers.set(members, name);
    }
}

/** One parameter without the brackets around it. They say what can be left out: from a closing one on all that follows. */
function readPart(part: string, isOptionalSoFar: boolean): { text: string | undefined; isOptional: boolean; areNextOptional: boolean } {
    let text = part.trim();
    let isOptional = isOptionalSoFar;
    let areNextOptional = isOptionalSoFar;
    // Brackets before the text make this parameter optional, those after it only the following
    // ones. In "<a>[,<b>]" the bracket stands at the end of the first part, so "a" is required and
    // "b" optional.
    while (/^[[\]]/.test(text)) {
        text = text.slice(1).trim();
        isOptional = true;
    }
    while (/[[\]]$/.test(text)) {
        text = text.slice(0, -1).trim();
        areNextOptional = true;
    }
    if (!text.startsWith('{')) return { text, isOptional, areNextOptional };
    // What stands in braces is required even after an optional parameter. Without the closing
    // brace the text is undefined, which read reports as invalid.
    return { text: text.endsWith('}') ? text.slice(1, -1) : undefined, isOptional: false, areNextOptional };
}
