/*
 * Lays out the wizard, with a search field above and the folders, entries and properties side by
 * side, all reading one model. The same component serves as a page and as a floating panel. What
 * differs is the holder, through which the properties close the panel once a project is made. If
 * the search leaves no folders, a short message takes the place of the columns.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { Button } from '../../ui/browser/action/button.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { SearchInput } from '../../ui/browser/property/search-input.tsx';
import type { DialogHolder } from './create-project.ts';
import { FoldersTree } from './folders-tree.tsx';
import { ProjectProperties } from './project-properties.tsx';
import { ProjectTypesList } from './project-types-list.tsx';
import type { Section } from './saved-options.ts';
import { type WizardModel, wizardModelExamples, wizardModelTemplates } from './wizard-model.ts';
import './new-project-wizard.css';

/**
 * With no panel in it, `holder.panel?.close()` does nothing, which is right for a page.
 */
const NO_DIALOG: DialogHolder = { panel: undefined };

/** What a new project can begin with, and the few questions that it takes. */
export const NewProjectWizard = observer(function NewProjectWizard({ model, holder }: { model: WizardModel; holder: DialogHolder }) {
    // When the page changes to the other section it passes another model. The effect then unmounts
    // the old model before it mounts the new one.
    useEffect(() => {
        model.mount();
        return () => model.unmount();
    }, [model]);
    // While a project is being made the content below is inert, so neither clicks nor focus reach
    // the choices; the progress message stands outside of it.
    const isBusy = model.createProjectInProgress;
    return (
        <div className="wizard">
            <div className="wizard-content" inert={isBusy}>
                <header>
                    <SearchInput searchText={model.searchText} onChange={event => model.onSearchChange(event.currentTarget.value)} onClear={() => model.onSearchChange('')} />
                </header>
                {model.section !== model.ownSection && (
                    <p className="wizard-elsewhere">
                        {`Found among the ${model.section}.`}
                        <Button size="small" onClick={() => model.showOwnSection()}>
                            {`Show all ${model.ownSection}`}
                        </Button>
                    </p>
                )}
                {model.folders.children.length > 0 ? (
                    <div className="wizard-columns">
                        <FoldersTree model={model} />
                        <ProjectTypesList model={model} />
                        <ProjectProperties model={model} holder={holder} />
                    </div>
                ) : (
                    <p className="wizard-none">{model.section === 'templates' ? 'No templates found' : 'No examples found'}</p>
                )}
            </div>
            {isBusy && (
                <div className="wizard-progress" role="status">
                    <Loader size={48} />
                    {model.progress}
                </div>
            )}
        </div>
    );
});

/** The wizard as a page by itself. */
export const WizardPage = ({ section }: { section: Section }) => (
    <NewProjectWizard model={section === 'templates' ? wizardModelTemplates : wizardModelExamples} holder={NO_DIALOG} />
);

/** Asks for a new project in a panel over the window. */
export function showNewProjectWizard(): void {
    // Begins empty, because the component needs the holder before the panel exists. The panel is
    // put in as soon as `showDialog` has returned it, and the properties look for it only after a
    // creation has ended.
    const holder: DialogHolder = { panel: undefined };
    const options = { id: 'new-project-wizard', title: 'New Project', width: 1280, height: 800 };
    const [panel] = showDialog(<NewProjectWizard model={wizardModelTemplates} holder={holder} />, { floatingPanel: options });
    holder.panel = panel;
    // Nothing is lost: the choices stay.
    panel?.element.addEventListener('keydown', event => {
        // An Escape that something inside has already handled, or that was pressed within a
        // `dialog` element, is not meant for the panel.
        const isAnswered = event.defaultPrevented || (event.target as HTMLElement).closest('dialog');
        if (event.key === 'Escape' && !isAnswered && !wizardModelTemplates.createProjectInProgress) panel.close();
    });
}
