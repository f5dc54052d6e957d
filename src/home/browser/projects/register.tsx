import { runWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { isProjectFile } from '../../../platform/common/windows/project-files.ts';
import { registerFileDrop } from '../../../ui/browser/file-drop/file-drop.ts';
import { registerHomePage } from '../home-pages.ts';
import { Projects } from './projects-page.tsx';

registerHomePage({
    id: 'open',
    order: 30,
    label: 'Open',
    tooltip: 'Open a local project or select one from the recent list',
    icon: 'material:folder_open',
    render: () => <Projects />
});

registerFileDrop(path => {
    if (isProjectFile(path)) runWindowCommand({ window: 'open-project', args: [path] });
    return isProjectFile(path);
});
