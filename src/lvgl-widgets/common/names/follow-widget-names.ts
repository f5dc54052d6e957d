/*
 * Keeps the texts that name widgets by identifier in step with renames of widgets and LVGL pages.
 * This takes two passes: the callback notes which widget each text means while the old names still
 * hold, and the function that it returns looks up the identifiers of the same widgets afterwards
 * and writes them.
 */
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { followRenames } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { LVGLActionType } from '../actions/lvgl-action-type.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { LVGLKeyboardWidget } from '../widgets/text-inputs.ts';
import { getLvglIdentifiers } from './lvgl-identifiers.ts';

/*
 * Actions and keyboards name widgets by identifiers. These are made of the names of the widget, of its screen, and of the user widgets
 * around it, so each of them can change many identifiers.
 */

const valueOf = (object: QelObject, name: string) => (object as unknown as Record<string, string | undefined>)[name];

/** The properties of the object that name a widget now. */
function findWidgetNames(object: QelObject): string[] {
    if (object instanceof LVGLKeyboardWidget) return ['textarea'];
    if (!(object instanceof LVGLActionType)) return [];
    // Expressions and assignable properties are left out, so their text isn't taken for an
    // identifier. An action without a definition names nothing.
    const named = object.definition?.properties.filter(({ name, type, isAssignable }) => type.startsWith('widget') && !isAssignable && !isExpression(object, name));
    return (named ?? []).map(({ name }) => name);
}

followRenames(renamed => {
    // Pages of other project types have no such identifiers, so there is nothing to follow.
    if (!(renamed instanceof LVGLWidget) && !(renamed instanceof Page && getProject(renamed).projectTypeTraits.isLVGL)) return undefined;
    const identifiers = getLvglIdentifiers(renamed);
    const places = [...visitObjects(getProject(renamed))].flatMap(object =>
        findWidgetNames(object).flatMap(name => {
            const flow = getFlow(object);
            // An identifier that two widgets share doesn't tell which one is meant, so such a
            // place is left alone, as is one that matches nothing.
            const { widgets = [], identifier } = identifiers.getIdentifierByName(flow, valueOf(object, name) ?? '') ?? {};
            return widgets.length === 1 ? [{ object, name, flow, identifier, widget: widgets[0]! }] : [];
        })
    );
    return () => {
        for (const { object, name, flow, identifier, widget } of places) {
            // The search goes by the widget, as its old identifier may be gone. If the new name
            // collides with another, the shared entry is still found. A widget that has lost its
            // identifier has no entry, and the text stays.
            const now = identifiers.getIdentifiersVisibleFromFlow(flow).find(({ widgets }) => widgets.includes(widget))?.identifier;
            if (now && now !== identifier) getProjectStore(object).updateObject(object, { [name]: now });
        }
    };
});
