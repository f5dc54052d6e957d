import { stringCompare } from '../../base/common/text.ts';
import type { ProjectTypeEntry } from './project-type-entry.ts';

export const ALL_TEMPLATES = '_allTemplates';
export const STANDARD = '_standard';
export const ZARBO = '_zarbo';
export const TEMPLATES = '_templates';
export const ALL_EXAMPLES = '_allExamples';
export const NEW_EXAMPLES = '_newExamples';

const EXAMPLE_PREFIX = '_example_';

/** What a folder holds, by the id of the folder. */
export type FolderLists = ReadonlyMap<string, readonly ProjectTypeEntry[]>;

/** A folder as the wizard shows it. */
export interface FolderNode {
    id: string;
    label: string;
    /** Absent for what holds only other folders. */
    count?: number;
    children: FolderNode[];
}

type Folder = [id: string, label: string, list?: readonly ProjectTypeEntry[]];

const rootOf = (children: FolderNode[]): FolderNode => ({ id: '_root', label: 'Root', children });

/** A flat list, without what is empty. */
const flatNodes = (folders: readonly Folder[]): FolderNode[] => folders.flatMap(([id, label, list]) => (list?.length ? { id, label, count: list.length, children: [] } : []));

export const templateFolders = (folders: readonly Folder[]): FolderNode => rootOf(flatNodes(folders));

/** Examples by their folders, all of them, and those that are new. */
export function listExamples(examples: readonly ProjectTypeEntry[], isNew: (entry: ProjectTypeEntry) => boolean): FolderLists {
    const lists = new Map<string, ProjectTypeEntry[]>([
        [ALL_EXAMPLES, [...examples]],
        [NEW_EXAMPLES, examples.filter(isNew)]
    ]);
    for (const example of examples) {
        const id = EXAMPLE_PREFIX + example.folder;
        lists.set(id, [...(lists.get(id) ?? []), example]);
    }
    return lists;
}

/** The tree that the folders of the examples form. */
export function exampleFolders(lists: FolderLists): FolderNode {
    const root = rootOf([]);
    const add = (parent: FolderNode, id: string, label: string): FolderNode => {
        const known = parent.children.find(child => child.id === id);
        if (known) return known;
        const count = lists.get(id)?.length;
        const node = { id, label, ...(count !== undefined && { count }), children: [] };
        parent.children.push(node);
        return node;
    };
    for (const { folder = '' } of lists.get(ALL_EXAMPLES) ?? []) {
        let node = root;
        for (const step of folder.split('/')) node = add(node, node === root ? EXAMPLE_PREFIX + step : `${node.id}/${step}`, step);
    }
    sort(root);
    const first = flatNodes([
        [NEW_EXAMPLES, 'New Examples', lists.get(NEW_EXAMPLES)],
        [ALL_EXAMPLES, 'All Examples', lists.get(ALL_EXAMPLES)]
    ]);
    return rootOf([...first, ...root.children]);
}

function sort({ children }: FolderNode): void {
    children.sort((a, b) => stringCompare(a.label, b.label));
    children.forEach(sort);
}

/** Whether a folder stands anywhere in a tree, its root included. */
export const hasFolder = (node: FolderNode, id: string): boolean => node.id === id || node.children.some(child => hasFolder(child, id));
