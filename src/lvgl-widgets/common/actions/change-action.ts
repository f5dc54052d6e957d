/*
 * Works out what else must change when an action is edited, and writes that through the project
 * store. `followChange` compares the new values with the action, which must still hold the old
 * ones. It rewrites an enumeration member whose property goes from literal to expression or back,
 * and drops a style value that doesn't suit the newly chosen style property.
 */
import { getEnumMemberNames } from '../../../flow/common/types/project-value-types.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getValueKind } from '../properties/lvgl-expression-property.ts';
import { lvglPropertiesMap } from '../styles/catalog.ts';
import type { ActionPropertyType } from './action-properties.ts';
import type { LVGLActionType } from './lvgl-action-type.ts';

/** What follows from an edit of an action: values that another one has made useless, or that are written in another way now. */
export function followChange(action: LVGLActionType, values: NewValues<LVGLActionType>): void {
    const changed = values as Record<string, unknown>;
    const now = action as unknown as Record<string, unknown>;
    const changes: Record<string, unknown> = {};
    for (const { name, type } of action.definition?.properties ?? []) {
        const kind = changed[`${name}Type`];
        const before = getValueKind(action, name);
        // The kind must really change and come without a new value; a value given in the same edit
        // is left as it is.
        const enumName = kind && kind !== before && !(name in changed) ? findEnumName(action, type) : undefined;
        if (!enumName || !now[name]) continue;
        const text = String(now[name]);
        if (kind === 'expression') changes[name] = `${enumName}.${text}`;
        else if (text.startsWith(`${enumName}.`)) changes[name] = toMember(action, enumName, text.slice(enumName.length + 1));
    }
    if (action.action === 'objStyleSetProperty' && 'property' in changed && !('value' in changed) && !isSameKind(now.property, changed.property)) changes.value = undefined;
    if (Object.keys(changes).length > 0) getProjectStore(action).updateObject(action, changes as NewValues<LVGLActionType>);
}

/** "LV_ANIM_PATH", where a member of it is chosen. */
function findEnumName(action: LVGLActionType, type: ActionPropertyType): string | undefined {
    if (type.startsWith('enum:')) return type.slice('enum:'.length);
    if (type !== 'style-value') return undefined;
    // Cuts the last character off the prefix, so that `LV_X_` gives `LV_X`. A style property
    // without a prefix has no enumeration, and its value isn't rewritten.
    return lvglPropertiesMap.get((action as { property?: string }).property ?? '')?.lvglStyleProp.buildPrefix?.slice(0, -1);
}

/**
 * An expression can name something that is no member: `LV_ANIM_PATH.FOO` becomes `LINEAR`, the
 * first one. An enumeration without members gives an empty text.
 */
function toMember(action: LVGLActionType, enumName: string, member: string): string {
    const members = getEnumMemberNames(getProject(action), `enum:${enumName}`);
    return members.includes(member) ? member : (members[0] ?? '');
}

/** A value of one of the style properties can be one of the other. */
function isSameKind(before: unknown, after: unknown): boolean {
    const [first, second] = [before, after].map(name => lvglPropertiesMap.get(String(name)));
    // A name that isn't in the map makes the answer false, so the value is cleared. From
    // `bg_color` to `border_color` it stays, to `pad_top` it goes.
    return first !== undefined && first.type === second?.type && first.lvglStyleProp.buildPrefix === second.lvglStyleProp.buildPrefix;
}
