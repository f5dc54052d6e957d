import { WatchedProperty } from '../host/watched-property.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { setElement } from '../values/containers.ts';
import { type Place, VariablePlace } from '../values/places.ts';

interface Watched {
    property: Pick<WatchedProperty, 'value' | 'error' | 'refresh'>;
    component?: FlowComponent;
    /** Looked at again after so many milliseconds; 0: with each frame. */
    interval: number;
    due: number;
    lastError: string | undefined;
}

export type ReportError = (state: FlowState, component: FlowComponent, message: string) => void;

/** A variable that the program of the device keeps. In the engine it stands behind those of the flows. */
class DeviceVariable extends VariablePlace {
    value = this.get();
    readonly error = undefined;

    constructor({ globals, image }: Engine, item: number) {
        super(globals, image.globalVariables.length + item - 1);
    }

    refresh(): boolean {
        const old = this.value;
        this.value = this.get();
        return !Object.is(old, this.value);
    }
}

/** The values that a widget on the display has asked for, by the numbers of the data items in its record: 0 stands for none. */
export class WidgetValues {
    private readonly watched = new Map<number | string, Watched>();

    constructor(
        private readonly engine: Engine,
        private readonly state: FlowState,
        /** Of the list and grid items around, the innermost first. */
        private readonly indexes: readonly number[],
        private readonly reportError: ReportError
    ) {}

    /** With an index of its own it is the value for one of several things inside the widget. */
    get(item: number, index?: number): unknown {
        if (item === 0) return undefined;
        const key = index === undefined ? item : `${item}/${index}`;
        return (this.watched.get(key) ?? this.watch(item, key, index))?.property.value;
    }

    private watch(item: number, key: number | string, index: number | undefined): Watched | undefined {
        if (item > 0) {
            const variable: Watched = { property: new DeviceVariable(this.engine, item), interval: 0, due: 0, lastError: undefined };
            this.watched.set(key, variable);
            return variable;
        }
        const found = this.find(item);
        if (!found) return undefined;
        const { component, property } = found;
        const indexes = index === undefined ? this.indexes : [index, ...this.indexes];
        const watched = { property: new WatchedProperty(this.engine, this.state, component, property, indexes), component, interval: 0, due: 0, lastError: undefined };
        this.watched.set(key, watched);
        this.reportNewError(watched);
        return watched;
    }

    private find(item: number): { component: FlowComponent; property: number } | undefined {
        const { data, components } = this.engine.getFlow(this.state.flowIndex)!;
        const { component = -1, property = -1 } = data.widgetDataItems[-item - 1] ?? {};
        return components[component] && { component: components[component], property };
    }

    /** A display need not show each change of a value that changes all the time. */
    slowDown(item: number, interval: unknown): void {
        const watched = this.watched.get(item);
        if (watched) watched.interval = typeof interval === 'number' ? interval : 0;
    }

    /** Answers whether one of the values is another by now. */
    refresh(): boolean {
        if (this.watched.size === 0) return false;
        const now = this.engine.clock.now();
        let hasChanged = false;
        for (const watched of this.watched.values()) {
            if (watched.interval > 0) {
                if (now < watched.due) continue;
                watched.due = now + watched.interval;
            }
            if (!watched.property.refresh()) continue;
            hasChanged = true;
            this.reportNewError(watched);
        }
        return hasChanged;
    }

    private reportNewError(watched: Watched): void {
        const { error } = watched.property;
        if (error !== undefined && error !== watched.lastError && watched.component) this.reportError(this.state, watched.component, error);
        watched.lastError = error;
    }

    /** Puts a value where the widget's own comes from. One that is computed stays as it is. */
    assign(item: number, value: unknown): void {
        const found = this.find(item);
        const entry = found ? this.engine.convertEntry(found.component, found.property, value) : value;
        if (entry !== undefined) this.change(item, place => place.set(entry));
    }

    assignField(item: number, field: string, value: unknown): void {
        this.change(item, place => setElement(place.own(), field, value));
    }

    private change(item: number, change: (place: Place) => void): void {
        const { engine, state } = this;
        if (state.isFinished || engine.isStopped) return;
        const found = this.find(item);
        if (item > 0) change(new DeviceVariable(engine, item));
        else if (found) engine.changePlace(state, found.component, found.property, this.indexes, change);
        for (const watched of this.watched.values()) watched.due = 0;
        engine.onWork?.();
    }
}
