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
}

function showInside(widget: ShownWidget, page: PageData | undefined, findState: () => FlowState | undefined, elapsed: number): void {
    const shown = widget.keep<InnerPage>(() => ({}));
    if (shown.page !== page || (page && !shown.state)) {
        const state = page && findState();
        Object.assign(shown, { page, state });
        widget.hold(page && state ? page.widgets.map(data => new ShownWidget(widget.screen, data, state, widget.indexes, widget)) : []);
    }
    if (page) placeAsDesigned(widget, widget.inside, page, elapsed);
}

const getComponent = ({ screen, state }: ShownWidget, index: number) => screen.engine.getFlow(state.flowIndex)!.components[index]!;

registerWidget(WIDGET_TYPE_USER_WIDGET, ({ specific, data }) => {
    const [page, component] = [specific.int16(0), specific.uint16(4)];
    return {
        paint: paintGround,
        arrange(widget, elapsed) {
            const shown = widget.screen.getPage(page || widget.getValue(data));
            showInside(widget, shown?.page, () => getUserWidgetState(widget.state, getComponent(widget, component)), elapsed);
        }
    };
});

/** The flows of the pages that an app view has shown. They go on while another one is there. */
const started = new WeakMap<ShownWidget, Map<number, FlowState | undefined>>();

registerWidget(WIDGET_TYPE_APP_VIEW, ({ data }) => ({
    paint: paintGround,
    arrange(view, elapsed) {
        const { screen, state } = view;
        const shown = screen.getPage(view.getValue(data));
        const findState = () => {
            const { flowIndex } = shown!;
            let flows = started.get(view);
            if (!flows) started.set(view, (flows = new Map()));
            if (!flows.has(flowIndex)) {
                const { engine } = screen;
                // The value that the view shows is one of its own component's.
                const { component } = engine.getFlow(state.flowIndex)!.data.widgetDataItems[-data - 1]!;
                const inner = startInnerPage(engine, state, getComponent(view, component), flowIndex);
                if (inner) engine.runStarters(inner);
                flows.set(flowIndex, inner);
            }
            return flows.get(flowIndex);
        };
        showInside(view, shown?.page, findState, elapsed);
    }
}));
