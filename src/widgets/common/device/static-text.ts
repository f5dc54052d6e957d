/*
 * Holds what widgets with a text share for choosing between `text` and `data`. On load and on
 * conversion to flows a static text is turned into a `data` expression; the check and the label
 * then go by the property that counts in the project at hand. Loading works on raw JSON, the rest
 * on live widgets.
 */
import { getComponentName } from '../../../pages/common/components/component-names.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { TextValue } from '../../../pages/common/drawing/property-values.ts';
import { makeTextPropertyInfo, migrateStaticText, staticTextToExpression } from '../../../pages/common/widgets/widget-properties.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/* In projects without flows a widget may show a text of its own; in others its `data` gives the text. */

export const textProperties = [
    makeDataPropertyInfo('data', { displayName: widget => (hasFlowSupport(widget) ? 'Text' : 'Data') }),
    makeTextPropertyInfo('text', { displayName: 'Static text', disabled: hasFlowSupport })
] as const;

/**
 * No widget exists yet at this point, so flow support is read from the project itself. Without a
 * project nothing is moved.
 */
export function moveStaticText(json: JsonObject, project: Project | undefined): void {
    if (project?.projectTypeTraits.hasFlowSupport) migrateStaticText(json);
}

/** For a project that is about to get flows. */
export function turnTextIntoData(widget: Widget & { text?: string }): void {
    // An existing `data` expression is kept and wins over the text. Otherwise both properties
    // change in a single update, so there is no state in between with both or neither.
    const { text, data } = widget;
    if (text && !data) getProjectStore(widget).updateObject<Widget & { text?: string }>(widget, { data: staticTextToExpression(text), text: undefined });
}

/**
 * With `data` nothing is missing in either sort of project. With just the text "Hi" the result is
 * false in a project without flows and true in one with them.
 */
export const isTextMissing = (widget: Widget & { text?: string }): boolean => !widget.data && (hasFlowSupport(widget) || !widget.text);

/**
 * Takes the first that isn't empty of static text, name and data, passing over the static text
 * where there are flows. If all are empty, `filter` drops the gap and the component name stands
 * alone, without a colon.
 */
export function getStaticTextLabel(widget: Widget & { text?: string; name?: string }): string {
    const { type, text, name, data } = widget;
    return [getComponentName(type), (!hasFlowSupport(widget) && text) || name || data].filter(Boolean).join(': ');
}

/** An expression whose value isn't known is shown itself. */
export const toDrawnText = (value: TextValue): string => (typeof value === 'string' ? value : value.expression);
