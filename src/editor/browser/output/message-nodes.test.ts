/*
 * Checks that MessageNodes keeps its nodes while search results are added and starts over once the
 * section is cleared. Results are written to a real project store, and the tree is read between
 * the writes as a drawing would do.
 */
import { expect, test } from 'vitest';
import { MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { getChildOfObject } from '../../../project/common/model/value-object.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { TreeNode } from '../../../ui/browser/tree/tree.tsx';
import { MessageNodes } from './message-nodes.ts';

/**
 * A leaf becomes its text, a group an array that starts with its own text: ['General', 'title',
 * 'author'].
 */
const outline = (nodes: readonly TreeNode[]): unknown[] => nodes.map(({ text, children }) => (children.length ? [text, ...outline(children)] : text));

test('the tree follows a search: what was found stays as it is, what is new comes below it, and the next search begins anew', () => {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    const { general, build } = store.project!.settings;
    const find = (object: typeof general | typeof build, name: string) =>
        store.outputSectionsStore.writeAsTree(Section.SEARCH, MessageType.SEARCH_RESULT, name, getChildOfObject(object, name)!);
    const section = store.outputSectionsStore.getSection(Section.SEARCH);
    const nodes = new MessageNodes(section, () => null);

    find(general, 'title');
    // Read before the other results arrive, to have a node to compare with later.
    const [settings] = nodes.read();
    find(general, 'author');
    find(build, 'lvglInclude');
    expect(outline(nodes.read())).toEqual([['Settings', ['General', 'title', 'author'], ['Build', 'lvglInclude']]]);
    // Identity matters here, not equal content: the group made for the first result must have
    // taken in the later ones.
    expect(nodes.read()[0]).toBe(settings);

    section.clear();
    expect(nodes.read()).toEqual([]);
    find(build, 'lvglInclude');
    expect(outline(nodes.read())).toEqual([['Settings', ['Build', 'lvglInclude']]]);
});
