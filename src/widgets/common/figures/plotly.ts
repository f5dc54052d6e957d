/*
 * Defines a widget whose figure comes from three JSON expressions: the data, the layout and the
 * configuration. Its execution does the common widget step and then makes sure that a state object
 * is there. Unlike the line chart it records no samples: the state just has room for two
 * callbacks, which are not set here.
 */
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { executeWidget } from '../../../pages/common/widgets/widget-execution.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { forDashboards, VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import type { HistoryItemData } from './history-item-data.ts';

const json = <Name extends string>(name: Name, displayName: string, documentation: string) =>
    makeExpressionProperty(
        { name, displayName, propertyGridGroup: 'specific', formText: `A JSON value. [What it can hold](https://plotly.com/javascript/${documentation})` },
        'json'
    );

/** A figure that the project describes itself, in the form of the plotting library. */
export class PlotlyWidget extends Widget {
    declare plotlyData?: string;
    declare layout?: string;
    declare config?: string;

    /**
     * The data property is listed too, but hidden from the property grid and the documentation:
     * the three JSON properties describe the figure.
     */
    static override classInfo: ClassInfo<PlotlyWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true, hideInDocumentation: 'all' }),
            json('plotlyData', 'Chart data', 'reference/'),
            json('layout', 'Layout options', 'reference/layout/'),
            json('config', 'Configuration options', 'configuration-options/')
        ],
        defaultValue: { left: 0, top: 0, width: 320, height: 160 },
        icon: 'material:insights',
        showTreeCollapseIcon: 'never'
    });
}
registerClass('PlotlyWidget', PlotlyWidget);

export class PlotlyExecutionState implements HostState {
    /** Absent until the figure is shown. */
    getInstrumentItemData?: () => HistoryItemData;
    /**
     * A declared field emits no code, so a new state has no such key until one is assigned.
     */
    declare onDestroy?: () => void;
}

registerExecution(PlotlyWidget, context => {
    executeWidget(context);
    // Made at the first run and then kept, since a new object would lose the callbacks that were
    // set on the old one.
    if (!context.getComponentExecutionState()) context.setComponentExecutionState(new PlotlyExecutionState());
});
