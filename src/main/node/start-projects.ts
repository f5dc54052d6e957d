/*
 * Registers everything that pages need to make, edit, build and run projects. Project files and
 * agreements are provided first, for the project code that both pages' services and this process
 * share. It returns before any of the work has been done, and is called again when the start
 * begins anew with another database, so each step must bear repetition.
 */
import { dirname, join } from 'node:path';
import { serveActions } from '../../actions/node/serve-actions.ts';
import { isDev, sourceRootDir } from '../../base/node/application-folder.ts';
import { serveFullSimulator } from '../../build/node/full-simulator/serve-full-simulator.ts';
import { serveBuildFolders } from '../../build/node/serve-build-folders.ts';
import { serveProjectHistory } from '../../changes/node/serve-project-history.ts';
import { serveDocumentation } from '../../documentation/node/serve-documentation.ts';
import type { WebSimulators } from '../../instrument/node/transports/web-simulator/web-simulators.ts';
import { agreementsService } from '../../platform/common/agreements-service.ts';
import type { SettingsState } from '../../platform/common/settings/settings-service.ts';
import { followAgreements, isAgreed, rememberAgreement } from '../../platform/node/agreements.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import type { ApplicationServer } from '../../platform/node/server/application-server.ts';
import { userDataDigest, userDataSuffix } from '../../platform/node/user-data.ts';
import { getSecret } from '../../platform/node/user-secret.ts';
import { provideAgreements } from '../../project/common/store/agreements.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { projectFilesWithoutWindow } from '../../project/node/own-network.ts';
import { keepFormerProjects, nodeAgreements } from '../../project/node/project-agreements.ts';
import { serveProjectFiles } from '../../project/node/serve-project-files.ts';
import { serveDebuggerChannels } from '../../runtime/node/serve-debugger-channels.ts';
import { serveRuntimeSettings } from '../../runtime/node/serve-runtime-settings.ts';
import { serveNewProjects } from '../../wizard/node/serve-new-projects.ts';

interface Surroundings {
    pages: Pages;
    server: ApplicationServer;
    settings: MirrorSource<SettingsState>;
    userDataFolder: string;
    simulators: WebSimulators;
}

/** Lets pages make, edit, build and run projects. */
export function startProjects({ pages, server, settings, userDataFolder, simulators }: Surroundings): void {
    // Both providers come before the services below, so that no request meets project code that
    // lacks them.
    provideProjectFiles(projectFilesWithoutWindow());
    provideAgreements({ ...nodeAgreements, getSecret });
    // Hands over the projects that are in the list of recent ones at this moment. Nobody waits for
    // it, and a failure is only logged: it must not hold up the start.
    keepFormerProjects(settings.state.mru.map(({ filePath }) => filePath)).catch(console.error);
    serveProjectFiles(pages, server.routes, server.content);
    serveBuildFolders(pages);
    // The names of volume and simulator project are derived from the user data folder, so that
    // applications running with different folders don't get in each other's way.
    serveFullSimulator(pages, server.content, {
        dockerBuildPath: join(dirname(sourceRootDir()), 'resources/docker-build'),
        dockerVolumeName: `brivon-lvgl-build${userDataSuffix(userDataFolder)}`,
        composeProject: `brivon-simulator-${userDataDigest(userDataFolder)}`,
        // Read at each use, so another repository in the settings counts without a restart.
        getRepository: () => settings.state.simulatorRepository
    });
    serveProjectHistory(pages, server.routes);
    // An agreement arrives as a list of arguments and is spread into the functions that keep it.
    // Which page asks makes no difference, as agreements hold for all of them.
    pages.serve(agreementsService, {
        isAgreed: (_page, agreement) => isAgreed(...agreement),
        remember: (_page, agreement) => rememberAgreement(...agreement),
        follow: (_page, before, after) => followAgreements(before, after),
        getSecret: () => getSecret()
    });
    // The templates are shipped in `resources`, next to the source folder. The script program is a
    // separate file beside this module and has to keep its name there.
    serveNewProjects(pages, server.routes, {
        settings,
        userDataFolder,
        projectsFolder: join(dirname(sourceRootDir()), 'resources/projects'),
        scriptProgram: new URL('./template-script.js', import.meta.url)
    });
    serveDocumentation(pages, server.routes, isDev);
    // Has to be the same `simulators` object that `startInstruments` gets, or debugger and
    // instrument connections would not see the same simulators.
    serveDebuggerChannels(pages, simulators);
    serveRuntimeSettings(pages, server.routes, userDataFolder);
    serveActions(pages);
}
