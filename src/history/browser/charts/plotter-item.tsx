/*
 * Shows numbers plotted by an instrument with the charts of a data log. Only two steps differ from
 * DlogWaveform: what makes the address change, and which service describes the bytes. Loading,
 * drawing and export are inherited.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { DlogDescription } from '../../common/dlog/decode-dlog.ts';
import { samplesAddress } from '../../common/history-files-service.ts';
import { plotterService } from '../../common/plotter/plotter-service.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import { DlogWaveform } from './dlog-item.tsx';

const service = mainProcess.client(plotterService);

/** Lines of numbers that came from an instrument. The chart grows while they come. */
export class PlotterHistoryItem extends DlogWaveform {
    /** Other points may be as many. */
    protected override get address(): string | undefined {
        // The count of points goes into the address, so each change of it asks for a new
        // description. Without a count the file's length takes its place.
        const { totalNumPoints } = this.messageObject;
        return this.transferSucceeded ? samplesAddress(this.store.storeName, this.id, totalNumPoints ?? this.fileLength) : undefined;
    }

    protected override describe(address: string): Promise<DlogDescription | null> {
        // The names come from the row's message; a row without them passes an empty list.
        return service.describe(address, this.messageObject['variableNames'] ?? []);
    }
}

registerHistoryItem({ accepts: ['instrument/plotter'], create: (...row) => new PlotterHistoryItem(...row) });
