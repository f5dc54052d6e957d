/*
 * Builds the menu entries for the selected widgets and registers the builder when the module
 * loads. Each entry that makes a widget runs an operation of widget-operations.ts and then selects
 * the result; those that need a name or a size first ask for it in a dialog, and a cancelled
 * dialog leaves project and selection as they were. The copied rectangle lives in a module
 * variable, so it outlasts the menu and can be pasted onto another widget.
 */
import { type Values, validators } from '../../../base/common/validators.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { type GenericDialogOptions, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import type { EditingContext, ObjectRect } from '../../../project/common/model/class-info.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import { areAllChildrenOfTheSameParent } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { addBreakpointMenuItems } from '../components/breakpoint-menu.ts';
import {
    createUserWidgetPage,
    putInContainer,
    putInList,
    putInSelect,
    replaceWithUserWidgetPage,
    resizeWidget
} from './widget-operations.ts';
import { getWidget } from '../widgets/widget-parent.ts';
import { provideWidgetMenu, type Widget } from '../widgets/widget.ts';

/** Shared by all projects in the window. */
let copiedRect: ObjectRect | undefined;

/** Puts what can be done with the selected widgets at the front of a menu. */
export function addWidgetMenuItems(
    widget: Widget,
    context: EditingContext,
    objects: QelObject[],
    menuItems: MenuEntry[],
    isEditable: boolean
): void {
    // Comes before the checks below, so these items are offered for read-only and LVGL widgets
    // too.
    addBreakpointMenuItems(widget, menuItems);
    const widgets = objects as Widget[];
    const isAlone = widgets.length === 1;
    // The cast above proves nothing: a selection can hold components that aren't widgets. For
    // those getWidget doesn't answer the object itself, and the menu gets no widget entries.
    const areSiblings = areAllChildrenOfTheSameParent(widgets) && widgets.every(object => getWidget(object) === object);
    if (!isEditable || isLVGLProject(widget) || !areSiblings) return;

    /** The widgets that are made here are classes of areas above. */
    const making = (type: string, text: string, make: () => Widget | Promise<Widget | undefined>): MenuEntry[] => {
        // An empty list disappears when it is spread into the entries, so an unregistered class
        // simply has no entry.
        if (!findClass(type)) return [];
        const onClick = async () => {
            // Await accepts both kinds of make: the plain ones answer at once, the ones with a
            // dialog later, or with undefined after a cancel.
            const made = await make();
            if (made) context.selectObject(made);
        };
        return [{ text, onClick }];
    };
    const entries: MenuEntry[] = [
        ...(isAlone ? making('SelectWidget', 'Put in Select', () => putInSelect(widget)) : []),
        ...making('ContainerWidget', 'Put in Container', () => putInContainer(widgets)),
        ...making('ListWidget', 'Put in List', () => putInList(widgets)),
        ...making('UserWidgetWidget', 'Create User Widget', async () => {
            const name = await askForName(widget, true);
            return name ? createUserWidgetPage(widgets, name) : undefined;
        }),
        ...making('UserWidgetWidget', 'Replace with User Widget', async () => {
            // False leaves out the check for uniqueness, because here the name may be that of a
            // user widget that exists.
            const name = await askForName(widget, false);
            return name ? replaceWithUserWidgetPage(widgets, name) : undefined;
        }),
        ...(isAlone ? [{ text: 'Resize...', onClick: () => void askForSize(widget) }] : []),
        'separator',
        {
            text: 'Copy position and size',
            onClick: () => {
                copiedRect = widget.rect;
            }
        },
        {
            text: 'Paste position and size',
            disabled: !copiedRect,
            // Updates only the widget for which the menu was opened, even when several are
            // selected. The disabled flag above is worked out when the menu is built, so a copy
            // shows up in the next menu.
            onClick: () => getProjectStore(widget).updateObject(widget, { ...copiedRect })
        }
    ];
    // Divides these entries from those already there; with an empty menu it would dangle at the
    // end.
    if (menuItems.length) entries.push('separator');
    // One unshift with all entries keeps their order; adding them one by one would reverse it.
    menuItems.unshift(...entries);
}

provideWidgetMenu(addWidgetMenuItems);

/** Nothing when the user has cancelled. */
async function ask(widget: Widget, dialogDefinition: GenericDialogOptions['dialogDefinition'], values: Values): Promise<Values | undefined> {
    try {
        // The await has to stay inside the try: a returned promise that rejects later would slip
        // past the catch.
        return (await showGenericDialog(getProjectStore(widget), { dialogDefinition, values })).values;
    } catch {
        return undefined;
    }
}

async function askForName(widget: Widget, isNew: boolean): Promise<string | undefined> {
    const unique = validators.unique({}, getProject(widget).pages, 'Page or User Widget with this name already exists');
    const checks = [validators.required, ...(isNew ? [unique] : [])];
    const values = await ask(widget, { title: 'User widget name', fields: [{ name: 'name', type: 'string', validators: checks }] }, {});
    return values?.name;
}

async function askForSize(widget: Widget): Promise<void> {
    // The lower bound of 1 keeps a widget from being resized to nothing, which would also flatten
    // its children to zero.
    const checks = [validators.required, validators.number, validators.rangeInclusive(1)];
    // These names serve twice, as labels of the fields and as keys of the values read below.
    const fields = ['width', 'height'].map(name => ({ name, type: 'number', validators: checks }));
    const values = await ask(widget, { title: 'Resize Widget', fields }, { width: widget.width, height: widget.height });
    if (values) resizeWidget(widget, values.width, values.height);
}
