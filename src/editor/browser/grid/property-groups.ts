/*
 * Sorts properties into the titled groups that their records name by id, and orders these groups
 * for the object shown. The groups live in one map for the whole module, filled with the built-in
 * ones on import and open to more through registration. It is read anew at each grouping, so a
 * group must be registered before a grid that needs it is drawn.
 */
import { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** A titled part of the property grid. Records name it by its id: `propertyGridGroup`. */
export interface PropertyGroup {
    id: string;
    title: string;
    /** Smaller ones come first; may depend on the first object that is shown. */
    position?: number | ((object: QelObject) => number);
}

const groups = new Map<string, PropertyGroup>();

export function registerPropertyGroup(group: PropertyGroup): void {
    // A second group with the same id replaces the first.
    groups.set(group.id, group);
}

/**
 * Takes the position for each kind of object and picks one when the groups are sorted. Flow, for
 * instance, is at 2 for an action component, before the events at 3, but at 5 for others, after
 * them.
 */
const byKind = (action: number, lvglWidget: number, page: number, other: number) => (object: QelObject) =>
    object instanceof ActionComponent ? action : object instanceof LVGLWidget ? lvglWidget : object instanceof Page ? page : other;

for (const group of [
    { id: 'timeline', title: 'Timeline keyframe', position: -2 },
    { id: 'general', title: 'General', position: byKind(0, 1, 1, 1) },
    { id: 'specific', title: 'Specific', position: byKind(1, 2, 2, 2) },
    { id: 'events', title: 'Events', position: 3 },
    { id: 'flow', title: 'Flow', position: byKind(2, 5, 5, 5) },
    { id: 'layout', title: 'Layout', position: byKind(3, 2, 0, 0) },
    { id: 'geometry', title: 'Position and size', position: byKind(3, 2, 2, 0) },
    { id: 'style', title: 'Style', position: byKind(4, 3, 3, 3) },
    { id: 'lvgl-style', title: 'Style', position: 3 },
    { id: 'lvgl-flags', title: 'Flags', position: 4 },
    { id: 'lvgl-states', title: 'States', position: 4 },
    { id: 'indentation', title: 'Indentation', position: 2 }
])
    registerPropertyGroup(group);

export interface GridGroup {
    /** Absent for properties without a group. */
    group?: PropertyGroup;
    properties: PropertyInfo[];
}

/** The properties by groups, ordered for the object. Those without a group come last. */
export function getPropertyGroups(object: QelObject, properties: readonly PropertyInfo[]): GridGroup[] {
    const found = new Map<string, GridGroup>();
    for (const propertyInfo of properties) {
        const { propertyGridGroup: id = '' } = propertyInfo;
        let entry = found.get(id);
        // An id that isn't registered still gets a group, with the id as its title and no
        // position.
        if (!entry) found.set(id, (entry = { ...(id && { group: groups.get(id) ?? { id, title: id } }), properties: [] }));
        entry.properties.push(propertyInfo);
    }
    const positionOf = ({ group }: GridGroup) => (typeof group?.position === 'function' ? group.position(object) : group?.position);
    // Groups without a position count as Infinity. Two of them give Infinity - Infinity, which is
    // NaN, and `|| 0` makes that a tie. Ties keep the order in which their first properties came.
    return [...found.values()].sort((a, b) => (positionOf(a) ?? Infinity) - (positionOf(b) ?? Infinity) || 0);
}
