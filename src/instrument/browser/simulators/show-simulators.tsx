/*
 * Puts each simulator of the mirrored list that no window shows yet into a floating panel, and
 * takes the panel away once the simulator leaves the list. An autorun starts one run of `show` per
 * simulator; the run waits until the instrument is known here, asks the main process whether this
 * window gets to show it, and only then looks up the page's folder. The autorun and the runs share
 * a set of ids, which keeps a change of the list from starting a second run for the same
 * simulator.
 */
import { autorun, when } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import type { FloatingPanel } from '../../../ui/browser/dialog/floating-panel.ts';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import type { Size } from '../../../ui/browser/popover/place.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { instrumentExtensionsService } from '../../common/extension/instrument-extensions-service.ts';
import { simulatorPanelId } from '../../common/instrument-keys.ts';
import { webSimulatorsMirror, webSimulatorsService } from '../../common/web-simulators-service.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { instruments } from '../instruments.ts';
import { SimulatorFrame } from './simulator-frame.tsx';

/** The window in which an instrument was connected shows its simulator. Others wait for so many milliseconds, and show it when that one doesn't. */
const COURTESY = 300;

const DEFAULT_SIZE: Size = { width: 640, height: 480 };
const HEADER_HEIGHT = 36;

const service = mainProcess.client(webSimulatorsService);
const state = mirror(webSimulatorsMirror);

/** The simulators that this window shows, or will. */
const shown = new Set<string>();

const isOpen = (id: string) => state.simulators.some(simulator => simulator.id === id);
const findInstrument = (id: string) =>
    [...instruments.values()].find(({ lastConnection }) => lastConnection?.type === 'web-simulator' && lastConnection.webSimulatorParameters.id === id);

async function show(id: string): Promise<void> {
    // Stands before the first await, so that the autorun finds the id if the list changes while
    // this run is still waiting.
    shown.add(id);
    try {
        if (!document.hasFocus()) await delay(COURTESY);
        // A simulator that goes ends the wait too; otherwise a run whose instrument never turns up
        // would hang and keep its id in the set.
        await when(() => !isOpen(id) || findInstrument(id) !== undefined);
        const instrument = findInstrument(id);
        const simulator = instrument?.getConnectionProperty()?.webSimulator;
        // The main process is asked last, so this window makes its claim only when it has an
        // instrument and a simulator to show.
        if (!instrument || !simulator || !(await service.show(id))) return;
        const folder = await mainProcess.client(instrumentExtensionsService).findSimulator(instrument.instrumentExtensionId);
        // The simulator may have gone during the requests before this.
        if (!isOpen(id)) return;
        const size = { width: simulator.width ?? DEFAULT_SIZE.width, height: simulator.height ?? DEFAULT_SIZE.height };
        const panel = openPanel(id, instrument, size, <SimulatorFrame id={id} address={folder + simulator.src} title={instrument.name} />);
        await when(() => !isOpen(id));
        panel.close();
    } finally {
        // Reached on each way out, failures included. The set isn't observable, so this alone
        // doesn't rerun the autorun; the next change of the list does.
        shown.delete(id);
    }
}

/** Whoever closes the panel switches the instrument off. */
function openPanel(id: string, instrument: InstrumentObject, { width, height }: Size, content: React.ReactNode): FloatingPanel {
    const proportion = height / width;
    // The narrowest limit wins. For 640 by 480 in a window of 1200 by 800, these are 640, 600 and
    // (720 - 36) / 0.75 = 912, so the panel is 600 wide and 600 * 0.75 + 36 = 486 high.
    const ownWidth = Math.round(Math.min(width, innerWidth / 2, (innerHeight * 0.9 - HEADER_HEIGHT) / proportion));
    const [panel] = showDialog(content, {
        floatingPanel: {
            id: simulatorPanelId(instrument.uuid),
            title: `[${instrument.id}] ${instrument.name}`,
            width: ownWidth,
            height: ownWidth * proportion + HEADER_HEIGHT,
            contentSize: { width, height },
            modeless: true,
            controls: ['fold', 'close'],
            closeTitle: 'Close and disconnect',
            // When the user closes the panel, the simulator is still in the list and the
            // instrument is switched off. When `show` closes it, the simulator has left the list
            // already, and nothing more is done.
            onclosed: () => isOpen(id) && void tellFailure(() => instrument.connection.switchOff())
        }
    });
    return panel!;
}

/** Each simulator that an instrument is connected to has a panel in one of the windows. Some are there already: this runs at once. */
autorun(() => {
    for (const { id, isShown } of state.simulators) if (!isShown && !shown.has(id)) void tellFailure(() => show(id));
});
