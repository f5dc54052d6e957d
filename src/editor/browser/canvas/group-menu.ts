/*
 * Sorts the selection into free steps, steps that have a group, and groups, and derives the menu
 * entries from what is there. Free steps give one entry, to join a group or to form one; members
 * or else groups give one to leave or dissolve; several groups can be merged. The entries keep the
 * lists made here, so they act on the selection the menu was built for.
 */
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { ComponentGroup } from '../../../pages/common/flows/component-group.ts';
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { addComponentsToGroup, findGroupForComponent, groupSelectedComponents, mergeGroups, ungroupComponents } from './component-groups.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject } from './flow-tab-state.ts';

/** What the menu offers for steps and their groups; nothing once anything else is selected. */
export function groupItems({ flow, viewState, projectStore }: EditorFlowContext, objects: readonly FlowObject[]): MenuEntry[] {
    const actions = objects.filter(object => object instanceof ActionComponent);
    const groups = objects.filter(object => object instanceof ComponentGroup);
    // An empty selection passes this check, but adds no entries below either.
    if (actions.length + groups.length !== objects.length) return [];
    const free = actions.filter(action => !findGroupForComponent(flow, action));
    const members = actions.filter(action => !free.includes(action));
    const common = members.length ? findGroupForComponent(flow, members[0]) : undefined;
    // Stays undefined when the members are in different groups, and also without members, where
    // every is true but common is undefined.
    const groupOfMembers = members.every(member => findGroupForComponent(flow, member) === common) ? common : undefined;
    // A single selected group goes before the group of the members. With several there is no
    // telling which should take the free steps, so they form a new one.
    const taking = groups.length === 1 ? groups[0] : groups.length ? undefined : groupOfMembers;

    const items: MenuEntry[] = [];
    if (free.length && taking) items.push({ text: 'Add to Group', onClick: () => addComponentsToGroup(taking, free) });
    else if (free.length) items.push({ text: 'Group', onClick: () => viewState.selectObjects([groupSelectedComponents(flow, free)]) });
    // Members come first: with a step and its group selected, only the step's removal is offered.
    if (members.length) items.push({ text: 'Remove from Group', onClick: () => ungroupComponents(flow, members) });
    else if (groups.length) items.push({ text: 'Ungroup All', onClick: () => projectStore.deleteObjects(groups) });
    if (groups.length > 1)
        items.push({
            text: 'Merge Groups',
            onClick: () => {
                mergeGroups(groups);
                // Relies on the merge keeping the first group.
                viewState.selectObjects([groups[0]]);
            }
        });
    return items;
}
