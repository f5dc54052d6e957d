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

/** What an object or a list consists of. A page has thousands of components: keys are made only of those that need one. */
interface Parts {
    objects: readonly QelNode[];
    toKey(object: QelNode): string;
}

const elements = (objects: readonly QelNode[]): Parts => ({ objects, toKey: getLastingKey });

function getParts(object: QelNode): Parts {
    const children = getTreeChildren(object);
    const areNamed = !Array.isArray(object) && children.some(child => getParent(child) === object);
    return areNamed ? { objects: children, toKey: child => getKey(child)! } : elements(children);
}

/** The parts with which the tree of a face begins, and its name. Actions have but one. */
function getTree(flow: Flow, face: Face): { name: string; parts: Parts } | undefined {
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

function toTree(parts: Parts, selection: readonly QelNode[]): SavedTree {
    const selected = new Set(selection);
    const around = new Set(selection.flatMap(object => getAncestors(object).slice(0, -1)));
    const save = ({ objects, toKey }: Parts): SavedTree =>
        Object.fromEntries(
            objects
                .filter(object => selected.has(object) || around.has(object))
                .map(object => [toKey(object), { ...(selected.has(object) && { [SELECTED]: true as const }), ...(around.has(object) && save(getParts(object))) }])
        );
    return save(parts);
}

export function recallSelection(flow: Flow, face: Face): readonly QelNode[] {
    const tree = getTree(flow, face);
    const saved = getProjectStore(flow).uiStateStore?.getObjectUIState(flow, 'flow-state');
    if (!tree || !saved) return [];
    // Elements went by their numbers before.
    const find = ({ objects, toKey }: Parts, tree: unknown): QelNode[] =>
        isRecord(tree) && Object.keys(tree).length > 0 ? objects.flatMap((object, index) => findIn(object, tree[toKey(object)] ?? tree[index])) : [];
    const findIn = (object: QelNode, tree: unknown) => (isRecord(tree) ? [...(tree[SELECTED] === true ? [object] : []), ...find(getParts(object), tree)] : []);
    return find(tree.parts, saved[tree.name]);
}
