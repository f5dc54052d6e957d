/*
 * Compiles expressions and asks for styles in small projects made in memory, to pin down what the
 * results of a build depend on: where a name is used, which of two styles with one id comes first,
 * and what was asked for before. The imports without names are needed for their side effects,
 * which register actions, pages and widgets.
 */
import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import {
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR as GLOBAL,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT as INPUT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR as LOCAL,
    INSTRUCTION_TYPE_MASK
} from '../../../flow/common/expression/instructions.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { buildGuiStylesEnum } from '../code/resource-enums.ts';
import { Assets } from './asset-collector.ts';
import { reportUnusedAssets } from './unused-assets.ts';

test('one text means in each place what its names are there', () => {
    const log = (...inputs: string[]) => ({ type: 'Log', value: 'x', customInputs: inputs.map(name => ({ name, type: 'any' })) });
    const variable = { name: 'x', type: 'integer', defaultValue: '0' };
    const project = openProject({
        globalVariables: [variable],
        userPages: [
            { name: 'First', ...describeFlow({ a: log(), b: log('x'), c: log('y') }) },
            { name: 'Second', ...describeFlow({ d: log(), e: log('x') }, [], [variable]) },
            { name: 'Third', ...describeFlow({ f: log() }) }
        ]
    });
    const assets = new Assets(project, 'buildAssets');
    // Only the kind of the first word is compared. One Assets compiles the same text for all
    // components in turn, so words remembered from First must not answer in Second, where a local
    // variable has the name. An input goes before both: "e" gives INPUT despite that variable.
    const kinds = (project.userPages as Page[]).map(({ components }) => components.map(component => assets.compile(component, 'x', false)[0]! & INSTRUCTION_TYPE_MASK));
    expect(kinds).toEqual([[GLOBAL, INPUT, GLOBAL], [LOCAL, INPUT], [GLOBAL]]);
});

test('of two styles with one id the first is called by it, and widgets have the one that they name', () => {
    const styles = [
        { name: 'first', id: 1, opacity: 1 },
        { name: 'second', id: 1, opacity: 2 }
    ];
    const widget = (useStyle: string) => ({ type: 'RectangleWidget', style: { useStyle } });
    const project = openProject({ styles, projectType: 'firmware', userPages: [{ name: 'Main', ...describeFlow({ a: widget('first'), b: widget('second') }) }] });
    const assets = new Assets(project, 'buildFiles');
    const [{ components }] = project.userPages as [Page];
    // Indexes count from 1, hence the subtraction. AssetLists gives the place of an id to the
    // first style that has it and leaves out the other, which joins the list only when its widget
    // asks for it.
    expect(components.map(component => assets.lists.styles[assets.getStyleIndex(component, 'style') - 1]!.name)).toEqual(['first', 'second']);
    // The brace right after this entry shows that no constant follows for the second style, though
    // it is in the list by now.
    expect(buildGuiStylesEnum(assets)).toContain('STYLE_ID_FIRST = 1\n}');
});

test('styles that a device would not miss are told; those that others inherit from are used', () => {
    const styles = [{ name: 'outer', childStyles: [{ name: 'inner' }] }, { name: 'idle' }];
    const components = describeFlow({ a: { type: 'RectangleWidget', style: { useStyle: 'inner' } } });
    const project = openProject({ styles, projectType: 'firmware', userPages: [{ name: 'Main', ...components }] });
    const assets = new Assets(project, 'buildFiles');
    // Asking for the index is what makes "inner" used, so this has to come before the report.
    assets.getStyleIndex((project.userPages as Page[])[0]!.components[0]!, 'style');
    reportUnusedAssets(assets);
    expect(getOutput(project).map(({ text }) => text)).toEqual(['Unused style: idle']);
});

test('what has no name yet can not be meant by any', () => {
    const nameless = { type: 'integer', defaultValue: '0' };
    const log = { type: 'Log', value: '1 + 1', customInputs: [{ type: 'any' }] };
    const project = openProject({ userPages: [{ name: 'Main', ...describeFlow({ log }, [], [nameless]) }] });
    const [component] = (project.userPages as Page[])[0]!.components;
    // A failed compilation leaves a single word, the end instruction. More than one therefore
    // means that the nameless input and variable did not disturb the search for names.
    expect(new Assets(project, 'buildAssets').compile(component!, '1 + 1', false).length).toBeGreaterThan(1);
});
