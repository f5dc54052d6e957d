import '../../flow/common/flow-part.ts';
import { eachMessage } from '../../project/common/messages/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { describe, openProject, type ProjectCommand } from '../../project/node/cli.ts';
import { buildProject } from '../common/project-build.ts';
import { buildFolders } from './build-folders.ts';

export const buildCommands: ProjectCommand[] = [
    { name: 'build', parameters: 'FILE', description: "Writes the files of a project, as the editor's Build button does", run: buildFile }
];

async function buildFile(path: string): Promise<number> {
    const { store, failures } = await openProject(path);
    await buildProject(store, buildFolders);
    const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT);
    for (const message of eachMessage(messages.messages)) console.log(describe(message));
    return messages.numErrors + failures.length > 0 ? 1 : 0;
}
