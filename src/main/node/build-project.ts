/*
 * Opens a project, builds it and prints first what the checks found, then the messages of the
 * output section, which is read once the build is over. Whatever is thrown on the way is printed
 * and becomes status 1, so callers get a number rather than a rejection.
 */
import { messageOf } from '../../base/common/error-message.ts';
import { buildWithoutWindow } from '../../build/node/build-without-window.ts';
import type { Message } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import { describe, openProject } from '../../project/node/cli.ts';
import './project-parts.ts';

/** Builds a project without a window. Its lines go to the standard output; answers the exit status. */
export async function buildProject(filePath: string, agrees = false): Promise<number> {
    console.log(`Build project: ${filePath}`);
    try {
        const { store, failures } = await openProject(filePath, agrees);
        const found = await buildWithoutWindow(store, agrees);
        for (const message of found) console.log(`check: ${describe(message)}`);
        const { messages } = store.outputSectionsStore.getSection(Section.OUTPUT);
        print(messages.messages);
        // The sum is compared with 0, so one error in the output or one failure in opening is
        // enough for 1.
        return messages.numErrors + failures.length > 0 ? 1 : 0;
    } catch (error) {
        console.log(`Unhandled error: ${messageOf(error)}`);
        return 1;
    }
}

/**
 * Children follow their parent, one tab deeper per level.
 */
function print(messages: readonly Message[], indentation = ''): void {
    for (const { text, messages: children = [] } of messages) {
        console.log(indentation + text);
        print(children, `${indentation}\t`);
    }
}
