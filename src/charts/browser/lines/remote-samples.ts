import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { DotArea } from '../../common/samples/sample-dots.ts';
import type { ColumnRange, SampleSource } from '../../common/samples/sample-source.ts';
import { samplesService, type WaveformPlace, type WaveformRange } from '../../common/samples/samples-service.ts';

const service = mainProcess.client(samplesService);

/** Samples that stay in the main process. */
export class RemoteSamples implements SampleSource {
    constructor(readonly place: WaveformPlace) {}

    /** How many there are, the smallest and the largest. */
    getRange(): Promise<WaveformRange> {
        return service.getRange(this.place);
    }

    async columns(range: ColumnRange): Promise<Float64Array> {
        return toNumbers(await service.columns(this.place, range));
    }

    async samples(from: number, to: number): Promise<Float64Array> {
        return toNumbers(await service.samples(this.place, { from, to }));
    }

    dots(area: DotArea): Promise<Uint8Array> {
        return service.dots(this.place, area);
    }
}

const toNumbers = ({ buffer, byteOffset, byteLength }: Uint8Array): Float64Array => new Float64Array(buffer, byteOffset, byteLength / Float64Array.BYTES_PER_ELEMENT);
