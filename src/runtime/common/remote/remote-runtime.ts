import { delay } from '../../../base/common/delay.ts';
import { getFileName } from '../../../base/common/file-names.ts';
import type { BuiltAssets } from '../../../build/common/build-assets.ts';
import { reportError, showProgress } from '../../../project/common/dialogs/project-dialogs.ts';
import { RuntimeType } from '../../../project/common/project/project-types.ts';
import { DebuggedRuntime } from '../debugger/debugged-runtime.ts';
import { registerRuntime } from '../run-modes.ts';
import { StateMachineAction } from '../runtime-base.ts';
import { instrumentAccess, type InstrumentLines, type TargetInstrument } from './instrument-access.ts';
import { SocketDebuggerConnection } from './socket-debugger-connection.ts';

const FOLDER = '/Scripts';
const ATTEMPTS = 10;
const ATTEMPT_INTERVAL = 100;

/** Thrown where the user has left the run meanwhile. */
class Left extends Error {}

/** Runs a project on an instrument. */
export class RemoteRuntime extends DebuggedRuntime {
    private instrument: TargetInstrument | undefined;

    protected async doStartRuntime(isDebuggerActive: boolean): Promise<void> {
        const built = await this.build('compressed');
        if (!built) return;
        const instrument = await instrumentAccess().chooseInstrument(this.projectStore);
        if (!instrument) return this.leave();
        const progress = showProgress('Uploading app...');
        try {
            await this.connect(instrument);
            await instrument.talk(lines => this.startOn(instrument, lines, built));
            this.transition(isDebuggerActive ? StateMachineAction.PAUSE : StateMachineAction.RUN);
            this.onDebuggerActiveChanged();
            progress.succeed('Flow started');
        } catch (error) {
            progress.fail(error instanceof Left ? 'Cancelled' : `Error: ${(error as Error).message}`);
            this.leave();
        }
    }

    /** The user may leave while the instrument is being waited for: then nothing is started there any more. */
    private checkStillWanted(): void {
        if (this.isStopped) throw new Left();
    }

    private async connect(instrument: TargetInstrument): Promise<void> {
        if (!instrument.isConnected) instrument.connect();
        for (let attempt = 0; attempt < ATTEMPTS && !instrument.isConnected; attempt++) await delay(ATTEMPT_INTERVAL);
        this.checkStillWanted();
        if (!instrument.isConnected) throw new Error('Instrument not connected');
    }

    private async startOn(instrument: TargetInstrument, lines: InstrumentLines, built: BuiltAssets): Promise<void> {
        this.checkStillWanted();
        this.instrument = instrument;
        this.setAssetMap(built.GUI_ASSETS_DATA_MAP_JS);
        // Before the flows start, so that nothing of them is missed.
        await this.startDebugger(instrument);
        this.checkStillWanted();
        const name = `${getFileName(this.projectStore.filePath ?? 'untitled').replace(/\.qel-project$/i, '')}.app`;
        await lines.upload({ name, folder: FOLDER, data: built.GUI_ASSETS_DATA });
        this.checkStillWanted();
        await lines.command('SYST:DEL 100');
        if (await isScriptRunning(lines)) {
            await lines.command('SCR:STOP');
            await lines.command('SYST:DEL 100');
        }
        this.checkStillWanted();
        await lines.command(`SCR:RUN "${FOLDER}/${name}"`);
        if (!this.isDebuggerActive) this.resume();
    }

    private async startDebugger({ debuggerAddress }: TargetInstrument): Promise<void> {
        if (!debuggerAddress) return;
        const connection = new SocketDebuggerConnection(this, debuggerAddress);
        this.debuggerConnection = connection;
        this.resumeAtStart = !this.isDebuggerActive;
        await connection.start();
    }

    /** The instrument is free for others while the project runs, so it may be busy now. */
    protected async doStopRuntime(notifyUser: boolean): Promise<void> {
        this.debuggerConnection?.stop();
        this.debuggerConnection = undefined;
        this.cleanup();
        const { instrument, error } = this;
        this.instrument = undefined;
        if (!instrument?.isConnected) return;
        if (error) {
            if (notifyUser) reportError(`Flow stopped with error: ${error}`);
            return;
        }
        try {
            await instrument.talk(async lines => {
                if (await isScriptRunning(lines)) await lines.command('SCR:STOP');
            });
        } catch (failure) {
            reportError(`Error: ${(failure as Error).message}`);
        }
    }

    stop(): void {
        this.leave();
    }
}
registerRuntime(RuntimeType.REMOTE, RemoteRuntime);

async function isScriptRunning(lines: InstrumentLines): Promise<boolean> {
    const answer = await lines.query('SCR:RUN?');
    return answer !== undefined && answer !== null && answer !== '' && answer !== '""';
}
