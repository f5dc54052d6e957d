import { InstrumentFiles } from './instrument-files.ts';
import { SystemModel } from './system-model.ts';

/** One output of the simulated power supply, with the load that hangs on it. */
export interface Channel {
    /** Set values, in volt and ampere. */
    voltage: number;
    current: number;
    output: boolean;
    /** In ohm. */
    load: number;
    /** Steps that the output can go through by itself. */
    list: { dwell: number[]; voltage: number[]; current: number[] };
}

export const MAX_VOLTAGE = 40;
export const MAX_CURRENT = 5;

/** A power supply with two outputs and the meters that read them. */
export class BenchModel {
    channels: Channel[] = [];
    readonly files = new InstrumentFiles();
    readonly system = new SystemModel(this.files);
    upload: { path: string; chunks: Buffer[] } | undefined;

    constructor() {
        this.reset();
    }

    reset(): void {
        this.channels = [
            { voltage: 0, current: 1, output: false, load: 22, list: { dwell: [1], voltage: [0], current: [0] } },
            { voltage: 0, current: 1, output: false, load: 100, list: { dwell: [1], voltage: [0], current: [0] } }
        ];
    }

    /** What the meters of an output read: the set voltage, unless the load draws more than the set current. */
    measure(index: number): { voltage: number; current: number } {
        const { voltage, current, output, load } = this.channels[index];
        const drawn = output ? Math.min(voltage / load, current) : 0;
        return { voltage: drawn * load + noise(0.0004), current: drawn + noise(0.00005) };
    }

    /** A voltage over time as an oscilloscope would show it: 50 Hz ripple on the output's voltage. */
    waveform(index: number, points: number): Float32Array {
        const { voltage } = this.measure(index);
        return Float32Array.from({ length: points }, (_, point) => voltage + 0.05 * Math.sin((2 * Math.PI * point) / 500) + noise(0.002));
    }
}

/** About normally distributed, with the given deviation. */
function noise(deviation: number): number {
    return (Math.random() + Math.random() + Math.random() - 1.5) * 2 * deviation;
}
