/*
 * Carries out the project commands of the command line: one lists faults, the other rewrites a
 * file in its usual form. Both open the project through `openProject`, which first provides what a
 * window would otherwise do, and then work on the store it answers. Results go to the console, and
 * the number that a command answers is its exit status.
 */
import { readFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { getDigest } from '../../base/common/digest.ts';
import { backgroundCheck } from '../common/checks/background-check.ts';
import { findUncheckedParts } from '../common/checks/unchecked-parts.ts';
import { provideProjectDialogs } from '../common/dialogs/project-dialogs.ts';
import { eachMessage, type Message, MessageType } from '../common/model/message.ts';
import { Section } from '../common/messages/output-sections.ts';
import { getObjectPathAsString } from '../common/model/object-path.ts';
import { initProjectEditor } from '../common/project-editor.ts';
import { provideAgreements } from '../common/store/agreements.ts';
import { followOwnChange } from '../common/store/own-projects.ts';
import { save } from '../common/store/project-file.ts';
import { provideProjectFiles } from '../common/store/project-files.ts';
import { ProjectStore } from '../common/store/project-store.ts';
import { projectFilesWithoutWindow } from './own-network.ts';
import { nodeAgreements } from './project-agreements.ts';

/** One thing that `npm run project -- NAME …` does. */
export interface ProjectCommand {
    name: string;
    /** What stands behind the name. */
    parameters: string;
    description: string;
    /** Answers the exit status. */
    run(...args: string[]): Promise<number>;
}

export const projectCommands: ProjectCommand[] = [
    { name: 'check', parameters: 'FILE', description: 'Lists what is wrong in a project', run: checkFile },
    { name: 'format', parameters: 'FILE', description: 'Loads a project and saves it in its usual form', run: formatFile }
];

async function checkFile(path: string): Promise<number> {
    const { store, failures } = await openProject(path);
    // The messages are read from the store afterwards, so the check has to be over by then.
    await backgroundCheck(store);
    const { messages } = store.outputSectionsStore.getSection(Section.CHECKS);
    for (const message of eachMessage(messages.messages)) console.log(describe(message));
    const unchecked = findUncheckedParts(store.project!);
    for (const part of unchecked) console.log(`not checked: ${part}`);
    // Failures of loading were printed when they happened and are only counted here. With one of
    // them and no message of the check, the last line says '1 error' and the status is 1.
    const errors = messages.numErrors + failures.length;
    console.log(`${path}: ${count(errors, 'error')}, ${count(messages.numWarnings, 'warning')}${unchecked.length ? ' in what was checked' : ''}`);
    // Warnings and unchecked parts leave the status at 0.
    return errors ? 1 : 0;
}

async function formatFile(path: string): Promise<number> {
    const { store } = await openProject(path);
    // Has to be read before `save`, which writes to the same file.
    const before = await readFile(path);
    await save(store, resolve(path));
    const written = await readFile(path);
    // Both digests are taken from the bytes on disk, so they fit the file as it was and as it is
    // now.
    await followOwnChange(getDigest(before), getDigest(written));
    console.log(`${path}: ${before.equals(written) ? 'unchanged' : 'written'}`);
    return 0;
}

/** Opens a project for one command. What can't be read is printed. The user may agree to what a window would ask for it. */
export async function openProject(path: string, agrees = false): Promise<{ store: ProjectStore; failures: string[] }> {
    // The error dialog below fills this list while the file is opened, so callers get it complete.
    const failures: string[] = [];
    // Files, dialogs and agreements have to be in place before the project is opened, since
    // loading may already need them.
    provideProjectFiles(projectFilesWithoutWindow(agrees));
    provideProjectDialogs({
        error: text => {
            failures.push(text);
            console.log(`error: ${text}`);
        }
    });
    provideAgreements(nodeAgreements);
    await initProjectEditor();
    const store = ProjectStore.create({ type: 'read-only' });
    await store.openFile(resolve(path));
    return { store, failures };
}

/**
 * An error at `colors/0` reads 'error: colors/0: ' and then the text. Without an object the place
 * is left out.
 */
export function describe({ type, text, object }: Message): string {
    const kind = type === MessageType.ERROR ? 'error' : type === MessageType.WARNING ? 'warning' : 'info';
    return `${kind}: ${object ? `${getObjectPathAsString(object)}: ` : ''}${text}`;
}

/**
 * Only exactly one goes without the 's': '0 errors', '1 error', '2 errors'.
 */
function count(number: number, thing: string): string {
    return `${number} ${thing}${number === 1 ? '' : 's'}`;
}
