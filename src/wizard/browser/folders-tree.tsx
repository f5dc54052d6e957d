/*
 * Draws the wizard's folders as a tree and passes the choice of one back to the model. The nodes
 * are built anew from the model whenever this renders, so the selection lives in the model alone.
 */
import { observer } from 'mobx-react-lite';
import { AttentionMark, CountBadge } from '../../ui/browser/badge/badge.tsx';
import { Tree, type TreeNode } from '../../ui/browser/tree/tree.tsx';
import { type FolderNode, NEW_EXAMPLES } from './folders.ts';
import type { WizardModel } from './wizard-model.ts';

/** A folder's name and how much it holds. */
const Count = ({ id, label, count }: FolderNode) => (
    <span className="wizard-folder">
        <span>{label}</span> {id === NEW_EXAMPLES && <AttentionMark />}
        {count !== undefined && <CountBadge count={count} />}
    </span>
);

/**
 * Converts a folder and all below it, handing the selected id down unchanged, so that a node is
 * marked by its own id and not by its place.
 */
const toTreeNode = (folder: FolderNode, selected: string): TreeNode => ({
    id: folder.id,
    label: <Count {...folder} />,
    text: folder.label,
    selected: folder.id === selected,
    expanded: true,
    children: folder.children.map(child => toTreeNode(child, selected))
});

export const FoldersTree = observer(function FoldersTree({ model }: { model: WizardModel }) {
    return (
        <Tree
            label="Folders"
            className="wizard-folders"
            rootNode={toTreeNode(model.folders, model.folder)}
            showOnlyChildren
            selectNode={({ id }) => model.changeFolder(String(id))}
        />
    );
});
