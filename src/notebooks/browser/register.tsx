/*
 * Connects notebooks to the rest of the application when it is imported: a section in the home
 * window, a tool in the history's toolbar, and the import of files that are dropped.
 */
import { registerActivityLogTool } from '../../history/browser/views/tools/extension-tools.tsx';
import { registerFileDrop } from '../../ui/browser/file-drop/file-drop.ts';
import { registerHomeSection } from '../../ui/browser/tabs/tab-registry.ts';
import { exportTool } from './export-tool.tsx';
import { importNotebook } from './import-notebook.tsx';
import { NOTEBOOKS_SECTION } from './notebooks.ts';
import { NotebooksHomeSection } from './section/notebooks-home-section.tsx';
import { notebooksHomeSectionStore } from './section/notebooks-home-section-store.ts';

registerHomeSection({
    id: NOTEBOOKS_SECTION,
    title: 'Notebooks',
    icon: 'material:library_books',
    category: 'instrument',
    renderContent: () => <NotebooksHomeSection />,
    selectItem: id => notebooksHomeSectionStore.selectItem(id)
});

registerActivityLogTool(exportTool);

// Passes the path alone, so the import runs with default options: the toast offers to show the
// notebook instead of switching to it. False tells that the file is of another kind.
registerFileDrop(path => importNotebook(path));
