/*
 * Takes one definition through both ways of becoming a class: registered as one of our own
 * actions, and made for an extension under a prefixed name. The definition is registered while the
 * module loads, before a test opens a page with a component of type "Request". A fake writer turns
 * the built record into nested arrays, so that its order and nesting can be compared directly.
 */
import { expect, test } from 'vitest';
import { createObject } from '../../../project/common/file/create-object.ts';
import { objectToJS } from '../../../project/common/file/object-writer.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { FlowContext } from '../components/flow-context.ts';
import { openPage } from '../testing/open-page.ts';
import type { ActionComponent } from '../components/action-component.ts';
import type { ActionComponentDefinition } from './action-definition.ts';
import { createActionComponentClass, registerActionComponents } from './define-actions.ts';

/**
 * The callbacks take values by position: method is first, url second. Moving a property in this
 * list changes what they receive and also the order of the record.
 */
const request: ActionComponentDefinition = {
    name: 'Request',
    icon: '<svg fill="#fff"/>',
    properties: [
        { name: 'method', type: 'enum', enumItems: [{ id: 'get' }, { id: 'put' }] },
        { name: 'url', type: 'expression', valueType: 'string' },
        { name: 'body', type: 'expression', valueType: 'string', disabled: ([method]) => method === 'get', optional: ([, url]) => url === '"/"' },
        {
            name: 'headers',
            type: 'list',
            properties: [
                { name: 'key', type: 'expression', valueType: 'string' },
                { name: 'target', type: 'assignable-expression', valueType: 'string' }
            ]
        },
        { name: 'follow', type: 'boolean' }
    ],
    outputs: ([method]) => (method === 'put' ? [{ name: 'stored', type: 'boolean', isSequenceOutput: false, isOptionalOutput: true }] : []),
    bodyPropertyCallback: ([method, url]) => `${method} ${url}`,
    defaults: { method: 'get' },
    migrateProperties: json => {
        // An address moves to url only where no url is stored, so newer data wins over older.
        json.url ??= json.address;
        delete json.address;
    }
};
registerActionComponents('Network', [request]);

/** Notes what would be written, with what stands elsewhere in brackets. */
function recordWrites(component: ActionComponent): unknown[] {
    // The array that is being filled at the moment. The function inside swaps in an empty one,
    // runs the write, puts the result into the outer array and makes that current again, so
    // nesting follows the calls.
    let written: unknown[] = [];
    const inside = (write: () => void) => {
        const outer = written;
        written = [];
        write();
        outer.push(written);
        written = outer;
    };
    const note = (value: unknown) => void written.push(value);
    const writer = {
        writeString: note,
        writeUint32: note,
        writeObjectOffset: inside,
        // A list gets one pair of brackets and each of its elements another, so a header with key
        // "a" and target b is noted as [['"a"'], ['b']].
        writeArray: (items: unknown[], write: (item: unknown) => void) => inside(() => items.forEach(item => inside(() => write(item))))
    };
    const writeExpression = (_writer: unknown, _component: unknown, text: string) => note(text);
    component.buildFlowComponentSpecific({ writeExpression, writeAssignableExpression: writeExpression } as never, writer as never);
    return written;
}

test('an action made of plain data has its properties, connectors, body and record', async () => {
    const headers = [{ key: '"a"', target: 'b' }, { key: '', target: 'b + 1' }];
    const { store, find, check } = openPage({ components: [{ objID: 'a', type: 'Request', x: 7, method: 'put', address: '"/"', headers }] });
    const component = find<ActionComponent>('a');
    // The stored x is read as left, and the address arrives in the body as url, which shows that
    // the migration ran before the values were read.
    expect([component.left, component.getBody({} as FlowContext)]).toEqual([7, 'put "/"']);
    expect(component.outputs.map(({ name }) => name)).toEqual(['@seqout', 'stored']);
    // The url and the body leave no trace here, being expressions. What remains is method, the
    // headers, and 0 for follow, which was never set.
    expect(recordWrites(component)).toEqual([['put'], [[['"a"'], ['b']], [[''], ['b + 1']]], 0]);
    // The messages follow the elements: the target b of the first header, then the empty key and
    // the target "b + 1" of the second. The missing body gives none, because the url "/" makes it
    // optional.
    expect(await check()).toEqual([
        expect.stringMatching(/^Invalid assignable expression: .*'b'/),
        'Invalid expression: Empty expression',
        expect.stringMatching(/^Invalid assignable expression: /)
    ]);
    // The outputs depend on the values, so changing method to get takes the output "stored" away
    // again.
    store.updateObject<ActionComponent & { method: string }>(component as never, { method: 'get' });
    expect(component.outputs.map(({ name }) => name)).toEqual(['@seqout']);
    expect(getClassInfo(component).icon).toBe('data:image/svg+xml;charset=utf-8,%3Csvg%20fill%3D%22%23fff%22%2F%3E');
});

test('an action of an extension is found under its full name, and without the extension nothing of it is lost', () => {
    const { store, find } = openPage({ components: [{ objID: 'a', type: 'tools/Request', method: 'put', headers: [{ key: '1' }] }] });
    const stored = objectToJS(find('a'));
    // No class of this name is known yet, but type, method and headers must still be written back
    // as they were read.
    expect(stored).toMatchObject({ type: 'tools/Request', method: 'put', headers: [{ key: '1' }] });

    const { className, actionComponentClass } = createActionComponentClass(request, 'tools/Request');
    store.importedActionComponentClasses.set(className, actionComponentClass);
    const component = createObject(store, stored, actionComponentClass);
    // The stored data has no url, so the template of the body callback prints "undefined" for it.
    expect([component.constructor.name, component.type, component.getBody({} as FlowContext)]).toEqual(['tools/Request', 'tools/Request', 'put undefined']);
});
