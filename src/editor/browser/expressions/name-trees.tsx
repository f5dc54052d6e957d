/*
 * Shows the known names as searchable trees and hands the text of a double-clicked one to
 * onInsert. The names are gathered once for an object and then filtered and turned into tree nodes
 * on each render. The search text and the chosen name are shared by the trees, so one name is
 * chosen at a time and its help stands below them.
 */
import { observer } from 'mobx-react-lite';
import { useMemo, useState } from 'react';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { Tree, type TreeNode } from '../../../ui/browser/tree/tree.tsx';
import { getFunctions, getOperations, getSystemNames, getTextResources, getVariables, type KnownName } from './known-names.ts';

interface Props {
    object: QelObject;
    /** Only what can be assigned to. */
    isTarget: boolean;
    onInsert: (text: string) => void;
}

interface NameNode extends TreeNode {
    /**
     * Carries the name along, so that selecting a node gives back the help and the text to insert.
     */
    name: KnownName;
}

/** Everything that an expression can name, one tree for each kind. A double click inserts it. */
export const NameTrees = observer(function NameTrees({ object, isTarget, onInsert }: Props) {
    const [searchText, setSearchText] = useState('');
    // A double click inserts this name and not the node it hit, so selection has to come first. A
    // group has no text and inserts nothing.
    const [chosen, setChosen] = useState<KnownName>();
    const trees = useMemo(() => {
        const project = getProject(object);
        // Operators, constants, functions and texts can't be assigned to, so a target is offered
        // variables alone.
        const others = isTarget ? [] : [getSystemNames(project), getOperations(), getFunctions(project), getTextResources(project)];
        // Empty trees have to go, here and again after the search, because the first name of each
        // provides its key and label.
        return [getVariables(object, isTarget), ...others].filter(({ length }) => length > 0);
    }, [object, isTarget]);
    // Lower case is required by filterNames, which lowers the labels but not the text. The text is
    // also part of the trees' keys, so a changed search mounts them anew.
    const wanted = searchText.trim().toLowerCase();
    const found = trees.map(names => filterNames(names, wanted)).filter(({ length }) => length > 0);
    return (
        <>
            <SearchInput searchText={searchText} onChange={event => setSearchText(event.currentTarget.value)} onClear={() => setSearchText('')} />
            <div className="name-trees">
                {found.map(names => (
                    <Tree<NameNode>
                        key={`${names[0]!.id} ${wanted}`}
                        label={names[0]!.label}
                        showOnlyChildren
                        rowPadding={12}
                        rootNode={{ id: 'all', label: 'All', name: names[0]!, children: makeNodes(names, chosen, wanted !== '') }}
                        selectNode={({ name }) => setChosen(name)}
                        onDoubleClick={() => chosen?.text && onInsert(chosen.text)}
                    />
                ))}
            </div>
            <p className="name-help">{chosen?.help}</p>
        </>
    );
});

/** Groups are open from the start, and everything while something is looked for. */
const makeNodes = (names: readonly KnownName[], chosen: KnownName | undefined, isSearching: boolean): NameNode[] =>
    names.map(name => ({
        id: name.text ?? name.id,
        name,
        text: name.label,
        label: (
            <span className="name-label" title={name.help}>
                {name.label} <small>{name.detail}</small>
            </span>
        ),
        selected: chosen !== undefined && name.text === chosen.text && name.id === chosen.id,
        expanded: isSearching || !name.text,
        children: makeNodes(name.children ?? [], chosen, isSearching)
    }));

/** Names that contain the text, and those around them. */
export function filterNames(names: readonly KnownName[], text: string): readonly KnownName[] {
    // Without a text the same list comes back, not a copy.
    if (!text) return names;
    return names.flatMap(name => {
        const children = filterNames(name.children ?? [], text);
        // Searching poi keeps point but drops its child .x, while searching .x keeps point for the
        // sake of that child. What is kept is a copy, so a chosen name has to be recognised by its
        // text and id, not by identity.
        return children.length || name.label.toLowerCase().includes(text) ? [{ ...name, children }] : [];
    });
}
