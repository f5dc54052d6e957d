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
