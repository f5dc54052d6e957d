import type { WidgetEvents } from '../../../pages/common/widgets/widget-events.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';

/** What the records of all widgets for dashboards say. */
export const forDashboards = { enabledInComponentPalette: (projectType: string) => projectType === 'dashboard' };

export const INPUT_GROUP = '!1Input';
export const VISUALISER_GROUP = '!1Visualiser';

/** The event of a widget whose value the user changes. */
export const changeEvent = (structure: string, oldName = 'action'): WidgetEvents => ({
    ON_CHANGE: { code: 1, paramExpressionType: `struct:${structure}`, oldName }
});

/** The names of a widget whose style stands on an element inside it. */
export const getOuterClassName = ({ type }: Widget): string => `qel-widget ${type}`;
