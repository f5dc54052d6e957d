/*
 * Lays out the charts of a list below a toolbar that holds the edit action, the tools passed in as
 * children and the common display tools. The charts controller comes from the parent, and the
 * tools act on that same controller. The chosen display option is written to shared state, from
 * which the parent views build another controller. Zooming to the values goes through the vertical
 * axes one by one and leaves the horizontal axis alone.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { clamp } from '../../../base/common/numbers.ts';
import type { AxisController } from '../../../charts/browser/axes/axis-controller.ts';
import type { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import { ChartsView } from '../../../charts/browser/views/charts-view.tsx';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { Body, Toolbar, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { DISPLAY_OPTIONS, type DisplayOption, displayOption } from '../charts/display-option.ts';
import type { ListOwner } from '../model/edit-list.ts';
import type { BaseList } from '../model/instrument-list.ts';
import { editListProperties } from './edit-properties.ts';
import './list-editor.css';

/** Free above and below the values, as a part of their range. */
const MARGIN = 0.05;

interface ListChartsProps {
    owner: ListOwner;
    list: BaseList;
    charts: ChartsController;
    /** Tools for lists of this kind. */
    children?: ReactNode;
}

/** The charts of a list below its tools. */
export const ListChartsView = ({ owner, list, charts, children }: ListChartsProps) => (
    <VerticalHeaderWithBody>
        <Toolbar className="list-tools">
            <ButtonAction text="Edit Properties" title="Edit properties" icon="material:edit" onClick={() => void editListProperties(owner, list)} />
            {children}
            <CommonTools chartsController={charts} list={list} />
        </Toolbar>
        <Body className="list-charts">
            <ChartsView chartsController={charts} tabIndex={0} />
        </Body>
    </VerticalHeaderWithBody>
);

/** How the charts are shown. */
const CommonTools = observer(function CommonTools({ chartsController, list }: { chartsController: ChartsController; list: BaseList }) {
    // A chart can have several vertical axes, so all of them are gathered over all charts, and
    // each is fitted to the values of its own unit.
    const zoomToFit = () => {
        for (const axis of chartsController.chartControllers.flatMap(({ yAxes }) => yAxes)) zoomToValues(axis, list);
    };
    return (
        <>
            <ButtonAction text="Zoom 100%" title="Zoom to fit range" icon="material:fullscreen" onClick={() => chartsController.zoomAll()} />
            <ButtonAction text="Zoom to Fit Range" title="Zoom to fit range" icon="material:fit_screen" onClick={zoomToFit} />
            <label className="list-display">
                Display
                <select value={displayOption.value} onChange={({ target }) => (displayOption.value = target.value as DisplayOption)}>
                    {DISPLAY_OPTIONS.map(([option, name]) => (
                        <option key={option} value={option}>
                            {name}
                        </option>
                    ))}
                </select>
            </label>
        </>
    );
});

/**
 * Fits one axis to the values of the list, with a margin, but within the limits of the axis.
 * Values from 2 to 12 have a margin of 10 * 0.05 = 0.5, which gives 1.5 to 12.5; on an axis that
 * ends at 12, the upper end becomes 12.
 */
function zoomToValues(axis: AxisController, list: BaseList): void {
    const { minValue, maxValue, unit } = axis.axisModel;
    // The unit name of the axis selects the values, so this works for axes whose unit is named
    // `voltage` or `current`.
    const values = list.valuesOf(unit.name as 'voltage' | 'current');
    // Without values, `Math.min` and `Math.max` would give Infinity and -Infinity, so the whole
    // axis is shown instead.
    if (values.length === 0) return axis.zoomAll();
    const [min, max] = [Math.min(...values), Math.max(...values)];
    const margin = (max - min) * MARGIN;
    // A level line has a range too.
    if (min === max) return axis.zoomAll();
    // Both ends are clamped separately: the margin may be cut off on one side and stay on the
    // other.
    axis.zoom(clamp(min - margin, minValue, maxValue), clamp(max + margin, minValue, maxValue));
}
