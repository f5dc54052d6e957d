/*
 * Offers the menu through which the values set on a single widget are dropped, moved to the named
 * style it uses, or made into a new style. Both ways of moving them first write the values to a
 * style and then clear them on the widget, within one undo group, so that a single undo brings
 * back both sides.
 */
import { validators } from '../../../base/common/validators.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { findLvglStyle } from '../../../project/common/project/assets.ts';
import { getProject, isObjectReadOnly } from '../../../project/common/project/project-helpers.ts';
import { uniqueValue } from '../../../project/common/project/unique-value.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { LVGLStyle } from './lvgl-style.ts';
import { LVGLStylesDefinition } from './lvgl-styles-definition.ts';

/** What can be done with the style values that a widget sets itself. */
export function localStylesMenu(widgets: readonly LVGLWidget[]): MenuEntry[] {
    const [widget] = widgets;
    // With several widgets selected, or nothing set on the one, there is no menu. The functions
    // below rely on this: they take it that the widget has a definition.
    if (widgets.length !== 1 || !widget?.localStyles.hasModifications) return [];
    const style = findLvglStyle(getProject(widget), widget.useStyle);
    return [
        { text: 'Reset All Modifications', onClick: () => widget.localStyles.resetAllModifications() },
        { text: 'Create New Style', onClick: () => void createNewStyle(widget) },
        // What stands in another file would be lost there.
        ...(style && !isObjectReadOnly(style) ? [{ text: 'Update Style', onClick: () => moveValues(widget, style) }] : [])
    ];
}

/** The widget's values go to its named style, for all widgets that have it. */
function moveValues({ localStyles }: LVGLWidget, { definition: target }: LVGLStyle): void {
    const store = getProjectStore(localStyles);
    store.undoManager.inGroup(() => {
        // Where both set a property, the widget's value wins, so the widget itself looks the same
        // afterwards.
        const definition = LVGLStylesDefinition.combineDefinitions(target.definition, localStyles.definition!);
        store.updateObject<LVGLStylesDefinition>(target, { definition });
        // Comes last, because it empties the definition that the line above has just read.
        localStyles.resetAllModifications();
    });
}

/** Makes a named style of them, inside the one that the widget has had, be it by default: else it would lose that one's look. */
async function createNewStyle(widget: LVGLWidget): Promise<void> {
    const store = getProjectStore(widget);
    const project = getProject(widget);
    const before = widget.styleTemplate;
    // The new style can only go inside one for the same type of widget that can be edited.
    // Otherwise it goes to the project's top list.
    const isInside = before?.forWidgetType === widget.type && !isObjectReadOnly(before);
    const list = isInside ? before.childStyles : project.lvglStyles.styles;
    const nameInfo = LVGLStyle.classInfo.properties.find(({ name }) => name === 'name');
    // The empty object given to `uniqueValue` stands for a style that doesn't exist yet, so no
    // existing style is exempt from the comparison.
    const answer = await showGenericDialog(store, {
        dialogDefinition: { title: 'New Style', fields: [{ name: 'name', type: 'string', validators: [validators.required, uniqueValue({}, list, nameInfo)] }] },
        values: {}
    }).catch(() => undefined);
    // A dialog that was rejected arrives here as undefined, and nothing has been changed so far.
    if (!answer) return;
    const { name } = answer.values;
    store.undoManager.inGroup(() => {
        // Nested twice on purpose: the style's `definition` is an object, whose own `definition`
        // is the map of values.
        const definition = { definition: widget.localStyles.definition };
        store.addObject(list, newObject(store, LVGLStyle, { name, forWidgetType: widget.type, definition } as NewValues<LVGLStyle>));
        // A widget refers to its style by name, so the style is added before the name is set.
        store.updateObject<LVGLWidget>(widget, { useStyle: name });
        widget.localStyles.resetAllModifications();
    });
}
