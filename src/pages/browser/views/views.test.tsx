/*
 * Renders a single component to static markup and reads from the string which connector marks and
 * which busy sign were drawn. Every case opens a page of its own and can vary the flow context and
 * the default values of the data context. The bare import of register-views.ts is there for its
 * side effects, since views are looked up in a registry that modules fill as they load.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { DataContext } from '../../../flow/common/data-context.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { openPage } from '../../common/testing/open-page.ts';
import '../register-views.ts';
import { ComponentContent } from './component-content.tsx';

/**
 * The fields of the given context are spread last, so a case can replace the flow, the face or the
 * data context set here. The overrides are how a case gives $index a value.
 */
function draw(component: object, context: Partial<FlowContext> = {}, overrides: Record<string, unknown> = {}) {
    const { project, page, find } = openPage({ components: [{ objID: 'a', ...component }] });
    const dataContext = new DataContext(project).createWithDefaultValueOverrides(overrides);
    const flowContext = { flow: page, frontFace: false, dataContext, ...context } as FlowContext;
    return renderToStaticMarkup(<ComponentContent component={find('a')} flowContext={flowContext} width={1} height={1} />);
}

/** The ends for lines that are drawn for a component: inputs, then outputs. */
const drawConnectors = (...described: Parameters<typeof draw>) =>
    Array.from(draw(...described).matchAll(/data-connection-\w+-id="([^"]+)"/g), ([, name]) => name).join(' ');

const widget = { type: 'Plain', customInputs: [{ name: 'x', type: 'any' }], outputWidgetHandle: true };

// With $index 0 the condition "greater than 0" fails and the connectors stay; with 1 it holds and
// they go. The empty object as flow differs from the page that holds the widget, which is enough
// to hide them.
test.each([
    ['of a widget', widget, {}, {}, 'x @widget'],
    ['of the first item of a list', widget, {}, { $index: 0 }, 'x @widget'],
    ['not of the others', widget, {}, { $index: 1 }, ''],
    ['not on the page as its device shows it', widget, { frontFace: true }, {}, ''],
    ['not inside a user widget on another page', widget, { flow: {} as never }, {}, ''],
    ['of an action', { type: 'Probe', catchError: true }, {}, {}, '@seqin @seqout in out @error'],
    ['of one whose class is gone', { type: 'Gone' }, {}, {}, '']
])('connectors are drawn: %s', (_, component, context, overrides, expected) => {
    expect(drawConnectors(component, context, overrides)).toBe(expected);
});

// The step has asyncState true in both runs; only isRunning differs, so state left behind by a
// stopped flow must not show as busy.
test.each([true, false])('a step that waits for something is busy for as long as its flow runs: %s', isRunning => {
    const flowState = { isRunning, getComponentState: () => ({ asyncState: true }) } as unknown as FlowContext['flowState'];
    expect(draw({ type: 'Probe' }, { flowState }).includes('role="status"')).toBe(isRunning);
});
