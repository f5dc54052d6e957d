/*
 * Builds the project, uploads its script and resources to an instrument, and starts the script
 * there. The build and the choice of the instrument run side by side, and nothing is connected or
 * sent until both are done. A toast reports a build without a usable result, and the progress
 * display reports everything after that.
 */
import { connectInstrument, type FlowInstrument, flowInstruments, talkTo } from '../../../actions/common/instruments/instrument-value.ts';
import { showProgress } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProjectTitle } from '../../../project/common/store/project-file.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { makeRoomToRun, run, uploadToRun } from '../../../runtime/common/remote/run-on-instrument.ts';
import * as toast from '../../../ui/browser/toast/toast.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import { TABS } from '../session/layout/tabs.ts';
import { buildFiles, hasErrors } from './build-commands.ts';

/** Builds the project while the user chooses an instrument, and lets this run it. */
export async function runMicroPythonScript(session: EditorSession): Promise<void> {
    const { store, layoutModels } = session;
    const building = buildFiles(session).then(isAnyWritten => isAnyWritten && !hasErrors(store));
    // It may fail before the user has chosen.
    building.catch(() => {});
    // Without a choice this ends silently, though the build that has begun still runs on.
    const instrument = await flowInstruments().choose({ connect: 'first' });
    if (!instrument) return;
    // The empty catch above only keeps an early failure from counting as unhandled. Awaiting the
    // promise here still throws it to the caller.
    if (!(await building)) {
        layoutModels.selectTab(layoutModels.root, TABS.OUTPUT);
        toast.error('Build error...', { autoClose: false });
        return;
    }
    const progress = showProgress('Uploading ...');
    // Turned into a boolean, so that a failed connection gets its own message, apart from errors
    // of the upload.
    const isConnected = await connectInstrument(instrument).then(() => true, () => false);
    if (!isConnected) return progress.fail('Instrument not connected');
    try {
        await runOn(instrument, store);
        progress.succeed('Script started');
    } catch (error) {
        progress.fail(`Error: ${(error as Error).message}`);
    }
}

async function runOn(instrument: FlowInstrument, store: ProjectStore): Promise<void> {
    const folder = store.getAbsoluteFilePath(store.project!.settings.build.destinationFolder || '.');
    const name = getProjectTitle(store.filePath!);
    await talkTo(instrument, async talk => {
        // A title of "demo" sends demo.res and then demo.py. Both are uploaded before room is made
        // and the script is started by its name.
        for (const file of [`${name}.res`, `${name}.py`]) await uploadToRun(instrument, talk, file, { sourceFilePath: `${folder}/${file}` });
        await makeRoomToRun(talk);
        await run(talk, `${name}.py`);
    });
}
