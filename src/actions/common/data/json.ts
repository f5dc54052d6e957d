/*
 * Registers two actions that turn a JSON text into a value and a value into a JSON text, both
 * within the step itself, so the result is passed on before the sequence continues.
 */
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import { readText } from '../outside/read-values.ts';

const look = { icon: 'material:data_object', componentHeaderColor: '#FFDFD3' };

registerActionComponents('Dashboard Specific', [
    {
        ...look,
        name: 'JSONParse',
        properties: [{ name: 'value', type: 'expression', valueType: 'string' }],
        defaults: { value: 'text', customInputs: [{ name: 'text', type: 'string' }], customOutputs: [{ name: 'result', type: 'json' }] },
        // A text that isn't JSON makes `JSON.parse` throw, and then neither the result nor the
        // sequence goes on.
        execute: context => {
            context.propagateValue('result', JSON.parse(readText(context, 'value', 'Invalid value property')));
            context.propagateValueThroughSeqout();
        }
    },
    {
        ...look,
        name: 'JSONStringify',
        properties: [
            { name: 'value', type: 'expression', valueType: 'any' },
            { name: 'indentation', type: 'expression', valueType: 'integer' }
        ],
        defaults: { indentation: '2' },
        outputs: [dataOutput('result', 'string')],
        bodyPropertyName: 'value',
        // A missing value is refused because `JSON.stringify` would give `undefined` for it and
        // not a text. The indentation is handed over as it is: 2 puts each level two spaces
        // further in, 0 or nothing writes all on one line.
        execute: context => {
            const value: unknown = context.evalProperty('value');
            if (value === undefined || value === null) throw new Error('Invalid value property');
            const indentation: unknown = context.evalProperty('indentation');
            context.propagateValue('result', JSON.stringify(value, undefined, indentation as string | number | undefined));
            context.propagateValueThroughSeqout();
        }
    }
]);
