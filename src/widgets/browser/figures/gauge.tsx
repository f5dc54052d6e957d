/*
 * Draws a gauge widget as a Plotly indicator. On each call of makeFigure the value and the two
 * ends of the range are read from the flow context, layOutGauge turns them and the size into
 * margin, marks and size of the number, and the trace is put together from both. FigureView gets
 * makeFigure as a property, and the colours reach the figure as its argument.
 */
import { observer } from 'mobx-react-lite';
import { textWidth } from '../../../charts/browser/axes/text-width.ts';
import type { FigureColors } from '../../../charts/browser/figures/figure-theme.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { getShownNumber } from '../../../pages/common/drawing/property-values.ts';
import { GaugeWidget } from '../../common/figures/gauge.ts';
import { FigureView } from './figure-view.tsx';
import { LABEL_SIZE, layOutGauge, type MeasureText, TITLE_SIZE } from './gauge-layout.ts';

/** Dashboards write all digits in the same width. */
const measureIn =
    (font: string): MeasureText =>
    (text, size) =>
        textWidth(text.replace(/\d/g, '0'), `600 ${size}px ${font}`);

/** As the library writes it in its format "f". */
const writeReading = (value: number): string => value.toFixed(6).replace(/\.?0+$/, '');

const Gauge = observer(({ component: gauge, flowContext, width, height, children }: ComponentViewProps<GaugeWidget>) => {
    const makeFigure = ({ fill, track, text, muted, font }: FigureColors) => {
        // The style may colour the dial.
        gauge.style.getClassNames(flowContext);
        const { title, color, margin } = gauge;
        const value = getShownNumber(flowContext, gauge, 'data', 0.5);
        // An end without a number falls back to 0 or 1, so layout and axis share one range with
        // two numbers.
        const range = [getShownNumber(flowContext, gauge, 'minRange', 0) ?? 0, getShownNumber(flowContext, gauge, 'maxRange', 1) ?? 1] as const;
        // Only measured, to find a size that fits; the library writes the number itself from the
        // value. 0.5 becomes "0.500000" and then "0.5", and 20 becomes "20".
        const reading = value === undefined ? '' : writeReading(value);
        const layout = layOutGauge({ width, height, margin, hasTitle: Boolean(title), range, reading }, measureIn(font));
        const marks = { tickmode: 'array', tickvals: layout.marks.map(({ value }) => value), ticktext: layout.marks.map(({ text }) => text) };
        // Without a value the mode leaves out the number, and the bar stands at the start of the
        // range, so the dial looks empty.
        const trace = {
            type: 'indicator',
            mode: value === undefined ? 'gauge' : 'gauge+number',
            value: value ?? range[0],
            title: { text: title, font: { size: TITLE_SIZE, color: text, weight: 600 } },
            number: { valueformat: 'f', font: { size: layout.readingSize, color: text, weight: 600 } },
            gauge: {
                axis: { range, tickcolor: color, tickfont: { size: LABEL_SIZE, color: muted }, ...marks },
                bar: { color: fill || color, thickness: 1 },
                bgcolor: track,
                borderwidth: 0
            }
        };
        return { data: [trace], layout: { margin: layout.margin }, config: { displayModeBar: false, autosizable: false } };
    };
    return (
        <>
            <FigureView isRunning={flowContext.flowState !== undefined} width={width} height={height} makeFigure={makeFigure} />
            {children}
        </>
    );
});
registerView(GaugeWidget, Gauge);
