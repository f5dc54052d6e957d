/*
 * Builds a project, sends it to a chosen instrument and runs it there, with a debugger connection
 * where the instrument's kind of connection allows one. Starting holds the instrument for one
 * conversation: connect the debugger, upload, end what runs, run. The user can leave during any of
 * these waits, so the steps are separated by checks that throw Left, which ends the start as
 * cancelled. Stopping closes the debugger connection first and then asks the instrument to stop,
 * but only if this run has got as far as having one.
 */
import { connectInstrument, type FlowInstrument, flowInstruments, type InstrumentTalk, talkTo } from '../../../actions/common/instruments/instrument-value.ts';
import type { BuiltAssets } from '../../../build/common/build-assets.ts';
import { reportError, showProgress } from '../../../project/common/dialogs/project-dialogs.ts';
import { RuntimeType } from '../../../project/common/project/project-types.ts';
import type { ConnectionParameters } from '../../../instrument/common/connection-parameters.ts';
import { DebuggedRuntime } from '../debugger/debugged-runtime.ts';
import type { DebuggerConnectionBase } from '../debugger/debugger-connection.ts';
import { registerRuntime } from '../run-modes.ts';
import { StateMachineAction } from '../runtime-base.ts';
import { getAppletFileName, makeRoomToRun, run, stopRunning, uploadToRun } from './run-on-instrument.ts';
import { SocketDebuggerConnection } from './socket-debugger-connection.ts';
import { WebSimulatorDebuggerConnection } from './web-simulator-debugger-connection.ts';

/** Thrown where the user has left the run meanwhile. */
class Left extends Error {}

/** Runs a project on an instrument. */
export class RemoteRuntime extends DebuggedRuntime {
    /**
     * Set once the conversation with the instrument has begun; until then, stopping has nothing to
     * say to it.
     */
    private instrument: FlowInstrument | undefined;
    /** What runs there by this run's wish. */
    private fileName: string | undefined;

    protected async doStartRuntime(isDebuggerActive: boolean): Promise<void> {
        const built = await this.build('compressed');
        if (!built) return;
        const instrument = await flowInstruments().choose({ connect: true });
        if (!instrument) return this.leave();
        const progress = showProgress('Uploading app...');
        try {
            // Leaving may itself make connecting fail, so that is checked first and told as
            // cancelled, not as an error.
            await connectInstrument(instrument).catch(() => {
                this.checkStillWanted();
                throw new Error('Instrument not connected');
            });
            // The instrument is held only for the start, not for as long as the project runs.
            await talkTo(instrument, talk => this.startOn(instrument, talk, built));
            this.transition(isDebuggerActive ? StateMachineAction.PAUSE : StateMachineAction.RUN);
            this.onDebuggerActiveChanged();
            // A connection exists only for Ethernet and the web simulator; on others the project
            // runs without reporting back.
            progress.succeed(this.debuggerConnection ? 'Flow started' : 'Flow started. How it is going is told over Ethernet only');
        } catch (error) {
            progress.fail(error instanceof Left ? 'Cancelled' : `Error: ${(error as Error).message}`);
            this.leave();
        }
    }

    /** The user may leave while the instrument is being waited for: then nothing is started there any more. */
    private checkStillWanted(): void {
        if (this.isStopped) throw new Left();
    }

    private async startOn(instrument: FlowInstrument, talk: InstrumentTalk, built: BuiltAssets): Promise<void> {
        this.checkStillWanted();
        this.instrument = instrument;
        this.setAssetMap(built.GUI_ASSETS_DATA_MAP_JS);
        // Before the flows start, so that nothing of them is missed.
        await this.startDebugger(instrument);
        // Checked again after each wait, since the user may have left during it.
        this.checkStillWanted();
        const name = getAppletFileName(this.projectStore.filePath ?? 'untitled');
        await uploadToRun(instrument, talk, name, { sourceData: built.GUI_ASSETS_DATA });
        this.checkStillWanted();
        await makeRoomToRun(talk);
        this.checkStillWanted();
        // Noted before the command is sent, so that a stop which comes during it already knows
        // which file is meant.
        this.fileName = name;
        await run(talk, name);
        if (!this.isDebuggerActive) this.resume();
    }

    private async startDebugger({ lastConnection }: FlowInstrument): Promise<void> {
        // Without a known connection, or with one of another type, there is no debugger. That is
        // an error only when the user wants to debug; otherwise the project runs without it.
        const connection = lastConnection && this.createDebuggerConnection(lastConnection);
        if (!connection) {
            if (this.isDebuggerActive) throw new Error('The debugger needs an instrument that is connected by Ethernet');
            return;
        }
        // Kept before it is started, so that leaving while it still connects can stop it.
        this.debuggerConnection = connection;
        this.resumeAtStart = !this.isDebuggerActive;
        await connection.start();
    }

    private createDebuggerConnection({ type, ethernetParameters, webSimulatorParameters }: ConnectionParameters): DebuggerConnectionBase | undefined {
        if (type === 'ethernet') return new SocketDebuggerConnection(this, { address: ethernetParameters.address });
        return type === 'web-simulator' ? new WebSimulatorDebuggerConnection(this, webSimulatorParameters.id) : undefined;
    }

    /** The instrument is free for others while the project runs, so it may be busy now. */
    protected async doStopRuntime(notifyUser: boolean): Promise<void> {
        this.debuggerConnection?.stop();
        this.debuggerConnection = undefined;
        this.cleanup();
        // Taken out before the field is cleared, as the conversation below still needs the
        // instrument.
        const { instrument, fileName, error } = this;
        this.instrument = undefined;
        if (!instrument?.isConnected) return;
        // After an error the instrument is not asked to stop anything; the user is told if that is
        // wanted.
        if (error) {
            if (notifyUser) reportError(`Flow stopped with error: ${error}`);
            return;
        }
        try {
            // With the file name, an app that somebody else has started meanwhile goes on running.
            await talkTo(instrument, talk => stopRunning(talk, fileName));
        } catch (failure) {
            // Reported and not thrown, so that a busy or failing instrument does not keep the run
            // from ending.
            reportError(`Error: ${(failure as Error).message}`);
        }
    }

    stop(): void {
        this.leave();
    }
}
// Takes effect when this module is imported.
registerRuntime(RuntimeType.REMOTE, RemoteRuntime);
