import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { NewProjectWizard, showNewProjectWizard } from '../../../wizard/browser/new-project-wizard.tsx';
import { wizardModelExamples, wizardModelTemplates } from '../../../wizard/browser/wizard-model.ts';
import { registerHomePage } from '../home-pages.ts';

const noDialog = { panel: undefined };

registerHomePage({
    id: 'create',
    order: 10,
    label: 'Create',
    tooltip: 'Create a new project',
    icon: 'material:add',
    render: () => <NewProjectWizard model={wizardModelTemplates} holder={noDialog} />
});

registerHomePage({
    id: 'examples',
    order: 20,
    label: 'Examples',
    tooltip: 'Begin with an example project',
    icon: 'material:lightbulb',
    render: () => <NewProjectWizard model={wizardModelExamples} holder={noDialog} />
});

onWindowCommand('new-project', () => showNewProjectWizard());
