/*
 * Reads the command line and then either prints the usage, builds one project without a window, or
 * opens the application. Both longer ways load their code on demand and share one handler for
 * failures, which ends the process with 1.
 */
import { resolve } from 'node:path';
import { SingleInstance } from '../../platform/node/desktop/single-instance.ts';
import { ReservedPort } from '../../platform/node/server/reserved-port.ts';
import { Settings } from '../../platform/node/settings/settings.ts';
import { findUserDataFolder, openUserDataFolder } from '../../platform/node/user-data.ts';
import { parseCommandLine } from './command-line.ts';
import { openFirstWindow } from './open-first-window.ts';

// The browser takes longest to start. So this module loads only what opens the first window, and then all the rest.
const commandLine = process.argv.slice(2);
// Whoever has started it may stop reading what it says, as a terminal does that is closed.
for (const output of [process.stdout, process.stderr]) output.on('error', () => {});
const { buildProject: project, agrees, serve, usage } = parseCommandLine(commandLine);
if (usage) {
    // Help that was asked for is a result: standard output and 0. After a wrong command line the
    // same goes to the error output, with 2.
    console[usage.isAsked ? 'log' : 'error'](usage.text);
    process.exit(usage.isAsked ? 0 : 2);
}
(project === undefined ? openApplication() : build(project)).catch(async (error: Error) => {
    console.error(error.message);
    if (project === undefined && !serve) {
        const { showFailure } = await import('../../platform/node/desktop/failure-window.ts');
        await showFailure(error.message, findUserDataFolder()).catch(reason => console.error(reason));
    }
    process.exit(1);
});

async function build(project: string): Promise<void> {
    const { buildProject } = await import('./build-project.ts');
    // Sets the code without ending the process, so that output still under way gets written.
    process.exitCode = await buildProject(resolve(project), agrees);
}

async function openApplication(): Promise<void> {
    const userDataFolder = openUserDataFolder();
    const start = { commandLine, workingFolder: process.cwd() };
    const [instance, reserved] = await Promise.all([SingleInstance.request(userDataFolder, start), ReservedPort.open(serve)]);
    if (!instance) {
        if (serve) throw new Error('Brivon is running already. End it first, or set BRIVON_USER_DATA to another folder.');
        // Without an instance there is nothing to open here. The reserved port has to be closed,
        // or it would keep this process alive.
        return reserved.close();
    }
    let window: ReturnType<typeof openFirstWindow> | undefined;
    try {
        const settings = new Settings(userDataFolder);
        if (!serve) window = openFirstWindow(reserved, settings, userDataFolder);
        const { startApplication } = await import('./start-application.ts');
        await startApplication({ instance, start, userDataFolder, settings, reserved, window });
    } catch (error) {
        // The browser's profile lies in the user data folder, so the browser quits before the
        // folder is released for another start.
        await window?.desktop.quit();
        await instance.release();
        throw error;
    }
}
