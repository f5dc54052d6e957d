/*
 * Adds the buttons "Usage" and "Open" to the row of an import directive. "Usage" starts an
 * ImportUsage search and shows its growing result as a tree of collections and names. Confirming
 * the dialog with a name selected fills in the editor's search panel and runs an ordinary search
 * for that name. The ImportUsage object is the only state that the search and the dialog share.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { humanize } from '../../../base/common/text.ts';
import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import type { ImportDirective } from '../../../project/common/project/settings/directives.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Tree } from '../../../ui/browser/tree/tree.tsx';
import { findEditorSession } from '../session/editor-session.ts';
import { registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { TABS } from '../session/layout/tabs.ts';
import { startSearch } from '../session/searches.ts';
import { ImportUsage } from './import-usage.ts';
import './import-actions.css';

/** What can be done with an imported project, in the row of its directive. */
registerNamedPropertyEditor('import-directive-actions', ({ objects }) => {
    const directive = objects[0] as ImportDirective;
    // The path in the directive may be relative, so the store makes it absolute before the window
    // command gets it. The directive must have a path by then.
    const open = () => runWindowCommand({ window: 'open-project', args: [getProjectStore(directive).getAbsoluteFilePath(directive.projectFilePath!)] });
    return (
        <span className="import-actions">
            <Button color="primary" size="small" onClick={() => showUsage(directive)}>
                Usage
            </Button>
            <Button color="primary" size="small" onClick={open}>
                Open
            </Button>
        </span>
    );
});

function showUsage(directive: ImportDirective): void {
    const usage = new ImportUsage(directive);
    // The dialog does not wait for the search. It opens at once and follows the names and
    // isSearching of the usage object.
    usage.search(getProjectStore(directive));
    showDialog(<UsageDialog directive={directive} usage={usage} />);
}

const UsageDialog = observer(function UsageDialog({ directive, usage }: { directive: ImportDirective; usage: ImportUsage }) {
    // Spreading the observable map inside the observer is what makes the tree redraw as names come
    // in. Sorting by collection keeps the groups in place whatever the search finds first; the
    // names within a group stay in the order found.
    const collections = [...usage.names].sort(([a], [b]) => (a < b ? -1 : 1));
    // A collection has its key as id and a leaf has the name as written in the project. Both end
    // up in usage.selected, which is why one comparison with the id is enough to mark a node.
    const children = collections.map(([collection, names]) => ({
        id: collection,
        label: humanize(collection.replace('variables/globalVariables', 'variables')),
        selected: usage.selected === collection,
        expanded: true,
        children: [...names].map(name => ({ id: name, label: name, selected: usage.selected === name, children: [] }))
    }));
    // Search is enabled for a name only. A selected collection such as 'pages' is a key of
    // usage.names and is ruled out by that; nothing selected is ruled out by the test for
    // undefined.
    return (
        <Dialog
            title="Imported Project Assets Usage"
            okButtonText="Search"
            okEnabled={() => usage.selected !== undefined && !usage.names.has(usage.selected)}
            onOk={() => {
                // The assertion holds because okEnabled refuses an undefined selection.
                searchFor(directive, usage.selected!);
                return true;
            }}
        >
            {children.length === 0 && <p>{usage.isSearching ? 'Searching…' : 'Nothing of this project is used.'}</p>}
            <Tree label="Usage" rootNode={{ id: '', label: '', children }} showOnlyChildren selectNode={({ id }) => runInAction(() => (usage.selected = String(id)))} />
        </Dialog>
    );
});

function searchFor(directive: ImportDirective, name: string): void {
    const session = findEditorSession(getProjectStore(directive))!;
    const { uiState, layoutModels } = session;
    // Case and whole words are set so that a search for "lib.unit" doesn't also ask for
    // "lib.units". Replacing is switched off in case it was left on from an earlier search. All
    // this has to be in uiState before startSearch is called below.
    runInAction(() => Object.assign(uiState, { searchPattern: name, searchMatchCase: true, searchMatchWholeWord: true, replaceEnabled: false }));
    layoutModels.selectTab(layoutModels.root, TABS.SEARCH);
    startSearch(session);
}
