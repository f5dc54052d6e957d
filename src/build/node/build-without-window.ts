import { backgroundCheck } from '../../project/common/checks/background-check.ts';
import { provideProjectDialogs } from '../../project/common/dialogs/project-dialogs.ts';
import { eachMessage, type Message } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { buildProject } from '../common/project-build.ts';
import { commandLineFolders } from './expected-folders.ts';

/**
 * Builds a project where nobody can be asked: what a window would ask is answered beforehand. Answers what the checks find, which a window
 * shows beside the build.
 */
export async function buildWithoutWindow(store: ProjectStore, agrees: boolean): Promise<Message[]> {
    provideProjectDialogs({
        agree: async (message, detail) => {
            if (!agrees) console.log(`${message} ${detail} Add --yes to the command line to agree.`);
            return agrees;
        }
    });
    await backgroundCheck(store);
    const found = [...eachMessage(store.outputSectionsStore.getSection(Section.CHECKS).messages.messages)];
    await buildProject(store, commandLineFolders, found);
    return found;
}
