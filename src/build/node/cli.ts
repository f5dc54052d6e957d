/*
 * Offers the build of a project as a command: it opens the file, builds without a window, then
 * prints what the checks found before what the build wrote to the output section.
 */
import '../../flow/common/flow-part.ts';
import { eachMessage } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { describe, openProject, type ProjectCommand } from '../../project/node/cli.ts';
import { buildWithoutWindow } from './build-without-window.ts';

export const buildCommands: ProjectCommand[] = [
    {
        name: 'build',
        parameters: 'FILE [--yes]',
        description: "Writes the files of a project, as the editor's Build button does. What that would ask is agreed to with --yes",
        run: buildFile
    }
];

async function buildFile(...args: string[]): Promise<number> {
    // What is left beside --yes must be one argument, so a mistyped "--yess" after the file ends
    // in the error too.
    const [path, unknown] = args.filter(arg => arg !== '--yes');
    if (path === undefined || unknown !== undefined) throw new Error('"build" takes one file, and --yes');
    const agrees = args.includes('--yes');
    const { store, failures } = await openProject(path, agrees);
    const found = await buildWithoutWindow(store, agrees);
    for (const message of found) console.log(`check: ${describe(message)}`);
    const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT);
    for (const message of eachMessage(messages.messages)) console.log(describe(message));
    // Messages of the checks are printed above but not added here.
    return messages.numErrors + failures.length > 0 ? 1 : 0;
}
