/*
 * Checks the shipped help texts against the component classes. The imports without names are there
 * for their side effects, and the model is loaded once before the tests, which then share it and
 * only read from it. The tests look for faults in the texts, for differences after writing them
 * anew, and for the names and connections of some well-known components.
 */
import { beforeAll, expect, test } from 'vitest';
import '../../actions/common/actions-part.ts';
import '../../lvgl-widgets/common/lvgl-widgets-part.ts';
import '../../widgets/common/widgets-part.ts';
import { DocumentedComponents, helpFileOf } from '../common/documented-components.ts';
import { findHelpFaults } from '../common/find-faults.ts';
import { writeBaseHelpFile, writeHelpFile } from '../common/markdown-builder.ts';
import { shippedSources } from './help-folder.ts';

const components = new DocumentedComponents(shippedSources);
beforeAll(() => components.loadModel());

test('every component explains itself', () => {
    // Compared as an object, so a failure shows the files together with their faults.
    expect(Object.fromEntries(findHelpFaults(components))).toEqual({});
});

test('writing a help file anew changes nothing in it', async () => {
    // The texts as they are on disk, under the same keys that helpFileOf and parentInfoMap give.
    const files = await shippedSources.readHelpFiles();
    const written = [
        ...components.allComponentsNoSearchFilter.map(component => [helpFileOf(component), writeHelpFile(component)] as const),
        ...[...components.parentInfoMap].map(([key, parent]) => [key, writeBaseHelpFile(parent)] as const)
    ];
    // The comparison is exact, white space included. A file that doesn't exist gives undefined and
    // fails too; the second argument names the file in the message.
    for (const [file, text] of written) expect(text, file).toBe(files[file]);
});

test('components are described as the editor shows them', () => {
    // Searches by class name, since shown names are what the test is about. An unknown class gives
    // undefined, and reading its name then fails the test.
    const find = (className: string) => components.allComponentsNoSearchFilter.find(({ componentClass }) => componentClass.name === className)!;
    expect(['ButtonDashboardWidget', 'ButtonWidget', 'LVGLButtonWidget', 'InputActionComponent', 'InputEmbeddedWidget', 'LVGLLabelWidget'].map(name => find(name).name)).toEqual(
        ['Button (Dashboard)', 'Button (QEL-GUI)', 'Button (LVGL)', 'Input', 'Input (QEL-GUI)', 'Label']
    );
    const { isDashboardComponent, isQelGuiComponent, isLVGLComponent, inputs, outputs } = find('DelayActionComponent');
    expect([isDashboardComponent, isQelGuiComponent, isLVGLComponent]).toEqual([true, true, true]);
    expect([...inputs, ...outputs].map(({ name }) => name)).toEqual(['seqin', 'seqout']);
    const names = find('LVGLButtonWidget').allProperties.map(({ name }) => name);
    // Further properties and another order are allowed.
    expect(names).toEqual(expect.arrayContaining(['X', 'Click focusable', 'Overflow visible', 'Hovered', 'Event handlers']));
    // Of those that a subclass has under another name, there is one.
    for (const name of ['Left', 'Flags', 'States']) expect(names).not.toContain(name);
});
