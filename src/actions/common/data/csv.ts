/*
 * Registers two actions, one that reads records from a CSV text and one that writes them. Both
 * evaluate their properties at once and leave the long work to `runLater`. The sequence goes on
 * right after that, before `result` is there, so what needs the result has to hang on that output.
 * Both work in parts with pauses between them, so that a large table doesn't block the page.
 */
import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { makePauses } from '../../../base/common/delay.ts';
import type { FieldsType, FlowType } from '../../../flow/common/types/flow-value-types.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { readCsv } from './csv-reader.ts';
import { readNumber, readOptional, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';

const look = { icon: 'material:table_rows', componentHeaderColor: '#FFDFD3' };
const expression = (name: string, valueType: string, more: Partial<PropertyDefinition> = {}): PropertyDefinition => ({ name, type: 'expression', valueType, ...more });
const optional = () => true;

/** The columns where each record becomes a structure; nothing where it becomes a list of texts. */
function getFields(context: ComponentExecution): FieldsType['fields'] | undefined {
    // The type that the user gave the output decides the form of the records. With "json",
    // `readCsv` gets no columns and each record stays a list; with an array of structures the
    // names of the fields become the columns, in their order. Other types fail here, before any
    // reading starts.
    const type = context.getOutputType('result') as FlowType | undefined;
    if (!type) throw new Error('Result output not found');
    if (type.valueType === 'json') return undefined;
    if (type.kind !== 'array') throw new Error('Result output type is not an array or json');
    if (type.elementType.kind !== 'object') throw new Error('Result output value type is not an array of struct');
    return type.elementType.fields;
}

function parse(context: ComponentExecution): void {
    const input = readText(context, 'input', 'Invalid Input property');
    const delimiter = readText(context, 'delimiter', 'Invalid Delimiter property');
    // Both count from 1 and include their record: from 2 to 3 skips a first line with names and
    // gives two records. Left out, they mean the first record and the end of the table.
    const from = readOptional<number>(context, 'from', readNumber, 'Invalid From property');
    const to = readOptional<number>(context, 'to', readNumber, 'Invalid To property');
    const fields = getFields(context);
    runLater(context, async later => {
        // Called for each part that is read and not once for the whole, so this work is spread
        // over the pauses too.
        const prepare = (records: unknown[]) => later.preparePart('result', records) as unknown[];
        later.propagateValue('result', await readCsv(input, { delimiter, fields, from, to, prepare }));
    });
    context.propagateValueThroughSeqout();
}

/** So many records are written at once. */
const PART = 1000;

function stringify(context: ComponentExecution): void {
    const input: unknown = context.evalProperty('input');
    // Only a missing input fails within the step. Whether it is a list of records is looked at
    // later, as that goes through all of them.
    if (input === undefined || input === null) throw new Error('Invalid Input property');
    const delimiter = readText(context, 'delimiter', 'Invalid Delimiter property');
    const header = Boolean(context.evalProperty('header'));
    // `toISOString` throws on an invalid date, so such a date becomes an empty text instead.
    const options = {
        delimiter,
        quoted: Boolean(context.evalProperty('quoted')),
        // As they are read again.
        cast: { boolean: String, date: (date: Date) => (Number.isNaN(date.getTime()) ? '' : date.toISOString()) }
    };
    runLater(context, async later => {
        // Loaded when it is first needed. Within this function the name hides the action's own
        // `stringify`.
        const { stringify } = await import('csv-stringify/browser/esm/sync');
        // An empty list passes, and gives an empty text without a header.
        if (!Array.isArray(input) || input.some(record => typeof record !== 'object' || record === null)) throw new Error('Invalid Input property');
        // The structures of a flow have a class, which the writer wouldn't take for records.
        const records = input.map(record => (Array.isArray(record) ? record : { ...record }));
        // The first record sets the columns for all parts; otherwise each part would find its own,
        // and they might not fit together. If the first has `a` and `b`, a later one with `a` and
        // `c` is written with an empty `b`, and its `c` is left out. Lists need no names.
        const columns = records.length > 0 && !Array.isArray(records[0]) ? Object.keys(records[0]) : undefined;
        const pause = makePauses();
        let text = '';
        for (let start = 0; start < records.length; start += PART) {
            // Only the first part may have the header: 2500 records take three calls, from 0, 1000
            // and 2000. Each part ends with a line end, so the texts can simply be joined.
            text += stringify(records.slice(start, start + PART), { ...options, header: header && start === 0, ...(columns && { columns }) });
            await pause();
        }
        later.propagateValue('result', text);
    });
    context.propagateValueThroughSeqout();
}

/**
 * The defaults are expressions, not values. That is why the delimiter has quotes of its own: `","`
 * is the text with one comma.
 */
const csvActions: ActionComponentDefinition[] = [
    {
        ...look,
        name: 'CSVParse',
        properties: [expression('input', 'string'), expression('delimiter', 'string'), expression('from', 'integer', { optional }), expression('to', 'integer', { optional })],
        defaults: { input: 'text', delimiter: '","', customInputs: [{ name: 'text', type: 'string' }], customOutputs: [{ name: 'result', type: 'any' }] },
        execute: parse
    },
    {
        ...look,
        name: 'CSVStringify',
        properties: [expression('input', 'any'), expression('delimiter', 'string'), expression('header', 'boolean'), expression('quoted', 'boolean')],
        defaults: { input: 'input', delimiter: '","', header: 'true', quoted: 'true', customInputs: [{ name: 'input', type: 'string' }] },
        outputs: [dataOutput('result', 'string')],
        bodyPropertyName: 'input',
        execute: stringify
    }
];
registerActionComponents('Dashboard Specific', csvActions);
