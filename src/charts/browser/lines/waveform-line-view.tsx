import { autorun } from 'mobx';
import { useLayoutEffect, useRef } from 'react';
import { globalViewOptions, isOnBlack } from '../options/global-view-options.ts';
import { readableOnChart } from './chart-ground.ts';
import { drawWaveform } from './waveform-drawing.ts';
import type { WaveformLineController } from './waveform-line-controller.tsx';

export interface WaveformLineViewProps {
    waveformLineController: WaveformLineController;
    /** For a dark ground and for a light one; without them the colours of the y axis. */
    color?: string | undefined;
    colorInverse?: string | undefined;
    /** Stands at the end of the line when the chart has several. */
    label?: string | undefined;
}

/** The line of a waveform with any number of samples, on a canvas over the whole plot. */
export function WaveformLineView({ waveformLineController: line, color, colorInverse, label }: WaveformLineViewProps) {
    const canvas = useRef<HTMLCanvasElement>(null);
    useLayoutEffect(() => {
        return autorun(() => {
            const { chartsController, lineControllers } = line.chartController;
            const model = line.yAxisController.axisModel;
            drawWaveform(canvas.current!, {
                line,
                color: readableOnChart(isOnBlack() ? (color ?? model.color) : (colorInverse ?? model.colorInverse)),
                algorithm: globalViewOptions.renderAlgorithm,
                label: lineControllers.length > 1 && chartsController.mode !== 'preview' ? label : undefined
            });
        });
    }, [line, color, colorInverse, label]);
    return <canvas ref={canvas} className="chart-line" />;
}
