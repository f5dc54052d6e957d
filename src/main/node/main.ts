import { resolve } from 'node:path';
import { SingleInstance } from '../../platform/node/desktop/single-instance.ts';
import { openUserDataFolder } from '../../platform/node/user-data.ts';
import { buildProject } from './build-project.ts';
import { parseCommandLine } from './command-line.ts';
import { startApplication } from './start-application.ts';

const commandLine = process.argv.slice(2);
const { buildProject: project, serve } = parseCommandLine(commandLine);

if (project !== undefined) process.exitCode = await buildProject(resolve(project));
else {
    const userDataFolder = openUserDataFolder();
    const start = { commandLine, workingFolder: process.cwd() };
    const instance = await SingleInstance.request(userDataFolder, start);
    if (instance) await startApplication({ instance, start, userDataFolder, serve });
}
