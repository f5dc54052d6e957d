import { isRecord } from '../../../../base/common/is-record.ts';
import type { Flow } from '../../../../pages/common/flows/flow.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import { getAncestors, getKey, getParent, type QelNode } from '../../../../project/common/model/object-tree.ts';
import { getLastingKey } from '../../../../project/common/project/lasting-keys.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { getTreeChildren } from '../../trees/tree-rows.ts';

/*
 * What is selected in a flow is stored as a tree: "$selected" marks an object, and every other key leads to one of its parts, by name or by
 * its lasting key. A page has one tree for its front, where only widgets count, and one for its back.
 */

/** The sides of a page: what its device shows, and the flow with it. */
export type Face = 'front' | 'back';

const SELECTED = '$selected';

interface SavedTree {
    [key: string]: SavedTree | true;
}

/** Parts of a list went by their numbers before. */
type Part = readonly [key: string, object: QelNode, oldKey?: string];

const elements = (objects: readonly QelNode[]): Part[] => objects.map((object, index) => [getLastingKey(object), object, String(index)]);

function getParts(object: QelNode): Part[] {
    const children = getTreeChildren(object);
    const areNamed = !Array.isArray(object) && children.some(child => getParent(child) === object);
    return areNamed ? children.map(child => [getKey(child)!, child]) : elements(children);
}

/** The parts with which the tree of a face begins, and its name. Actions have but one. */
function getTree(flow: Flow, face: Face): { name: string; parts: Part[] } | undefined {
    if (!(flow instanceof Page)) return face === 'back' ? { name: 'selection', parts: getParts(flow) } : undefined;
    const { components, connectionLines, componentGroups } = flow;
    if (face === 'front') return { name: 'selectionFront', parts: elements(components.filter(component => component instanceof Widget)) };
    return { name: 'selectionBack', parts: elements([...components, ...connectionLines, ...componentGroups]) };
}

export function rememberSelection(flow: Flow, selections: Record<Face, readonly QelNode[]>): void {
    const trees = (['front', 'back'] as const).flatMap(face => {
        const tree = getTree(flow, face);
        return tree ? [[tree.name, toTree(tree.parts, selections[face])]] : [];
    });
    getProjectStore(flow).uiStateStore?.updateObjectUIState(flow, 'flow-state', Object.fromEntries(trees));
}

function toTree(parts: readonly Part[], objects: readonly QelNode[]): SavedTree {
    const selected = new Set(objects);
    const around = new Set(objects.flatMap(object => getAncestors(object).slice(0, -1)));
    const save = (parts: readonly Part[]): SavedTree =>
        Object.fromEntries(
            parts
                .filter(([, object]) => selected.has(object) || around.has(object))
                .map(([key, object]) => [key, { ...(selected.has(object) && { [SELECTED]: true as const }), ...(around.has(object) && save(getParts(object))) }])
        );
    return save(parts);
}

export function recallSelection(flow: Flow, face: Face): readonly QelNode[] {
    const tree = getTree(flow, face);
    const saved = getProjectStore(flow).uiStateStore?.getObjectUIState(flow, 'flow-state');
    if (!tree || !saved) return [];
    const find = (parts: readonly Part[], tree: unknown): QelNode[] => (isRecord(tree) ? parts.flatMap(([key, object, oldKey = key]) => findIn(object, tree[key] ?? tree[oldKey])) : []);
    const findIn = (object: QelNode, tree: unknown) => (isRecord(tree) ? [...(tree[SELECTED] === true ? [object] : []), ...find(getParts(object), tree)] : []);
    return find(tree.parts, saved[tree.name]);
}
