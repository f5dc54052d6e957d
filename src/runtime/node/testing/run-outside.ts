/*
 * Runs flows under Node that reach outside the page, with the main process and the page's own
 * abilities replaced by what a test can control. `openOutsidePage` sets up that surrounding and
 * should come before a flow that needs it. `runProject` builds a project and runs it, either
 * directly in an engine or through its module, and answers a recorder of what happened.
 * `runOutside` is the short way from a few components and lines to such a run.
 */
import { onTestFinished } from 'vitest';
import '../../../actions/common/register-actions.ts';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { provideMainProcess } from '../../../actions/common/outside/main-process.ts';
import { type PageAccess, providePageAccess } from '../../../actions/common/outside/page-access.ts';
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { serveActions } from '../../../actions/node/serve-actions.ts';
import { buildAssets } from '../../../build/common/build-assets.ts';
import { createEngine } from '../../../engine/common/host/create-engine.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import { RunRecorder } from '../../../engine/common/testing/run-recorder.ts';
import { ModuleHost } from '../../../engine-module/common/testing/module-host.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { ConnectedPage } from '../../../platform/node/database/testing/connected-page.ts';
import { servePasswords } from '../../../platform/node/passwords/serve-passwords.ts';
import { Pages } from '../../../platform/node/messages/pages.ts';
import { eachMessage, MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { makeEngineHost } from '../../common/simulator/engine-host.ts';
import { MainLoop } from '../../common/simulator/main-loop.ts';

/** A page without a browser whose flows reach the real files, programs and networks of this computer. */
export function openOutsidePage(access: Partial<PageAccess> = {}, pages = new Pages()): ConnectedPage {
    serveActions(pages);
    // Whatever asks for the passwords gets this error, so a test can't read or change those of the
    // computer by accident.
    servePasswords(pages, () => {
        throw new Error('Tests leave the passwords of the system alone');
    });
    const page = new ConnectedPage(pages);
    provideMainProcess(page);
    // Dialogs answer as if they were cancelled and the rest does nothing or little, so no flow
    // waits for a person. What a test passes in `access` replaces these.
    providePageAccess({
        showOpenDialog: async () => ({ canceled: true, filePaths: [] }),
        showSaveDialog: async () => ({ canceled: true }),
        showMessageBox: async () => 0,
        makeRefreshButton: () => ({}),
        pythonPath: () => undefined,
        pathSeparator: () => '/',
        writeClipboard: async () => {},
        playSound: async () => {},
        // Makes a function of the script's text, which finds its input under the name `values`. A
        // syntax error rejects the promise, as the function is made inside an async one.
        loadScript: async body => new Function('values', body) as never,
        ...access
    });
    return page;
}

/**
 * Shared by all runs in this module and not set back anywhere here, so it holds for the tests that
 * follow too.
 */
let isThroughModule = false;

/** From now on flows run in engines that can be reached by their modules alone. */
export const runThroughModules = (): void => void (isThroughModule = true);

/** Runs a project as a page does, until the test is over. */
export function runProject(project: Project): RunRecorder & { engine: Engine } {
    const store = getProjectStore(project);
    const { GUI_ASSETS_DATA: image, GUI_ASSETS_DATA_MAP_JS: map } = buildAssets(project);
    // Problems of the build are looked for in the project's output. One error there is enough to
    // fail the test before anything runs, with the texts of all of them.
    const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT);
    const errors = [...eachMessage(messages.messages)].filter(({ type }) => type === MessageType.ERROR);
    if (errors.length > 0) throw new Error(errors.map(({ text }) => text).join('\n'));
    if (isThroughModule) {
        const host = new ModuleHost({ image, map, store }).run();
        onTestFinished(() => host.stop());
        // The engine itself is out of reach here, so the recorder borrows the logs and SCPI of the
        // host, and its `engine` can do no more than stop.
        return Object.assign(new RunRecorder(), { logs: host.logs, scpi: host.scpi, engine: { stop: () => host.stop() } as Engine });
    }
    // The host needs the engine and the engine needs the host, so the host gets a function that
    // finds it later. Calling that while the engine is still being created would throw.
    const engine: Engine = createEngine({ image, map }, makeEngineHost(store, map, () => engine));
    const recorder = Object.assign(new RunRecorder(), { engine });
    engine.observer = recorder;
    const loop = new MainLoop(engine, () => Infinity);
    // The end is arranged before the start, so a run that fails in its first steps is stopped as
    // well.
    onTestFinished(() => {
        engine.stop();
        loop.end();
    });
    // The page has to be shown before the loop is woken, so that the first round already finds its
    // flow. The observer was set earlier still and misses nothing of it.
    engine.pages.show(0);
    loop.wake();
    return recorder;
}

/** A page of a few words, as `describeFlow` reads them. */
export function runOutside(components: Parameters<typeof describeFlow>[0], lines: string[], more: object = {}) {
    // `more` comes last and can replace even the pages.
    return runProject(openProject({ userPages: [{ name: 'Main', ...describeFlow(components, lines) }], ...more }));
}

/** An action that writes what reaches its input `value` to the log. */
export const show = { type: 'Log', value: 'value', customInputs: [{ name: 'value', type: 'any' }] };
