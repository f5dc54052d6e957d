/*
 * Asks what is still open about the selected entry and starts the creation. The fields show values
 * of the model and hand changes back through `model.set`, so no answer is kept here. Which
 * questions appear depends on the section, the type and the answers given so far. Errors of single
 * answers stand at their fields, those of the creation below the button.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type ReactNode, useId } from 'react';
import { isWebAddress } from '../../base/common/web-address.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { plainMarkdownToHtml } from '../../ui/browser/html/markdown-html.ts';
import { Checkbox } from '../../ui/browser/property/check-controls.tsx';
import { SelectField } from '../../ui/browser/property/fields.tsx';
import { PROJECT_SOURCES } from '../common/sources.ts';
import { buildsOnFirmware, COMMANDS_PROTOCOLS, isForLvgl } from '../common/template-files.ts';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { DirectoryBrowserInput, FileBrowserInput, NameInput } from './choosers.tsx';
import type { DialogHolder } from './create-project.ts';
import type { WizardModel } from './wizard-model.ts';
import { ZoomablePicture } from './zoomable-picture.tsx';

interface FieldRowProps {
    name: string;
    error?: string | undefined;
    /**
     * Receives the id that the label refers to. The input has to take it, or the label names
     * nothing and a click on it leads nowhere.
     */
    children: (id: string) => ReactNode;
}

/** A question with its answer below, and what is wrong with that. It observes what its answer reads. */
const FieldRow = observer(function FieldRow({ name, error, children }: FieldRowProps) {
    const id = useId();
    // `children` is called during the render of this row, so what it reads from the model is
    // tracked here. A change to such a value redraws the row even if the component around it does
    // not render again.
    return (
        <div className="wizard-field">
            <label htmlFor={id}>{name}</label>
            {children(id)}
            {error && <p role="alert">{error}</p>}
        </div>
    );
});

/**
 * Choices are either texts by their values, or a plain list whose values are also the texts.
 */
interface ChoiceProps<Value extends string> {
    name: string;
    value: string;
    choices: Record<Value, string> | readonly Value[];
    onChange: (value: string) => void;
}

/**
 * A question with a fixed set of answers. The model gets the value and not the text: of `{ v3:
 * '1.8 or newer' }` the user reads "1.8 or newer", while the option stands for 'v3'.
 */
function Choice<Value extends string>({ name, value, choices, onChange }: ChoiceProps<Value>) {
    // Both forms become pairs of value and text: `['a']` gives `[['a', 'a']]`, and `{ local: 'A
    // file of mine' }` gives `[['local', 'A file of mine']]`.
    const pairs = Array.isArray(choices) ? choices.map(choice => [choice, choice]) : Object.entries(choices);
    return (
        <FieldRow name={name}>
            {id => (
                <SelectField id={id} value={value} onChange={onChange}>
                    {pairs.map(([choice, text]) => (
                        <option key={choice} value={choice}>
                            {text as string}
                        </option>
                    ))}
                </SelectField>
            )}
        </FieldRow>
    );
}

/** The few questions that the selected type takes, and the button that makes the project. */
export const ProjectProperties = observer(function ProjectProperties({ model, holder }: { model: WizardModel; holder: DialogHolder }) {
    const { selectedProjectType: selected } = model;
    if (!selected) return <aside className="wizard-properties wizard-none">Choose where to begin</aside>;
    // The panel closes only if `createProject` yields a true value. Otherwise it stays open, so
    // that the errors can be read and the answers changed. On a page there is no panel, and `?.`
    // passes over it.
    const create = async () => {
        if (await model.createProject(holder)) holder.panel?.close();
    };
    // Enter creates the project only from a text input; on a checkbox or a select it keeps its
    // usual meaning. The handler is on the questions and not on the whole `aside`, so Enter on the
    // button in the footer does not start a second creation through it.
    const createAtEnter = ({ key, target }: KeyboardEvent) => key === 'Enter' && (target as Element).matches('input[type="text"]') && void create();
    return (
        <aside className="wizard-properties" aria-label="New project">
            <div className="wizard-questions" onKeyDown={createAtEnter}>
                {model.section === 'examples' && typeof selected.image === 'string' && <ZoomablePicture address={selected.image} name={selected.projectName} />}
                <FieldRow name="Name" error={model.nameError}>
                    {id => (
                        <NameInput
                            id={id}
                            value={model.projectName}
                            invalid={Boolean(model.nameError)}
                            onChange={name => model.set({ name })}
                        />
                    )}
                </FieldRow>
                <FieldRow name="Location" error={model.locationError}>
                    {id => <DirectoryBrowserInput id={id} value={model.location} invalid={Boolean(model.locationError)} onChange={location => model.set({ location })} />}
                </FieldRow>
                <Options model={model} />
                <PlatformDescription model={model} />
            </div>
            <footer>
                <Button color="primary" size="large" onClick={() => void create()}>
                    {model.section === 'examples' ? 'Open Example' : 'Create Project'}
                </Button>
                <CreationError model={model} />
            </footer>
        </aside>
    );
});

