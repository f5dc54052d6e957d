import { useEffect, useRef } from 'react';
import { type Figure, loadPlotly, type Plotly } from './plotly.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';

/** Draws a figure. Without a size in its layout, it fills the element around it. */
export function Plot({ data, layout, config }: Figure) {
    const element = useRef<HTMLDivElement>(null);
    const used = useRef<Plotly | undefined>(undefined);
    useEffect(() => {
        let isWanted = true;
        const draw = async () => {
            const plotly = await loadPlotly(data);
            if (!isWanted) return;
            if (used.current !== plotly) used.current?.purge(element.current!);
            used.current = plotly;
            // The library writes into what it is given.
            await plotly.react(element.current!, structuredClone(data), structuredClone(layout), { responsive: true, displaylogo: false, ...config });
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
