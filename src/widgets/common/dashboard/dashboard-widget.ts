import type { WidgetEvents } from '../../../pages/common/widgets/widget-events.ts';

/** What the records of all widgets for dashboards say. */
export const forDashboards = { enabledInComponentPalette: (projectType: string) => projectType === 'dashboard' };

export const INPUT_GROUP = '!1Input';
export const VISUALISER_GROUP = '!1Visualiser';

/** The event of a widget whose value the user changes. */
export const changeEvent = (structure: string, oldName = 'action'): WidgetEvents => ({
    ON_CHANGE: { code: 1, paramExpressionType: `struct:${structure}`, oldName }
});

/** Properties that other widgets have, and that mean nothing here. */
export const unusedData = { name: 'data' as const, hideInPropertyGrid: true };
