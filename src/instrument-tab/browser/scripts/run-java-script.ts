import { runScript } from '../../../platform/browser/scripts/run-script.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { createJavaScriptModules } from './java-script-modules.ts';
import { JavaScriptSession } from './java-script-session.ts';
import type { RunningShortcut } from './running-shortcut.ts';
import { ScriptConnection } from './script-connection.ts';

/**
 * Runs a script, which takes and releases the instrument's lock itself; one that fails is relieved of it. The history
 * shows the run with its outcome. A script that is stopped can't reach the instrument any more.
 */
export async function runJavaScript(running: RunningShortcut, shortcut: IShortcut): Promise<void> {
    const { instrument } = running;
    const session = await JavaScriptSession.start(instrument, shortcut);
    const connection = new ScriptConnection(instrument, `the script "${shortcut.name}"`);
    running.onStop = () => {
        session._stop();
        connection.stop();
    };
    const run = async () => {
        await runScript(shortcut.action.data, createJavaScriptModules(session, connection, instrument));
        await session.finish();
    };
    try {
        await Promise.race([run(), running.abandoned]);
        void connection.finish({ hasFailed: false });
    } catch (error) {
        void connection.finish({ hasFailed: true });
        session.scriptError = (error as Error).message;
        throw error;
    } finally {
        session._scriptDone = true;
        if (running.isStopping) session.close();
    }
}
