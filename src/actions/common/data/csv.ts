import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { readNumber, readOptional, readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';

const look = { icon: 'material:table_rows', componentHeaderColor: '#FFDFD3' };
const expression = (name: string, valueType: string, more: Partial<PropertyDefinition> = {}): PropertyDefinition => ({ name, type: 'expression', valueType, ...more });
const optional = () => true;

/** The names of the columns where each record becomes a structure; nothing where it becomes a list of texts. */
function getColumns(context: ComponentExecution): string[] | undefined {
    const type = context.getOutputType('result') as { kind: string; valueType: string; elementType?: { kind: string; fields?: { name: string }[] } } | undefined;
    if (!type) throw new Error('Result output not found');
    if (type.valueType === 'json') return undefined;
    if (type.kind !== 'array') throw new Error('Result output type is not an array or json');
    if (type.elementType?.kind !== 'object') throw new Error('Result output value type is not an array of struct');
    return type.elementType.fields!.map(({ name }) => name);
}

function parse(context: ComponentExecution): void {
    const input = readText(context, 'input', 'Invalid Input property');
    const delimiter = readText(context, 'delimiter', 'Invalid Delimiter property');
    const from = readOptional<number>(context, 'from', readNumber, 'Invalid From property');
    const to = readOptional<number>(context, 'to', readNumber, 'Invalid To property');
    const columns = getColumns(context);
    runLater(context, async later => {
        const { parse } = await import('csv-parse/browser/esm/sync');
        const records = parse(input, {
            delimiter,
            ...(columns && { columns }),
            ...(from !== undefined && { from }),
            ...(to !== undefined && { to }),
            // Files from elsewhere mix line ends, and leave out what is empty.
            record_delimiter: ['\r\n', '\n', '\r'],
            relax_column_count: true,
            bom: true
        });
        later.propagateValue('result', records);
    });
    context.propagateValueThroughSeqout();
}

/** The structures of a flow have a class, which the writer wouldn't take for records. */
const toRecords = (input: unknown) => (Array.isArray(input) ? input.map(record => (Array.isArray(record) ? record : { ...record })) : input);

function stringify(context: ComponentExecution): void {
    const input: unknown = context.evalProperty('input');
    if (input === undefined || input === null) throw new Error('Invalid Input property');
    const delimiter = readText(context, 'delimiter', 'Invalid Delimiter property');
    const options = { delimiter, header: Boolean(context.evalProperty('header')), quoted: Boolean(context.evalProperty('quoted')) };
    runLater(context, async later => {
        const { stringify } = await import('csv-stringify/browser/esm/sync');
        later.propagateValue('result', stringify(toRecords(input) as object[], options));
    });
    context.propagateValueThroughSeqout();
}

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
