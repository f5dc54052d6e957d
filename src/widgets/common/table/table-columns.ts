/*
 * Turns columns as they are configured, with JSON kept as text, into definitions for the table
 * component. Columns come from two sources: objects that the user edits, and ones generated from
 * the fields of a structure. Both have the shape of ColumnValues, so they can be merged name by
 * name and then go through the same getColumnDefinition. Invalid JSON is reported by the check of
 * the column class and dropped without an error when the definition is made.
 */
import { isRecord } from '../../../base/common/is-record.ts';
import { humanize } from '../../../base/common/text.ts';
import { getEnumFromType } from '../../../flow/common/types/project-value-types.ts';
import { isEnumType } from '../../../flow/common/types/value-type-names.ts';
import type { Structure } from '../../../flow/common/variables/structure.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';

const FORMATTERS = ['buttonCross', 'buttonTick', 'color', 'datetime', 'datetimediff', 'handle', 'html', 'image', 'link', 'lookup'].concat(
    ['money', 'plaintext', 'progress', 'responsiveCollapse', 'rowSelection', 'rownum', 'star', 'textarea', 'tickCross', 'traffic']
);
/**
 * Offered as choices for editor and headerFilter, and also the test for what may reach the
 * component. The default editor 'plaintext' isn't among them, so such a column gets no editor.
 */
const EDITORS = ['date', 'datetime', 'input', 'list', 'number', 'range', 'star', 'textarea', 'tickCross', 'time'];
const HOZ_ALIGNS = ['center', 'left', 'right'];

const JSON_NAMES = ['formatterParams', 'editorParams', 'headerFilterParams', 'advanced'] as const;

/** What a column says, as texts. */
export interface ColumnValues {
    title?: string;
    field?: string;
    hozAlign?: string;
    headerHozAlign?: string;
    formatter?: string;
    formatterParams?: string;
    editor?: string;
    editorParams?: string;
    headerFilter?: string;
    headerFilterParams?: string;
    advanced?: string;
}

/**
 * The sorted list is a copy, so the shared constants keep their order.
 */
const choice = <Name extends string>(name: Name, ids: readonly string[]) => ({ name, type: PropertyType.Enum, enumItems: ids.toSorted().map(id => ({ id })) });
const json = <Name extends string>(name: Name) => ({ name, type: PropertyType.JSON });

export class TabulatorColumn extends QelObject implements ColumnValues {
    declare title?: string;
    declare field?: string;
    declare hozAlign?: string;
    declare headerHozAlign?: string;
    declare formatter?: string;
    declare formatterParams?: string;
    declare editor?: string;
    declare editorParams?: string;
    declare headerFilter?: string;
    declare headerFilterParams?: string;
    declare advanced?: string;

    static override classInfo: ClassInfo<TabulatorColumn> = makeClassInfo({
        properties: [
            { name: 'title', type: PropertyType.MultilineText },
            { name: 'field', type: PropertyType.MultilineText },
            choice('hozAlign', HOZ_ALIGNS),
            choice('headerHozAlign', HOZ_ALIGNS),
            choice('formatter', FORMATTERS),
            json('formatterParams'),
            choice('editor', EDITORS),
            json('editorParams'),
            choice('headerFilter', EDITORS),
            json('headerFilterParams'),
            json('advanced')
        ],
        defaultValue: { hozAlign: 'left', headerHozAlign: 'left', formatter: 'plaintext', editor: 'plaintext' },
        label: ({ field }) => field ?? '',
        listLabel: ({ field }) => field ?? '',
        check: (column, messages) => {
            for (const name of JSON_NAMES) {
                // The try stands inside the loop, so one bad text doesn't hide the messages for
                // the others. Empty texts are valid.
                try {
                    if (column[name]) JSON.parse(column[name]);
                } catch (error) {
                    messages.push(propertyMessage(column, name, `Invalid JSON: ${(error as Error).message}`));
                }
            }
        }
    });
}
registerClass('TabulatorColumn', TabulatorColumn);

