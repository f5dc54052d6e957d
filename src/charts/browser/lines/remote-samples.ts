/*
 * Gets samples from the main process through a message service, naming the waveform by its place
 * in each request. A source comes only from open, whose answer brings the overview and the range
 * of the whole line. Numbers travel as bytes and are viewed as doubles on arrival, while dots are
 * used as they come.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import type { DotArea } from '../../common/samples/sample-dots.ts';
import type { ColumnRange, SampleSource } from '../../common/samples/sample-source.ts';
import { OVERVIEW_COLUMNS, overviewWidth, samplesService, type WaveformPlace, withoutLogarithm } from '../../common/samples/samples-service.ts';

const service = mainProcess.client(samplesService);

/** Samples that stay in the main process. */
export class RemoteSamples implements SampleSource {
    private constructor(
        readonly place: WaveformPlace,
        readonly overview: NonNullable<SampleSource['overview']>
    ) {}

    /** Completes when the first picture can be drawn. */
    static async open(place: WaveformPlace): Promise<{ source: RemoteSamples; length: number; min: number; max: number }> {
        const { columns, ...range } = await service.open(place);
        // Starts at sample 0 and is there from the beginning, so ShownSamples has something to
        // show before its first request is answered.
        const overview = { first: 0, width: overviewWidth(range.length), count: OVERVIEW_COLUMNS, numbers: toNumbers(columns) };
        return { source: new RemoteSamples(place, overview), ...range };
    }

    async columns(range: ColumnRange): Promise<Float64Array> {
        return toNumbers(await service.columns(this.place, range));
    }

    async samples(from: number, to: number): Promise<Float64Array> {
        return toNumbers(await service.samples(this.place, { from, to }));
    }

    async values(from: number, to: number): Promise<Float64Array> {
        return toNumbers(await service.samples(withoutLogarithm(this.place), { from, to }));
    }

    dots(area: DotArea): Promise<Uint8Array> {
        return service.dots(this.place, area);
    }
}

/**
 * The bytes may be a part of a larger buffer, so offset and length must go along: 80 bytes become
 * 10 numbers. The offset must be a multiple of 8, or the constructor throws.
 */
const toNumbers = ({ buffer, byteOffset, byteLength }: Uint8Array): Float64Array => new Float64Array(buffer, byteOffset, byteLength / Float64Array.BYTES_PER_ELEMENT);
