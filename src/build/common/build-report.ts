import { delay } from '../../base/common/delay.ts';
import { messageOf } from '../../base/common/error-message.ts';
import { type Message, MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { BuildException } from './build-exception.ts';

/* What the Output section tells of a build. */

/** Time for the page to show that something is at work, in milliseconds. */
const PAUSE = 50;

/** What is at work for each project: the next thing begins when it has ended, so that the Output section tells one story. */
const atWork = new WeakMap<ProjectStore, Promise<void>>();

/** Does the work while the Output section shows that it goes on, and what becomes of it. */
export function report(store: ProjectStore, isNeeded: boolean, work: (write: (text: string) => void) => Promise<void>): Promise<void> {
    const done = (atWork.get(store) ?? Promise.resolve()).then(() => reportNow(store, isNeeded, work));
    atWork.set(store, done);
    return done;
}

async function reportNow(store: ProjectStore, isNeeded: boolean, work: (write: (text: string) => void) => Promise<void>): Promise<void> {
    const output = store.outputSectionsStore;
    const write = (text: string) => output.write(Section.OUTPUT, MessageType.INFO, text);
    output.clear(Section.OUTPUT);
    if (!isNeeded) return write('Nothing to build!');
    output.setLoading(Section.OUTPUT, true);
    try {
        await delay(PAUSE);
        await work(write);
    } catch (error) {
        const isExpected = error instanceof BuildException;
        if (!isExpected) console.error(error);
        const text = isExpected ? error.message : `Module build error: ${messageOf(error)}`;
        output.write(Section.OUTPUT, MessageType.ERROR, text, isExpected ? error.object : undefined);
        writeCounts(store);
    } finally {
        output.setLoading(Section.OUTPUT, false);
    }
}

/** "2 errors and 1 warning detected", and what the checks have found besides. */
export function writeCounts({ outputSectionsStore }: ProjectStore, found: readonly Message[] = []): void {
    const { numErrors, numWarnings } = outputSectionsStore.getSection(Section.OUTPUT);
    const write = (text: string) => outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, text);
    const count = (number: number, thing: string) => `${number || 'no'} ${thing}${number > 1 ? 's' : ''}`;
    const countBoth = (errors: number, warnings: number) => `${count(errors, 'error')} and ${count(warnings, 'warning')}`;
    const countFound = (type: MessageType) => found.filter(message => message.type === type).length;
    write(`${countBoth(numErrors, numWarnings).replace(/^n/, 'N')} detected`);
    if (found.length > 0) write(`The checks find ${countBoth(countFound(MessageType.ERROR), countFound(MessageType.WARNING))} in the project`);
}

export function writeEnd(write: (text: string) => void, start: number, outcome: string): void {
    write(`Build duration: ${Math.round(performance.now() - start) / 1000} seconds`);
    write(`Build ${outcome} at ${new Date().toLocaleString()}`);
}
