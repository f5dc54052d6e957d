/*
 * Checks when the text of an action step may scroll. Each case renders a step with `count` copies
 * of one action, whose text repeats a line `rows` times, and looks at how the `pre` element is
 * written.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { ComponentContent } from '../../pages/browser/views/component-content.tsx';
import '../common/register-lvgl-widgets.ts';
import './action-view.tsx';

test.each([
    ['few rows', 20, 1, false],
    ['many things to do', 1, 27, true],
    ['a long text in one of them', 27, 1, true]
])('a step only scrolls what does not fit: %s', (_, rows, count, canScroll) => {
    const action = { action: 'labelSetText', object: 'title', text: 'row\n'.repeat(rows), textType: 'literal' };
    const { page, find } = openPage({ components: [{ objID: 'step', type: 'LVGLActionComponent', actions: Array(count).fill(action) }] }, { projectType: 'lvgl' });
    // Static markup needs no DOM, and the flow is all that this context provides.
    const markup = renderToStaticMarkup(<ComponentContent component={find('step')} flowContext={{ flow: page } as unknown as FlowContext} width={1} height={1} />);
    // The class `short` marks text that does not scroll; without a class it can.
    expect(markup).toContain(canScroll ? '<pre>' : '<pre class="short">');
});
