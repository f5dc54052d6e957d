import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { type FigureColors, makeFigureTemplate, readFigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { Plot } from '../../../charts/browser/figures/plot.tsx';
import type { Figure } from '../../../charts/browser/figures/plotly.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import './figure-view.css';

/** The library can draw nothing smaller. While somebody types its height, a widget shows a part of the figure. */
const LEAST_SIZE = 20;

interface Props {
    isRunning: boolean;
    width: number;
    height: number;
    /** Called while drawing, and only while the figure is seen: a hidden one costs nothing. */
    makeFigure: (colors: FigureColors) => Figure | undefined;
    onView?: (layout: Figure['layout']) => void;
}

/** A figure of the plotting library in the size of its widget and in the look of the page. */
export const FigureView = observer(function FigureView({ isRunning, width, height, makeFigure, onView }: Props) {
    const element = useRef<HTMLDivElement>(null);
    const isSeen = useIsSeen(element);
    const last = useRef<ReactNode>(null);
    if (isSeen && element.current) {
        const colors = readFigureColors(element.current);
        const figure = makeFigure(colors);
        const size = { width: Math.max(width, LEAST_SIZE), height: Math.max(height, LEAST_SIZE) };
        last.current = figure && <ThemedPlot figure={figure} colors={colors} {...size} onView={onView} />;
    }
    return (
        <div ref={element} className={classNames('Brivon_Plotly', isRunning && 'interactive')} style={{ width, height }}>
            {last.current}
        </div>
    );
});

function useIsSeen(element: { readonly current: HTMLElement | null }): boolean {
    const [isSeen, setSeen] = useState(false);
    useLayoutEffect(() => {
        const observer = new IntersectionObserver(entries => setSeen(entries.at(-1)!.isIntersecting));
        observer.observe(element.current!);
        return () => observer.disconnect();
    }, [element]);
    return isSeen;
}

interface ThemedPlotProps extends Pick<Props, 'width' | 'height' | 'onView'> {
    figure: Figure;
    colors: FigureColors;
}

function ThemedPlot({ figure: { data, layout, config }, colors, width, height, onView }: ThemedPlotProps) {
    const { tools, ...template } = makeFigureTemplate(colors, { data, layout, config }, { width, height });
    const margin = fitMargin({ ...template.layout.margin, ...layout['margin'] }, width, height);
    return (
        <div style={{ '--tools-left': `${tools.left}px`, '--tools-top': `${tools.top}px` } as CSSProperties}>
            <Plot data={data} layout={{ template, uirevision: 'kept', ...layout, ...margin, width, height }} config={{ ...config, responsive: false }} onView={onView} />
        </div>
    );
}

/** The library fails without any room for the axes, which a widget has while somebody types its height. */
const LEAST_ROOM = 10;

/** A smaller margin, if the widget is too small for its own. */
function fitMargin({ l = 0, r = 0, t = 0, b = 0 }: Record<string, number>, width: number, height: number): { margin?: object } {
    const fit = (length: number, margins: number) => Math.max(0, length - LEAST_ROOM) / (margins || 1);
    const [across, down] = [fit(width, l + r), fit(height, t + b)].map(part => Math.min(1, part)) as [number, number];
    return across < 1 || down < 1 ? { margin: { l: l * across, r: r * across, t: t * down, b: b * down } } : {};
}