/**
 * Taken from the class, so that a property added there is merged by mergeColumns too.
 */
const COLUMN_NAMES = TabulatorColumn.classInfo.properties.map(({ name }) => name as keyof ColumnValues);

/**
 * Gives undefined both for an empty text and for an invalid one. The text 'null' gives null, which
 * callers must expect as well.
 */
function parse(text: string | undefined): unknown {
    try {
        return text ? JSON.parse(text) : undefined;
    } catch {
        return undefined;
    }
}

/** Keys of JSON are texts, but an enumeration has numbers: its list shall know the present value, and give back another one. */
function chooseNumbers(params: unknown): unknown {
    const { values } = (params ?? {}) as { values?: unknown };
    // A key counts as a number only if it comes back unchanged: '0' and '-2' do, '01' and 'a'
    // don't. One key that fails leaves the whole list as it was.
    if (!isRecord(values) || !Object.keys(values).every(key => String(Number(key)) === key)) return params;
    return { ...(params as object), values: Object.entries(values).map(([key, label]) => ({ value: Number(key), label })) };
}

/** The column as the table component takes it. What isn't valid is left out. */
export function getColumnDefinition(column: ColumnValues): Record<string, unknown> {
    const { title, field, hozAlign, headerHozAlign, formatter, editor, headerFilter } = column;
    const params = ['formatterParams', 'editorParams', 'headerFilterParams'] as const;
    // Only the editor of a lookup column has its keys turned to numbers; the parameters of the
    // formatter and of the header filter stay as written.
    const read = (name: (typeof params)[number]) => {
        const value = parse(column[name]);
        return name === 'editorParams' && formatter === 'lookup' ? chooseNumbers(value) : value;
    };
    const isEditor = (name: string | undefined) => name !== undefined && EDITORS.includes(name);
    // Later entries win, so advanced must stay last: {"title": "X"} in it replaces the title
    // above. Parameters without a value get no key at all.
    return {
        title,
        field,
        hozAlign,
        headerHozAlign,
        formatter,
        ...(isEditor(editor) && { editor }),
        ...(isEditor(headerFilter) && { headerFilter }),
        ...Object.fromEntries(params.map(name => [name, read(name)]).filter(([, value]) => value !== undefined)),
        ...(parse(column.advanced) as object | undefined)
    };
}

/** A column for each field. Members of enumerations are shown and chosen by their names. */
export function getColumnsFromStructure(project: Project, structure: Structure): ColumnValues[] {
    return structure.fields.map(({ name, type }) => {
        const column = { title: humanize(name), field: name };
        // Undefined for a type that is no enumeration and for one that isn't found; both are shown
        // as plain text.
        const members = isEnumType(type) ? getEnumFromType(project, type)?.members : undefined;
        if (!members) return { ...column, formatter: 'plaintext' };
        const names = Object.fromEntries(members.map(member => [String(member.value), member.name]));
        const write = (value: unknown) => JSON.stringify(value, undefined, 2);
        // For members Off = 0 and On = 1 both parameters hold {"0": "Off", "1": "On"}. With the
        // lookup formatter, getColumnDefinition later makes numbers of the editor's keys.
        return { ...column, formatter: 'lookup', formatterParams: write(names), editor: 'list', editorParams: write({ values: names }) };
    });
}

/** The columns of a structure, where configured ones say otherwise. */
export function mergeColumns(generated: readonly ColumnValues[], configured: readonly ColumnValues[]): ColumnValues[] {
    // The structure decides which columns there are and in what order. A configured column whose
    // field isn't in it is dropped; of two for the same field the first counts.
    return generated.map(column => {
        const own = configured.find(({ field }) => field === column.field);
        // An empty or missing text doesn't override: a configured title of '' keeps the generated
        // one.
        return { ...column, ...Object.fromEntries(COLUMN_NAMES.flatMap(name => (own?.[name] ? [[name, own[name]]] : []))) };
    });
}
