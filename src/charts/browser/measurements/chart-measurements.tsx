/*
 * Shows each measurement whose result type is a chart in its own tab of a docking layout. The ids
 * and names of the tabs are read from the controller on each render, while the layout model is
 * built again only when that list changes. When a tab is drawn, the factory finds its measurement
 * again by the prefixed id.
 */
import type { TabNode } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { GLOBAL_OPTIONS } from '../../../ui/browser/docking/abstract-layout-models.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { layoutFromJson } from '../../../ui/browser/docking/layout-json.ts';
import { MeasurementChart } from './measurement-value.tsx';
import type { MeasurementsController } from './measurements-controller.ts';

const PREFIX = 'MeasurementValue_';

/** The results that are charts, each in a tab. */
export const ChartMeasurementsComponent = observer(function ChartMeasurementsComponent({ measurementsController }: { measurementsController: MeasurementsController }) {
    const tabs = measurementsController.chartMeasurements.map(({ id, chartPanelTitle }) => ({ id: PREFIX + id, name: chartPanelTitle }));
    // The array is new on each render, so its text serves as the key of the memo. With the array
    // itself as the key, every render would build a new model and drop how the user has arranged
    // the tabs.
    const described = JSON.stringify(tabs);
    const model = useMemo(() => {
        const children = tabs.map(({ id, name }) => ({ type: 'tab', id, component: id, name, enableClose: false }));
        return layoutFromJson({ global: GLOBAL_OPTIONS, borders: [], layout: { type: 'row', children: [{ type: 'tabset', children }] } });
    }, [described]);
    const factory = (node: TabNode) => {
        // Looks the measurement up by the tab's component, which is the same prefixed id. A tab
        // whose measurement has been removed finds none and stays empty.
        const measurement = measurementsController.measurements.find(({ id }) => PREFIX + id === node.getComponent());
        return measurement && <MeasurementChart measurement={measurement} />;
    };
    return <DockingLayoutContainer model={model} factory={factory} />;
});
