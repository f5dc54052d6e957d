/*
 * Builds the menu entries beside style properties and carries out what they offer. A style's
 * attributes can be reset, moved into its parent, or made into a new project style. These actions
 * share two helpers, one listing what a style sets itself and one that unsets it, both driven by
 * the `inheritable` flag of the properties. Changes go through the project store inside an undo
 * group, so that the parts of one action belong together.
 */
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { validators } from '../../../base/common/validators.ts';
import { openLink, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { isAnyPropertyModified } from '../../../project/common/model/common-properties.ts';
import { getClass, getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { QelObject, QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { valueOf } from '../../../project/common/model/visit-objects.ts';
import { getProject, isObjectReadOnly } from '../../../project/common/project/project-helpers.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import { isDashboardProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Style } from './style.ts';

/**
 * Decides what the actions below copy and clear. A property without the flag is left alone unless
 * an action names it, as `createNewStyle` does with the CSS and the conditional styles.
 */
const inheritableOf = (style: Style) => getClassInfo(style).properties.filter(({ inheritable }) => inheritable);

/**
 * Needs at least one object: the first stands for all when the store and the project type are
 * looked up. `name` is the property whose menu is open, so the entry works for whichever colour
 * uses it.
 */
export function backgroundColorPropertyMenu(objects: QelObject[], { name }: { name: string }): MenuEntry[] {
    const makeTransparent = () => {
        const { undoManager, updateObject } = getProjectStore(objects[0]!);
        undoManager.inGroup(() => objects.forEach(object => updateObject(object, { [name]: 'transparent' })));
    };
    return [
        { text: 'Transparent', onClick: makeTransparent },
        ...(isDashboardProject(objects[0]!) ? [{ text: 'Help', onClick: () => openLink('https://developer.mozilla.org/docs/Web/CSS/background-color') }] : [])
    ];
}

/** What can be done with the attributes that a style sets itself. */
export function useStylePropertyMenu(objects: QelObject[]): MenuEntry[] {
    const styles = objects as Style[];
    // This also catches an empty list, so a first style surely exists below.
    if (!styles.some(isAnyPropertyModified)) return [];
    const [style] = styles as [Style];
    // Several styles may have different parents, so a parent is only looked for when one style is
    // selected.
    const parent = styles.length === 1 ? style.parentStyle : undefined;
    return [
        { text: 'Reset All Modifications', onClick: () => resetAll(styles) },
        ...(styles.length === 1 ? [{ text: 'Create New Style', onClick: () => void createNewStyle(style) }] : []),
        // What stands in another file would be lost there.
        ...(parent && !isObjectReadOnly(parent) ? [{ text: 'Update Style', onClick: () => moveAttributes(style, parent) }] : [])
    ];
}

/**
 * The names stay in the object with `undefined` as their value; they tell the store which
 * attributes to unset.
 */
const cleared = (style: Style) => Object.fromEntries(inheritableOf(style).map(({ name }) => [name, undefined]));

/**
 * Only `undefined` counts as not set. Values such as 0, `false` or empty text are the style's own
 * and are taken along.
 */
const ownAttributes = (style: Style) =>
    Object.fromEntries(inheritableOf(style).flatMap(info => (valueOf(style, info) === undefined ? [] : [[info.name, valueOf(style, info)]])));

function resetAll(styles: readonly Style[]): void {
    const { undoManager, updateObject } = getProjectStore(styles[0]!);
    undoManager.inGroup(() => styles.forEach(style => updateObject(style, cleared(style))));
}

function moveAttributes(style: Style, parent: Style): void {
    const { undoManager, updateObject } = getProjectStore(style);
    undoManager.inGroup(() => {
        // The parent has to come first: `ownAttributes` reads the style as it is now, and would
        // find nothing once the style is cleared.
        updateObject(parent, ownAttributes(style));
        updateObject(style, cleared(style));
    });
}

/** Makes a project style of what the widget's own style sets. The widget's style then names it. */
async function createNewStyle(style: Style): Promise<void> {
    const store = getProjectStore(style);
    const project = getProject(style);
    // Follows the validators' convention: text is a complaint, `null` means that the name is free.
    const isFree = ({ name }: { name?: string }) => (project.allStyles.some(other => other.name === name) ? 'This field has no unique value.' : null);
    // A dialog that is dismissed rejects its promise. That is turned into `undefined`, and the
    // action ends without a change.
    const answer = await showGenericDialog(store, {
        dialogDefinition: { title: 'New Style', fields: [{ name: 'name', type: 'string', validators: [validators.required, isFree] }] },
        values: {},
        backdrop: 'static'
    }).catch(() => undefined);
    if (!answer) return;
    const { name } = answer.values;
    // Gathered before anything changes, since the update below clears the same values. `useStyle`
    // goes along so that the new style keeps inheriting from the old parent.
    const moved = {
        ...ownAttributes(style),
        useStyle: style.useStyle,
        conditionalStyles: style.conditionalStyles,
        css: style.css,
        dynamicCSS: style.dynamicCSS
    };
    store.undoManager.inGroup(() => {
        store.addObject(partsOf(project).styles as Style[], newObject(store, getClass(style) as QelObjectClass<Style>, { ...moved, name }));
        // The widget's style is left with nothing but the new name. This follows the adding, so
        // the name already has a style behind it. The conditional styles are replaced by a new
        // array; the one handed over isn't emptied.
        store.updateObject(style, { ...cleared(style), conditionalStyles: [], css: undefined, dynamicCSS: undefined, useStyle: name });
    });
}
