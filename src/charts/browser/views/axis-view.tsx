import { observer } from 'mobx-react-lite';
import type { AxisController } from '../axes/axis-controller.ts';
import { ZoomButtons } from './zoom-buttons.tsx';

/** Between a label and the plot. */
const LABEL_DISTANCE = 6;
/** From the middle of a line of text to its foot. */
const HALF_LETTER = 4;

/** What stands beside a y axis: labels and zoom buttons. */
export const AxisView = observer(function AxisView({ axisController: axis }: { axisController: AxisController }) {
    const { chartsController, position, isDigital } = axis;
    const { viewOptions, chartLeft, chartRight, chartTop, chartBottom, minLeftMargin, minRightMargin } = chartsController;
    if (isDigital) return null;
    const isLeft = position === 'y';
    const x = Math.round(isLeft ? chartLeft - LABEL_DISTANCE : chartRight + LABEL_DISTANCE);
    const middle = (chartTop + chartBottom) / 2;
    const buttonX = isLeft ? chartLeft - minLeftMargin + 16 : chartRight + minRightMargin - 48;
    return (
        <g className="chart-axis qel-flow-editor-capture-pointers">
            {viewOptions.showAxisLabels && areLabelsSteady(axis) && (
                <g className="chart-labels" textAnchor={isLeft ? 'end' : 'start'}>
                    {axis.ticks.map(({ px, label, textColor }, index) =>
                        label && px >= -0.5 && px <= axis.distancePx + 0.5 ? (
                            <text key={index} x={x} y={Math.round(chartBottom - px) + HALF_LETTER} fill={textColor}>
                                {label}
                            </text>
                        ) : null
                    )}
                </g>
            )}
            <ZoomButtons axisController={axis} zoomIn={{ x: buttonX, y: middle - 32 }} zoomOut={{ x: buttonX, y: middle }} />
        </g>
    );
});

/** The values of fixed lines change with every step of an animation. */
export const areLabelsSteady = ({ chartsController, isAnimationActive }: AxisController): boolean =>
    chartsController.viewOptions.axesLines.type === 'dynamic' || !isAnimationActive;
