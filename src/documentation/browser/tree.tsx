/*
 * Turns the model's components into nested nodes: project type, section, group and component,
 * where the first and third level depend on the model's switches. `buildTree` works through
 * closures that hand their id down as the start of the ids below, so an id tells the whole path.
 * Each call builds a new tree; what is selected is found by comparing ids with the model's
 * `selectedNode`.
 */
import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { groupBy } from '../../base/common/group-by.ts';
import { getComponentGroupDisplayName } from '../../pages/common/palette/component-palette.ts';
import { CountBadge } from '../../ui/browser/badge/badge.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { DASHBOARD_PROJECT_ICON, LVGL_PROJECT_ICON, QEL_GUI_PROJECT_ICON } from '../../ui/browser/icon/project-icons.tsx';
import type { TreeNode as Node } from '../../ui/browser/tree/tree.tsx';
import type { ComponentInfo } from '../common/component-info.ts';
import { isDev, type Model, type NodeData } from './model.ts';

export interface TreeNode extends Node {
    readonly id: string;
    /**
     * With `this`, a node type that extends this one has children of its own type.
     */
    readonly children: readonly this[];
    /** The root has none. */
    readonly data?: NodeData;
}

/** What the browser lists: components by their types, groups and projects, as the user wants them. */
export function buildTree(model: Model): TreeNode {
    const folder = <Icon icon="material:folder" size={16} />;

    // A node with others below it, always expanded. Its badge counts the components at any depth,
    // not the direct children.
    const branch = (data: NodeData, title: string, icon: ReactElement, children: TreeNode[]): TreeNode => ({
        id: data.id,
        text: title,
        label: (
            <span className="documentation-node" title={title}>
                {icon}
                <span className="row-text">{title}</span>
                <CountBadge count={countComponents(children)} />
            </span>
        ),
        children,
        selected: model.selectedNode?.id === data.id,
        expanded: true,
        data
    });

    // Sorts a copy, as `sort` works in place and the list belongs to the caller.
    const leaves = (parentId: string, components: readonly ComponentInfo[]) =>
        [...components]
            .sort((a, b) => a.name.toLowerCase().localeCompare(b.name.toLowerCase()))
            .map((componentInfo): TreeNode => {
                // The same component can stand under several project types, so its own id isn't
                // enough. Without groups, "lvgl_widgets" and "component_X" give
                // "lvgl_widgetscomponent_X". With other switches the same component gets another
                // id.
                const id = parentId + componentInfo.id;
                // Below a project type the suffix would only repeat it: "Slider (LVGL)" is listed
                // as "Slider".
                const name = model.groupByProjectType ? componentInfo.nameWithoutProjectType : componentInfo.name;
                return {
                    id,
                    text: name,
                    label: <ComponentLabel componentInfo={componentInfo} name={name} searchText={model.searchText} />,
                    children: [],
                    selected: model.selectedNode?.id === id,
                    data: { id, kind: 'component', componentInfo }
                };
            });

    const section = (id: string, title: string, components: readonly ComponentInfo[]): TreeNode => {
        const groups = groupBy(components, ({ group }) => group);
        // Groups are sorted by their keys, not by the names that are displayed.
        const children = model.showGroups
            ? [...groups.keys()].sort().map(key => {
                  // The section's id keeps a group of actions apart from a group of widgets with
                  // the same key.
                  const groupId = `${id}_${key}`;
                  return branch({ id: groupId, kind: 'group' }, getComponentGroupDisplayName(key), folder, leaves(groupId, groups.get(key)!));
              })
            : leaves(id, components);
        return branch({ id, kind: 'section' }, title, folder, children);
    };

    // Sections without components are left out. With an empty prefix their ids are just "actions"
    // and "widgets".
    const sections = (prefix: string, components: readonly ComponentInfo[]) =>
        [
            section(`${prefix}actions`, 'ACTIONS', components.filter(({ type }) => type === 'action')),
            section(`${prefix}widgets`, 'WIDGETS', components.filter(({ type }) => type === 'widget'))
        ].filter(({ children }) => children.length > 0);

    const projectType = (id: string, title: string, icon: ReactElement, components: readonly ComponentInfo[]) =>
        branch({ id, kind: 'project-type' }, title, icon, sections(`${id}_`, components));

    // A component with several of the flags is listed under each of its project types, and one
    // with none of them doesn't appear in this view.
    const children = model.groupByProjectType
        ? [
              projectType('dashboard', 'Dashboard', DASHBOARD_PROJECT_ICON(32), model.dashboardComponents),
              projectType('firmware', 'QEL-GUI', QEL_GUI_PROJECT_ICON(32), model.qelguiComponents),
              projectType('lvgl', 'LVGL', LVGL_PROJECT_ICON(32), model.lvglComponents)
          ].filter(({ children }) => children.length > 0)
        : sections('', model.allComponents);
    return { id: 'root', label: '', children };
}

/**
 * A component counts as one and any other node as the sum of what is below it: a section whose
 * groups hold 2 and 3 components shows 5.
 */
const countComponents = (nodes: readonly TreeNode[]): number =>
    nodes.reduce((count, { data, children }) => count + (data?.kind === 'component' ? 1 : countComponents(children)), 0);

/**
 * The counters are read while this observer renders, and `buildTree` doesn't read them, so new
 * counters redraw the label without building the tree again.
 */
const ComponentLabel = observer(function ComponentLabel({ componentInfo: { icon, docCounters }, name, searchText }: { componentInfo: ComponentInfo; name: string; searchText: string }) {
    // What is missing is the rest: of 10 texts with 6 completed and 1 draft, 3 are missing. A
    // draft also keeps the mark for "Complete" away.
    const { total, drafts, completed } = docCounters;
    return (
        <span className="documentation-node" title={name}>
            <span className="documentation-icon">{icon && <Icon icon={icon} size={16} />}</span>
            <span className="row-text">
                <Found text={name} searchText={searchText} />
            </span>
            {isDev() && (
                <>
                    <CountBadge count={total - completed - drafts} look="danger" title="Texts that are missing" hideZero />
                    <CountBadge count={drafts} look="warning" title="Drafts" hideZero />
                    {completed === total && <Icon icon="material:check_circle" size={20} className="documentation-complete" title="Complete" />}
                </>
            )}
        </span>
    );
});

/** A text in which what the user looks for is marked. */
function Found({ text, searchText }: { text: string; searchText: string }) {
    // An empty search must be sorted out first, as `indexOf` would find it at 0 and an empty mark
    // would be drawn. Only the first occurrence is marked: "ug" in "Gauge" starts at 2 and ends at
    // 4, which gives "Ga", "ug" and "e".
    const start = searchText ? text.toLowerCase().indexOf(searchText.toLowerCase()) : -1;
    if (start < 0) return text;
    const end = start + searchText.length;
    return (
        <>
            {text.slice(0, start)}
            <mark>{text.slice(start, end)}</mark>
            {text.slice(end)}
        </>
    );
}
