import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { registerHomePage } from '../home-pages.ts';

/** It comes with its first use, so that windows start without it. Whoever expects that calls it ahead: then it takes the next keys at once. */
export const loadWizard = async () => (wizard ??= await import('../../../wizard/browser/new-project-wizard.tsx'));
let wizard: typeof import('../../../wizard/browser/new-project-wizard.tsx') | undefined;

const WizardPage = makeLazyComponent(
    (_: { section: 'templates' | 'examples' }) => loadWizard(),
    ({ WizardPage }, props) => <WizardPage {...props} />
);

registerHomePage({
    id: 'create',
    order: 32,
    label: 'Create',
    tooltip: 'Create a new project',
    icon: 'material:note_add',
    render: () => <WizardPage section="templates" />
});

registerHomePage({
    id: 'examples',
    order: 34,
    label: 'Examples',
    tooltip: 'Example projects ready to run or edit',
    icon: 'material:slideshow',
    render: () => <WizardPage section="examples" />
});

onWindowCommand('new-project', () => void tellFailure(async () => (wizard ?? (await loadWizard())).showNewProjectWizard()));
