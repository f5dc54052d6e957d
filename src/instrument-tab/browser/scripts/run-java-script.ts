import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { runScript } from '../../../platform/browser/scripts/run-script.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { createJavaScriptModules } from './java-script-modules.ts';
import { JavaScriptSession } from './java-script-session.ts';
import { ScriptConnection } from './script-connection.ts';

/**
 * Runs a script, which takes and releases the instrument's lock itself; one that fails is relieved of it. The history
 * shows the run with its outcome. `onStart` hears of the session, by which the script can be asked to stop.
 */
export async function runJavaScript(instrument: InstrumentObject, shortcut: IShortcut, onStart: (session: JavaScriptSession) => void): Promise<void> {
    const session = await JavaScriptSession.start(instrument, shortcut);
    onStart(session);
    const connection = new ScriptConnection(instrument);
    try {
        await runScript(shortcut.action.data, createJavaScriptModules(session, connection, instrument));
        await session.finish();
        void connection.finish({ hasFailed: false });
    } catch (error) {
        void connection.finish({ hasFailed: true });
        session.scriptError = (error as Error).message;
        throw error;
    } finally {
        session._scriptDone = true;
    }
}
