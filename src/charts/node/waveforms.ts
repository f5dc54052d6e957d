import type { WaveformPlace } from '../common/samples/samples-service.ts';
import { prepareSamples, type SharedSamples } from './prepare-samples.ts';
import { SamplePyramid } from '../common/samples/sample-pyramid.ts';
import { initValuesAccesor, type WaveformModel } from '../common/samples/waveform-model.ts';
import { RecentlyUsed } from './recently-used.ts';

/** Gives the bytes that stand at an address; nothing when there are none. */
export type WaveformLoader = (address: string) => Promise<SharedArrayBuffer | undefined>;

export interface LoadedWaveform {
    shared: SharedSamples;
    samples: WaveformModel;
    pyramid: SamplePyramid;
}

const loaders = new Map<string, WaveformLoader>();

/** Features that keep samples tell by this how they are read. */
export function registerWaveformLoader(kind: string, load: WaveformLoader): () => void {
    loaders.set(kind, load);
    return () => void loaders.delete(kind);
}

/** Columns of the same data log share its bytes. */
const bytesOfPlaces = new RecentlyUsed<SharedArrayBuffer | undefined>(bytes => bytes?.byteLength ?? 0);
const waveforms = new RecentlyUsed<LoadedWaveform>(({ shared, pyramid }) => shared.bytes.byteLength + pyramid.fields.byteLength);

/** The bytes as they are kept. */
export async function loadBytes(kind: string, address: string): Promise<SharedArrayBuffer | undefined> {
    const load = loaders.get(kind);
    if (!load) throw new Error(`Nobody keeps samples of the kind "${kind}"`);
    return bytesOfPlaces.get(`${kind}:${address}`, () => load(address));
}

/** The samples with their pyramid. What was used lately is still there. */
export function loadWaveform({ kind, address, description }: WaveformPlace): LoadedWaveform | Promise<LoadedWaveform> {
    return waveforms.get(JSON.stringify([kind, address, description]), async () => {
        const bytes = await loadBytes(kind, address);
        const { pyramid, ...shared } = await prepareSamples({ bytes: bytes ?? new SharedArrayBuffer(0), description });
        const samples = initValuesAccesor({ ...shared.description, values: new Uint8Array(shared.bytes) });
        return { shared, samples, pyramid: new SamplePyramid(samples, new Float64Array(pyramid)) };
    });
}
