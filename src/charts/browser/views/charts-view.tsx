/*
 * Puts the stack of charts together with what can surround it. The stack comes first; if there are
 * measured charts, a splitter shows them with it, and where panels are wanted, a side dock wraps
 * the result. The dock asks a factory for the content of each tab, which is looked up by the tab's
 * component name.
 */
import type { TabNode } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { layoutModels } from '../../../ui/browser/side-dock/layout-models.ts';
import { SideDock2 } from '../../../ui/browser/side-dock/side-dock.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { ChartMeasurementsComponent } from '../measurements/chart-measurements.tsx';
import { MeasurementsDockView } from '../measurements/measurements-dock-view.tsx';
import { ChartViewOptions } from '../options/chart-view-options.tsx';
import { RulersDockView } from '../rulers/rulers-dock-view.tsx';
import type { ChartsController } from '../stack/charts-controller.ts';
import { BookmarksView } from './bookmarks-view.tsx';
import { ChartsStack, type ChartsStackProps } from './charts-stack.tsx';
import { HelpView } from './help-view.tsx';

export interface ChartsViewProps extends ChartsStackProps {
    /** Panels for the options, rulers and measurements; without an answer, previews have none. */
    sideDockAvailable?: boolean | undefined;
}

const DOCK_WIDTH = 450;

/** Shows a stack of charts with its panels and the charts that were measured. */
export const ChartsView = observer(function ChartsView({ chartsController, tabIndex, className, sideDockAvailable }: ChartsViewProps) {
    const { measurementsController, mode, supportRulers, bookmarks } = chartsController;
    const stack = <ChartsStack chartsController={chartsController} tabIndex={tabIndex} className={className} />;
    // No measurements controller and an empty list both lead to the bare stack. Changing between
    // the two branches puts the stack at another place in the tree, so React mounts it anew and
    // its local state starts afresh.
    const content = measurementsController?.chartMeasurements.length ? (
        <Splitter type="vertical" sizes="50%|50%" persistId="shared/ui/chart/splitter-chart-measurements" childrenOverflow="hidden|visible">
            {stack}
            <ChartMeasurementsComponent measurementsController={measurementsController} />
        </Splitter>
    ) : (
        stack
    );
    // The comparison binds tighter than ??, so an explicit true shows the panels even in a
    // preview, false hides them in any mode, and only a missing value lets the mode decide.
    if (!(sideDockAvailable ?? mode !== 'preview')) return content;
    const factory = (node: TabNode): ReactNode => panelOf(node.getComponent(), chartsController);
    // Who edits a chart needs the room more than the panels.
    const isEditor = mode === 'editable';
    // The editor has an id of its own, apart from the one shared by the other modes. An empty list
    // of bookmarks still counts as support for them; only undefined does not.
    return (
        <SideDock2
            persistId={isEditor ? 'shared/ui/chart/editor/sideDock' : 'shared/ui/chart/sideDock'}
            startsClosed={isEditor}
            layoutModel={layoutModels.getChartsViewModel(supportRulers, bookmarks !== undefined)}
            width={DOCK_WIDTH}
            factory={factory}
        >
            {content}
        </SideDock2>
    );
});

/**
 * The names must match the component names in the layout model, or a tab stays empty.
 */
function panelOf(name: string | undefined, chartsController: ChartsController): ReactNode {
    const { rulersController, measurementsController } = chartsController;
    switch (name) {
        case 'Rulers':
            // A missing controller is returned as it is, and React renders nothing for undefined.
            return rulersController && <RulersDockView rulersController={rulersController} />;
        case 'Measurements':
            return measurementsController && <MeasurementsDockView measurementsController={measurementsController} />;
        case 'ViewOptions':
            return <ChartViewOptions chartsController={chartsController} {...chartsController.chartViewOptionsProps} />;
        case 'Bookmarks':
            return <BookmarksView chartsController={chartsController} />;
        case 'Help':
            return <HelpView />;
        default:
            return undefined;
    }
}