/**
 * `isExample` keeps the questions about LVGL, protocol and firmware away from examples, whatever
 * their type. The checkboxes follow other conditions: a folder is offered unless the project is
 * cloned, a Git repository only for a template from the server, and cloning only for an example
 * that has a repository.
 */
const Options = observer(function Options({ model }: { model: WizardModel }) {
    const { type } = model;
    const isExample = model.section === 'examples';
    return (
        <>
            {!model.isCloned && (
                <Checkbox checked={model.createDirectory} onChange={createDirectory => model.set({ createDirectory })}>
                    Make a folder for the project
                </Checkbox>
            )}
            {model.selectedTemplateProject && (
                <Checkbox checked={model.gitInit} onChange={gitInit => model.set({ gitInit })}>
                    Begin a Git repository
                </Checkbox>
            )}
            {model.isSelectedExampleWithGitRepository && (
                <Checkbox checked={model.gitClone} onChange={gitClone => model.set({ gitClone })}>
                    Clone the whole Git repository
                </Checkbox>
            )}
            {!isExample && isForLvgl(type) && (
                <Choice name="LVGL version" value={model.lvglVersion} choices={LVGL_VERSIONS} onChange={lvglVersion => model.set({ lvglVersion })} />
            )}
            {!isExample && type === 'ZIDI' && (
                <Choice name="Commands protocol" value={model.commandsProtocol} choices={COMMANDS_PROTOCOLS} onChange={commandsProtocol => model.set({ commandsProtocol })} />
            )}
            {!isExample && buildsOnFirmware(type) && <ZarboOptions model={model} />}
        </>
    );
});

/**
 * The target firmware is asked only for the type 'resource'. The file field appears for any option
 * other than 'download', so a further choice added here would show it too. The download error
 * stands outside that condition and is therefore also visible while 'download' is chosen.
 */
const ZarboOptions = observer(function ZarboOptions({ model }: { model: WizardModel }) {
    return (
        <>
            {model.type === 'resource' && (
                <Choice name="Target Zarbo firmware" value={model.projectVersion} choices={{ v3: '1.8 or newer', v2: '1.7.X or older' }} onChange={projectVersion => model.set({ projectVersion })} />
            )}
            <Choice
                name="Firmware project"
                value={model.zarboProjectOption}
                choices={{ download: 'The usual one', local: 'A file of mine' }}
                onChange={zarboProjectOption => model.set({ zarboProjectOption })}
            />
            {model.zarboProjectOption !== 'download' && (
                <FieldRow name="Firmware project file" error={model.zarboProjectFileError}>
                    {id => (
                        <FileBrowserInput id={id} value={model.zarboProjectFile} invalid={Boolean(model.zarboProjectFileError)} onChange={zarboProjectFile => model.set({ zarboProjectFile })} />
                    )}
                </FieldRow>
            )}
            {model.zarboProjectFileDownloadError && <p role="alert">{model.zarboProjectFileDownloadError}</p>}
        </>
    );
});

/** What the project is made for, as its author describes it. */
const PlatformDescription = observer(function PlatformDescription({ model }: { model: WizardModel }) {
    // The empty object lets the destructuring work while nothing is selected; `targetPlatform` is
    // then undefined and nothing is drawn.
    const { targetPlatform, targetPlatformLink, projectType } = model.selectedProjectType ?? {};
    // Without a description the link is not shown either. With one, the Markdown is converted
    // before it is set as HTML, and the link appears only if `isWebAddress` accepts it.
    if (!targetPlatform) return null;
    return (
        <section className="wizard-platform">
            <h4>{projectType === 'ZIDI' ? 'Instrument Description' : 'Platform Description'}</h4>
            <div dangerouslySetInnerHTML={{ __html: plainMarkdownToHtml(targetPlatform) }} />
            {targetPlatformLink && isWebAddress(targetPlatformLink) && <a href={targetPlatformLink}>Find more on the platform web site ...</a>}
        </section>
    );
});

/**
 * Missing Git comes first and hides any other creation error, since its message tells what to do
 * about it.
 */
const CreationError = observer(function CreationError({ model }: { model: WizardModel }) {
    if (model.isGitMissing)
        return (
            <p role="alert">
                Git not installed. Install Git from <a href={PROJECT_SOURCES.gitDownloadPage}>{PROJECT_SOURCES.gitDownloadPage}</a>.
            </p>
        );
    // A reason is shown only beneath an error, so one that is set without `projectCreationError`
    // stays invisible.
    if (!model.projectCreationError) return null;
    return (
        <div role="alert">
            <p>{model.projectCreationError}</p>
            {model.projectCreationReason && <p className="wizard-reason">{model.projectCreationReason}</p>}
        </div>
    );
});
