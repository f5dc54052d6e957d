import type { AxisController } from '../../../charts/browser/axes/axis-controller.ts';
import { WaveformLineController } from '../../../charts/browser/lines/waveform-line-controller.tsx';

/** Of the height of the chart, free above and below each line. */
const GAP = 0.05;

/** The line of a digital channel: each has a band of the chart for itself, the first the highest. */
export class BandLineController extends WaveformLineController {
    private band = { index: 0, count: 1 };

    setBand(index: number, count: number): this {
        this.band = { index, count };
        return this;
    }

    override get yAxisController(): AxisController {
        const base = super.yAxisController;
        const { index, count } = this.band;
        const bottom = 1 - (index + 1) / count + GAP;
        const height = 1 / count - 2 * GAP;
        const scale = base.scale * height;
        const from = (base.from - bottom) / height;
        // All else is that of the chart's axis.
        return Object.create(base, {
            from: { value: from },
            to: { value: (base.to - bottom) / height },
            scale: { value: scale },
            valueToPx: { value: (value: number) => (value - from) * scale },
            pxToValue: { value: (px: number) => from + px / scale }
        }) as AxisController;
    }
}
