import { useEffect, useRef } from 'react';
import { type Figure, loadPlotly, type Plotly } from './plotly.ts';
import { useDrawing } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';

interface Props extends Figure {
    /** Hears of the layout when the user has changed what is in view. */
    onView?: ((layout: Figure['layout']) => void) | undefined;
}

/** Draws a figure. Without a size in its layout, it fills the element around it. */
export function Plot({ data, layout, config, onView }: Props) {
    const viewListener = useRef(onView);
    viewListener.current = onView;
    const element = useRef<HTMLDivElement>(null);
    const drawing = useRef(useDrawing());
    const used = useRef<Plotly | undefined>(undefined);
    useEffect(() => {
        let isWanted = true;
        const draw = async () => {
            const plotly = await loadPlotly(data);
            if (!isWanted) return;
            const isNew = used.current !== plotly;
            if (isNew) used.current?.purge(element.current!);
            used.current = plotly;
            // The library writes into what it is given.
            const drawFigure = async () =>
                drawing.current(() => plotly.react(element.current!, structuredClone(data), structuredClone(layout), { responsive: true, displaylogo: false, ...config }));
            // What it can't draw, which it tells at once or later, leaves the figure before.
            const plot = await drawFigure().catch((error: unknown) => console.error('A figure could not be drawn:', error));
            if (isNew) plot?.on('plotly_relayout', () => viewListener.current?.(plot.layout));
        };
        draw().catch(showFailure);
        return () => void (isWanted = false);
    }, [data, layout, config]);
    useEffect(() => {
        const drawn = element.current!;
        return () => used.current?.purge(drawn);
    }, []);
    return <div ref={element} style={{ width: '100%', height: '100%' }} />;
}
