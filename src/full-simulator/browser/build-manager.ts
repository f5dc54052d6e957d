/*
 * Builds, shows, stops and cleans the full simulator of a project through a service of the main
 * process, and writes the progress to the project's state and log. A start first tries the page of
 * the last build; without one, or when a rebuild is forced, it takes a job from the service,
 * compiles the Qel project, has the simulator built and shows its page. The tasks map holds the
 * run in progress for a state, and a run looks there after waiting, before it goes on. Stopping
 * removes the entry, so an old run ends quietly.
 */
import { runInAction } from 'mobx';
import { secondsSince } from '../../base/common/durations.ts';
import { messageOf } from '../../base/common/error-message.ts';
import { getFileName } from '../../base/common/file-names.ts';
import { fullSimulatorService, type SimulatorNews, simulatorNewsEvent } from '../../build/common/full-simulator/full-simulator-service.ts';
import { getSimulatorProject } from '../../build/common/full-simulator/simulator-project.ts';
import { buildFiles, hasErrors } from '../../editor/browser/build/build-commands.ts';
import { findEditorSession } from '../../editor/browser/session/editor-session.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { eachMessage, MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { type DockerBuildProjectState, getProjectState } from './build-state.ts';

const service = mainProcess.client(fullSimulatorService);

/**
 * Listeners are found by job number; news of a job without one is dropped.
 */
const listeners = new Map<number, (news: SimulatorNews) => void>();
mainProcess.on(simulatorNewsEvent, news => listeners.get(news.job)?.(news));

/** What is under way for a project. Whatever ends after it was stopped, or after another one took its place, changes nothing any more. */
class Task {
    job: number | undefined;

    constructor(
        readonly store: ProjectStore,
        readonly filePath: string,
        readonly state: DockerBuildProjectState
    ) {}

    /**
     * Compares the task itself, since a stop and a new start put another task under the same
     * state.
     */
    get isCurrent(): boolean {
        return tasks.get(this.state) === this;
    }

    throwIfStopped(): void {
        if (!this.isCurrent) throw new Error('Operation aborted by user');
    }
}
const tasks = new WeakMap<DockerBuildProjectState, Task>();

/** Without the address of its sources, nothing can be built. */
export const canBuildSimulator = (): boolean => settingsController.simulatorRepository !== '';

/** Shows what was built last, or builds it first. */
export async function startFullSimulator(store: ProjectStore, forceRebuild = false): Promise<void> {
    const state = getProjectState(store);
    if (!store.filePath) return state.addLog('Please save the project before running the full simulator', 'error');
    if (tasks.has(state) || (state.state === 'running' && !forceRebuild)) return;
    const task = new Task(store, store.filePath, state);
    // Entered before the first await, so a second start in the meantime finds it and returns.
    tasks.set(state, task);
    try {
        const isShown = !forceRebuild && (await showPreview(task, '=== Starting Full Simulator ==='));
        // A preview that failed or was stopped also counts as shown, so the state has to confirm
        // that a page is there.
        if (isShown && state.state === 'running') state.addLog('=== Full Simulator Ready ===', 'success');
        if (!isShown && canBuildSimulator()) await build(task);
    } finally {
        // After a stop and a new start the entry belongs to the other task and must stay.
        if (task.isCurrent) tasks.delete(state);
    }
}

/** Shows the page of the last build. Answers false when there is none. */
async function showPreview(task: Task, title?: string): Promise<boolean> {
    const { filePath, state } = task;
    try {
        const address = await service.openPreview(filePath);
        if (address === undefined) return false;
        // The stop came while the page was being opened, when the state had no address to close
        // yet. The page is closed here, and true keeps the caller from starting a build.
        if (!task.isCurrent) {
            void service.closePreview(address);
            return true;
        }
        if (title) state.addLog(title);
        state.addLog('Starting preview server...');
        state.addLog(`Preview server running at ${address}`, 'success');
        state.previewLogs.clear();
        state.setRunning(address);
    } catch (error) {
        if (task.isCurrent) state.setError(`Error starting preview server: ${messageOf(error)}`);
    }
    // True after an error as well: a page exists but couldn't be shown, and building anew isn't
    // the answer to that.
    return true;
}

function closePreview(state: DockerBuildProjectState): void {
    // The address is only there while the state is 'running', because every other change of state
    // clears it.
    if (!state.previewUrl) return;
    state.addLog('Stopping preview server...');
    void service.closePreview(state.previewUrl);
    state.addLog('Preview server stopped', 'success');
}

