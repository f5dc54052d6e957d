import { startProgram } from '../../base/node/programs/start-program.ts';
import { isProjectFile } from '../../platform/common/windows/project-files.ts';

export interface Ends {
    /** Ends the application if no window objects. */
    quit: (options?: { restart?: boolean }) => Promise<void>;
    /** Ends it without a question. */
    end: () => Promise<void>;
}

/** `closeWindows` answers false when one of them stays. The steps end one part of the application after the other. */
export function prepareEnd(closeWindows: () => Promise<boolean>, steps: readonly (() => unknown)[]): Ends {
    let ending: Promise<void> | undefined;
    let hasRestarted = false;
    const end = () => (ending ??= inOrder(steps));
    const quit = async ({ restart = false } = {}) => {
        if (!(await closeWindows())) return;
        await end();
        // The button may have been pressed twice.
        if (!restart || hasRestarted) return;
        hasRestarted = true;
        startAgain();
    };
    return { quit, end };
}

/** One that fails must not keep the next start from having the folder. */
async function inOrder(steps: readonly (() => unknown)[]): Promise<void> {
    for (const step of steps) {
        try {
            await step();
        } catch (error) {
            console.error('The application did not end properly:', error);
        }
    }
}

/** A project that was named on the command line has its tab already, or was closed. */
function startAgain(): void {
    const words = process.argv.slice(1).filter((word, index) => index === 0 || !isProjectFile(word));
    startProgram(process.execPath, words, { stdio: 'inherit', ends: 'any-time' }).unref();
}
