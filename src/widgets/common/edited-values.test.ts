/*
 * Checks which text a widget shows while its page is edited: values set on the page, defaults of
 * variables, or the expression itself. Each case opens a page with one widget, layers overrides on
 * a data context and compares what `getTextValue` returns. The bare import registers the widget
 * classes, as the page refers to its widget by type name.
 */
import { expect, test } from 'vitest';
import { DataContext } from '../../flow/common/data-context.ts';
import type { FlowContext } from '../../pages/common/components/flow-context.ts';
import { getTextValue } from '../../pages/common/drawing/property-values.ts';
import { openPage } from '../../pages/common/testing/open-page.ts';
import type { TextDashboardWidget } from './dashboard/text.ts';
import './register-widgets.ts';

// An override wins over a default, so `level` gives 15 and not 40. `unit` has none, so alone it
// comes back as an expression, yet beside `level` its default "V" is filled in. `$index` doesn't
// have that effect, even with an override of 0.
test.each([
    ['name', 'on the page'],
    ['level', '15'],
    ['"Level " + level + unit', 'Level 15V'],
    ['"constant"', 'constant'],
    ['unit', { expression: '{unit}' }],
    ['"Row " + $index', { expression: '{"Row " + $index}' }]
])('while a page is edited, its values stand in for variables: %s', (data, expected) => {
    const variable = (name: string, type: string, defaultValue: string) => ({ name, type, defaultValue });
    const globalVariables = [variable('name', 'string', '"first"'), variable('level', 'integer', '40'), variable('unit', 'string', '"V"')];
    const components = [{ type: 'TextDashboardWidget', data }];
    const { project, store: projectStore, page } = openPage({ components }, { globalVariables });
    const dataContext = new DataContext(project).createWithDefaultValueOverrides({ name: 'on the page', level: 15 }).createWithDefaultValueOverrides({ $index: 0 });
    expect(getTextValue({ dataContext, projectStore } as FlowContext, page.components[0] as TextDashboardWidget, 'data')).toEqual(expected);
});
