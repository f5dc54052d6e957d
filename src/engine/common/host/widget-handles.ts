import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';

interface RunningWidget {
    readonly state: FlowState;
    readonly component: FlowComponent;
}

/** The numbers by which flows pass widgets on. They count from 1 and last as long as the run. */
const handles = new WeakMap<Engine, RunningWidget[]>();

/** Nothing for a widget that has one. */
export function newWidgetHandle(engine: Engine, state: FlowState, component: FlowComponent): number | undefined {
    let widgets = handles.get(engine);
    if (!widgets) handles.set(engine, (widgets = []));
    return widgets.some(widget => widget.state === state && widget.component === component) ? undefined : widgets.push({ state, component });
}

export function findWidget(engine: Engine, handle: number): RunningWidget | undefined {
    return handles.get(engine)?.[handle - 1];
}
