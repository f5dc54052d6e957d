/*
 * Carries out what the wizard has collected: it validates the model, has the main process make the
 * project, then records and opens the result. createProject leads; make sends the request and, for
 * an example whose files exist, may ask the user and send it again with the paths to replace.
 * Problems during creation don't reach the caller as exceptions. They are written into the model's
 * error fields, and the answer is false.
 */
import { runInAction } from 'mobx';
import { messageOf } from '../../base/common/error-message.ts';
import { guid } from '../../base/common/guid.ts';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { runWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { normalizeFilePath } from '../../project/common/store/file-paths.ts';
import { keepOwnProject } from '../../project/common/store/own-projects.ts';
import { projectFilesService } from '../../project/common/store/project-files-service.ts';
import type { FloatingPanel } from '../../ui/browser/dialog/floating-panel.ts';
import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { type CreationResult, creationProgress, newProjectsService, type ProblemPlace } from '../common/new-projects-service.ts';
import { buildsOnFirmware } from '../common/template-files.ts';
import { SaveOptionsFlags } from './saved-options.ts';
import type { WizardModel } from './wizard-model.ts';

const service = mainProcess.client(newProjectsService);
const projectFiles = mainProcess.client(projectFilesService);
const info = mirror(applicationInfo);

/** The dialog in which the wizard is shown, if it is in one. */
export interface DialogHolder {
    panel: FloatingPanel | undefined;
}

/**
 * Tells which field of the model shows a problem at each place. The satisfies clause checks that
 * no place is left out and that each field exists, while the literal names are kept for indexing
 * the model.
 */
const FIELDS = {
    project: 'projectCreationError',
    name: 'nameError',
    location: 'locationError',
    zarboProjectFileDownload: 'zarboProjectFileDownloadError'
} as const satisfies Record<ProblemPlace, keyof WizardModel>;

/** Makes the project that the wizard describes, and opens it. True when it was made. */
export async function createProject(model: WizardModel, holder: DialogHolder, runMode: boolean, open: boolean): Promise<boolean> {
    // The flag is set before the first await, so a second call during a creation ends here and
    // changes nothing. False then doesn't mean that the creation failed.
    if (model.createProjectInProgress) return false;
    holder.panel?.enableClosing(false);
    runInAction(() => {
        model.createProjectInProgress = true;
        model.clearCreationError();
    });
    const creation = guid();
    const openFile = (filePath: string) => runWindowCommand({ window: 'open-project', args: [filePath, runMode] });
    // Progress is matched by the id made above, so that the text of another creation doesn't show
    // up in this wizard.
    const stop = mainProcess.on(creationProgress, progress => {
        if (progress.creation === creation) runInAction(() => (model.progress = progress.text));
    });
    try {
        // Nothing is sent unless the checks pass. A failed check and an undefined answer from make
        // both end as false, and the finally block still runs.
        const filePath = (await isValid(model)) && (await make(model, creation, openFile));
        if (!filePath) return false;
        model.saveOptions(SaveOptionsFlags.All);
        // Awaited before the open command is sent, so the project is recorded by the time a window
        // is asked to open it.
        await keepOwnProject(mainProcess.client(projectFilesService).findVersion(filePath, true));
        if (open) openFile(filePath);
        runInAction(() => (model.name = undefined));
        return true;
    } catch (error) {
        console.error('Failed to create a new project:', error);
        runInAction(() => {
            // This reads the progress before the finally block empties it. With the progress
            // "Copying" the text ends in: project at: "Copying"! Without progress it is just:
            // Failed to create a new project!
            model.projectCreationError = `Failed to create a new project${model.progress && ` at: "${model.progress}"`}!`;
            model.projectCreationReason = messageOf(error);
        });
        return false;
    } finally {
        // Listening stops before the progress is emptied, or a late message could fill it again.
        stop();
        runInAction(() => {
            model.progress = '';
            model.createProjectInProgress = false;
        });
        holder.panel?.enableClosing(true);
    }
}

async function isValid(model: WizardModel): Promise<boolean> {
    // Both checks run even if the first fails, so the user sees the problems of name and location
    // together.
    const checks = [model.validateName(), await model.validateLocation()];
    if (model.section === 'templates' && buildsOnFirmware(model.type)) checks.push(await model.validateZarboProjectFile());
    return checks.every(Boolean);
}

/** Answers the project's file, or nothing when the user knows why there is none, or has opened what was there. */
async function make(model: WizardModel, creation: string, openFile: (filePath: string) => void): Promise<string | undefined> {
    // The first request names nothing to replace, so existing files come back as a question and
    // not as a loss.
    let result = await send(model, creation, []);
    if ('exists' in result && model.section === 'examples') {
        const { exists } = result;
        // For a clone, the first existing path is the folder, so the project's path is put
        // together: "/work/demo" and "src/a.qel-project" give "/work/demo/src/a.qel-project".
        // Otherwise the existing paths are files already.
        const projects = model.isCloned ? [`${exists[0]}/${model.selectedProjectType!.qelProjectPath}`] : exists;
        const project = projects.find(path => path.endsWith('.qel-project'));
        // It isn't overwritten while somebody works on it.
        const answer = (await isOpen(projects)) ? OPEN : await askToOverwrite(describeExisting(model, exists), project !== undefined);
        if (answer === OPEN) openFile(project ?? projects[0]!);
        // Opening the existing project also ends here, since nothing new was made.
        if (answer !== 'Yes') return undefined;
        // If this answer says again that something exists, it isn't asked a second time but told
        // as a location error below.
        result = await send(model, creation, exists);
    }
    if ('filePath' in result) return result.filePath;
    if ('exists' in result) return tell(model, 'location', `"${result.exists[0]}" already exists.`);
    if ('problem' in result) return tell(model, result.problem.place, result.problem.text);
    runInAction(() => (model.isGitMissing = true));
    return undefined;
}

/**
 * Returns undefined so that make can tell a problem and end in one statement.
 */
function tell(model: WizardModel, place: ProblemPlace, text: string): undefined {
    runInAction(() => (model[FIELDS[place]] = text));
}

function send(model: WizardModel, creation: string, replace: string[]): Promise<CreationResult> {
    const { selectedProjectType: selected } = model;
    const target = { creation, folder: model.projectFolderPath!, name: model.projectName, replace };
    if (model.isCloned) {
        // An example names the project file inside its repository. For a template repository the
        // key is left out altogether.
        const qelProjectPath = model.selectedTemplateProject ? {} : { qelProjectPath: selected!.qelProjectPath };
        return service.createFromRepository({ ...target, ...qelProjectPath, url: model.gitCloneUrl!, gitInit: model.gitInit });
    }
    if (model.section === 'examples') return service.createFromFiles({ ...target, source: { example: model.type ?? '' } });
    const { projectVersion, lvglVersion, commandsProtocol, zarboProjectOption, zarboProjectPath: zarboProjectFile } = model;
    return service.createFromFiles({
        ...target,
        source: {
            type: model.type ?? '',
            template: templateFileOf(model),
            templatesFolder: settingsController.useLocalTemplates ? settingsController.localTemplatesPath : '',
            options: { projectVersion, lvglVersion, commandsProtocol, zarboProjectOption, zarboProjectFile }
        }
    });
}

/** The template of the selected type, which may depend on a choice. */
function templateFileOf({ selectedProjectType, commandsProtocol, lvglVersion }: WizardModel): string {
    const file = selectedProjectType?.projectFileUrl;
    // A template is either one path or a table of paths. A table with the key 'SCPI' is indexed by
    // the commands protocol, any other by the LVGL version. A choice without a path throws, which
    // createProject turns into its error text.
    const path = typeof file === 'object' ? file['SCPI' in file ? commandsProtocol : lvglVersion] : file;
    if (!path) throw new Error("Can't load QEL-PROJECT file: no URL specified");
    return path;
}

const describeExisting = (model: WizardModel, exists: string[]): string =>
    `${model.isCloned ? 'Folder already exists' : exists.length > 1 ? 'Files already exist' : 'File already exists'}:\n${exists.join('\n')}`;

const isOpen = async (paths: string[]) => (await Promise.all(paths.map(path => projectFiles.isEdited(normalizeFilePath(path))))).includes(true);

/**
 * This is the button's label and also the answer that make compares with.
 */
const OPEN = 'Open Existing';

async function askToOverwrite(detail: string, isProjectThere: boolean): Promise<string | undefined> {
    const buttons = ['No', ...(isProjectThere ? [OPEN] : []), 'Yes'];
    if (info.platform !== 'linux') buttons.reverse();
    // Looked up after the reversal, because the index moves: with all three buttons it is 0 on
    // Linux and 2 elsewhere. As default and cancel button, "No" is what a hasty key press gives.
    const no = buttons.indexOf('No');
    return buttons[await showMessageBox({ type: 'warning', title: 'Brivon', message: 'Overwrite?', detail, buttons, defaultId: no, cancelId: no })];
}
