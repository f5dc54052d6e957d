/*
 * Renders an embedded dialog with one enum field to markup and reads from it which option the user
 * would see.
 */
import { createElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { GenericDialog } from './generic-dialog.tsx';

test.each([
    [undefined, 'COM1'],
    ['COM2', 'COM2'],
    ['COM9', '']
])('of a choice whose value is %s, "%s" is shown', (port, shown) => {
    const fields = [{ name: 'port', type: 'enum' as const, enumItems: ['COM1', 'COM2'].map(id => ({ id, label: id })) }];
    const html = renderToStaticMarkup(createElement(GenericDialog, { embedded: true, dialogDefinition: { fields }, values: { port } }));
    const options = [...html.matchAll(/<option([^>]*)>(.*?)<\/option>/g)];
    // With no option marked as selected, a browser shows the first one of a drop-down list.
    expect((options.find(([, attributes]) => attributes!.includes('selected')) ?? options[0]!)[2]).toBe(shown);
});
