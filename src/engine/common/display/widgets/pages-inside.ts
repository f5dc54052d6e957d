/*
 * Shows a page inside another widget, for user widgets and app views. When arranged, both look up
 * their page and pass it to showInside, which makes new inner widgets if the page has changed or
 * has no flow state yet, and then places them. A user widget uses the state that belongs to its
 * component. An app view starts a flow when a page is first shown and finds the same one when that
 * page returns.
 */
import { WIDGET_TYPE_APP_VIEW, WIDGET_TYPE_USER_WIDGET } from '../../../../flow/common/component-type-ids.ts';
import { getUserWidgetState, startInnerPage } from '../../components/user-widget.ts';
import type { PageData } from '../../image/widget-image.ts';
import type { FlowState } from '../../run/flow-state.ts';
import { placeAsDesigned } from '../place-widgets.ts';
import { ShownWidget } from '../shown-widget.ts';
import { registerWidget } from '../widget-kind.ts';
import { paintGround } from './containers.ts';

/** A page that is shown inside a widget. Its flow runs for this widget alone. */
interface InnerPage {
    page?: PageData | undefined;
    state?: FlowState | undefined;
    /** Of all pages that an app view has shown: they go on while another one is there. */
    readonly flows: Map<number, FlowState | undefined>;
}

const innerPageOf = (widget: ShownWidget) => widget.keep<InnerPage>(() => ({ flows: new Map() }));

function showInside(widget: ShownWidget, page: PageData | undefined, findState: () => FlowState | undefined, elapsed: number): void {
    const inner = innerPageOf(widget);
    // A page whose state wasn't found is tried again at the next call; until then the widget holds
    // nothing.
    if (inner.page !== page || (page && !inner.state)) {
        const state = page && findState();
        Object.assign(inner, { page, state });
        // The inner widgets run on the state of the inner flow but keep the indexes of the widget
        // around them.
        widget.hold(page && state ? page.widgets.map(data => new ShownWidget(widget.screen, data, state, widget.indexes, widget)) : []);
    }
    if (page) placeAsDesigned(widget, widget.inside, page, elapsed);
}

registerWidget(WIDGET_TYPE_USER_WIDGET, ({ specific, data }) => {
    const [page, component] = [specific.int16(0), specific.uint16(4)];
    return {
        paint: paintGround,
        arrange(widget, elapsed) {
            // A page of 0 leaves the choice to the widget's value.
            const shown = widget.screen.getPage(page || widget.getValue(data));
            showInside(widget, shown?.page, () => getUserWidgetState(widget.state, widget.getComponent(component)), elapsed);
        }
    };
});

registerWidget(WIDGET_TYPE_APP_VIEW, ({ data }) => ({
    paint: paintGround,
    arrange(view, elapsed) {
        const shown = view.screen.getPage(view.getValue(data));
        showInside(view, shown?.page, () => shown && findFlow(view, shown.flowIndex), elapsed);
    }
}));

function findFlow(view: ShownWidget, flowIndex: number): FlowState | undefined {
    const { flows } = innerPageOf(view);
    if (!flows.has(flowIndex)) {
        // The number in data.data is negative here: -1 leads to entry 0 and -3 to entry 2.
        const { screen, state, data } = view;
        // The value that the view shows is one of its own component's.
        const { component } = screen.engine.getFlow(state.flowIndex)!.data.widgetDataItems[-data.data - 1]!;
        const started = startInnerPage(screen.engine, state, view.getComponent(component), flowIndex);
        if (started) screen.engine.flows.runStarters(started);
        // A start that gave nothing is noted as well, so that it isn't repeated with each arrange.
        flows.set(flowIndex, started);
    }
    return flows.get(flowIndex);
}
