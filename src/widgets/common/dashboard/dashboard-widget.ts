import { toStringLiteral } from '../../../flow/common/expression/template-literal.ts';
import type { WidgetEvents } from '../../../pages/common/widgets/widget-events.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';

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

/** Older files hold a plain text where there is an expression now. They may have written characters such as "\\n" as JSON does. */
export function convertOldText(json: JsonObject): void {
    const text: unknown = takeKey(json, 'text');
    if (text !== undefined && text !== null) json.data ??= isJsonText(`"${text}"`) ? `"${text}"` : toStringLiteral(String(text));
}

function isJsonText(text: string): boolean {
    try {
        return typeof JSON.parse(text) === 'string';
    } catch {
        return false;
    }
}