async function build(task: Task): Promise<void> {
    const { store, filePath, state } = task;
    const start = performance.now();
    const answer = await service.begin(filePath);
    if ('busyWith' in answer) {
        const name = getFileName(answer.busyWith);
        return state.addLog(`Build already in progress for another project: ${name}. Please wait for it to complete.`, 'warning');
    }
    // Kept on the task so that stopFullSimulator can end the job while the build still waits for
    // it.
    const job = (task.job = answer.job);
    // The test comes first: a stopped build would otherwise turn an idle state back to 'building'.
    const goOn = (phase: string) => {
        task.throwIfStopped();
        state.setBuilding(phase);
    };
    try {
        // In a forced rebuild the old page may still be open. If the user stopped during begin, it
        // has been closed already.
        if (task.isCurrent) closePreview(state);
        goOn('Initializing...');
        state.addLog('=== Starting Full Simulator Build ===');
        listenTo(job, state);

        goOn('Checking Docker...');
        await service.checkDocker(job);

        goOn('Building Qel project...');
        // Taken before compiling, so that edits made during the build count as changes since then.
        const revision = store.lastRevisionStable;
        await buildCode(task);

        goOn('Reading project configuration...');
        await service.build(job, getSimulatorProject(store.project!));

        goOn('Starting preview server...');
        // Set before the preview opens: the build is done by now, even if its page can't be shown.
        runInAction(() => (state.lastBuildRevision = revision));
        if (!(await showPreview(task))) throw new Error('The build has left no page');
        if (state.state === 'running') state.addLog(`=== Full Simulator Ready (${secondsSince(start)}s) ===`, 'success');
    } catch (error) {
        // A stop ends up here too, as the error of throwIfStopped or of a call that was cut off.
        // The state is no longer this task's to change.
        if (!task.isCurrent) return;
        state.addLog(`Error: ${messageOf(error)}`, 'error');
        state.setError(messageOf(error));
    } finally {
        // Runs for each outcome, so the job doesn't stay taken. After a stop, the service gets
        // this call a second time.
        listeners.delete(job);
        await service.end(job);
    }
}

/** The log has what the job tells, until nobody listens any more. */
function listenTo(job: number, state: DockerBuildProjectState): void {
    listeners.set(job, news => {
        if ('phase' in news) state.setBuilding(news.phase);
        else for (const { message, type } of news.lines) state.addLog(message, type);
    });
}

async function buildCode(task: Task): Promise<void> {
    const { store, state } = task;
    state.addLog('Building Qel project...');
    await buildFiles(findEditorSession(store)!);
    // A stop while compiling must not add messages to the log of a project that is idle again.
    task.throwIfStopped();
    if (hasErrors(store)) {
        // The panel with the messages isn't in view.
        const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT).messages;
        for (const { type, text } of eachMessage(messages)) if (type === MessageType.ERROR) state.addLog(text, 'error');
        throw new Error('Qel project build failed with errors. Please fix the errors and try again.');
    }
    state.addLog('Qel project built successfully', 'success');
}

/** Ends the build of a project, or closes its page. */
export function stopFullSimulator(store: ProjectStore): void {
    const state = getProjectState(store);
    // Without a task there is no job, and only the page is closed.
    const { job } = tasks.get(state) ?? {};
    // Done first, so that the run already counts as stopped when its pending calls return.
    tasks.delete(state);
    // The job is still undefined while a page is being opened or begin is awaited. In the latter
    // case build ends the job itself.
    if (job !== undefined) {
        state.addLog('Stopping any running containers...');
        listeners.delete(job);
        void service.end(job);
    }
    // Has to come before setIdle, which clears the address needed here.
    closePreview(state);
    state.setIdle();
}

/** The user edits the project again. A build goes on meanwhile, and an error stays to be read. */
export function leaveFullSimulatorUI(store: ProjectStore): void {
    if (getProjectState(store).state === 'running') stopFullSimulator(store);
}

/** Removes what was compiled. */
export const cleanBuildCache = (store: ProjectStore): Promise<void> => clean(store, 'build', 'Clean failed');

/** Removes all that was fetched and compiled. */
export const cleanAll = (store: ProjectStore): Promise<void> => clean(store, 'all', 'Clean all failed');

async function clean(store: ProjectStore, what: 'build' | 'all', failure: string): Promise<void> {
    const state = getProjectState(store);
    // Cleaning takes a job like a build does, so it is turned away while the service is busy.
    const answer = await service.begin(store.filePath ?? '');
    if ('busyWith' in answer)
        return state.addLog(`Cannot clean: build in progress for ${getFileName(answer.busyWith)}. Please wait for it to complete.`, 'warning');
    const { job } = answer;
    runInAction(() => (state.isCleaning = true));
    listenTo(job, state);
    try {
        await service.checkDocker(job);
        await service.clean(job, what);
    } catch (error) {
        // A failure is only logged; the state stays as it was, so a page that is shown stays in
        // view.
        state.addLog(`${failure}: ${messageOf(error)}`, 'error');
    } finally {
        listeners.delete(job);
        await service.end(job);
        // Reset last, once the job has been ended.
        runInAction(() => (state.isCleaning = false));
    }
}
