import { createAtom, runInAction } from 'mobx';
import { WatchedProperty } from '../../../engine/common/host/watched-property.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { FlowComponent } from '../../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../../engine/common/run/flow-state.ts';
import { typeOfValue } from '../../../engine/common/values/type-of-value.ts';
import type { TypedValue } from '../../../pages/common/drawing/property-values.ts';

/** The property of a component in one running flow, and within the lists and grids around it. */
export interface PropertyPlace {
    state: FlowState;
    component: FlowComponent;
    /** Its number in the build, and the type that it declares. */
    property: number;
    valueType: string;
    indexes: readonly number[];
}

/**
 * The values of component properties while their page is shown. A value is there at once, and is looked at again with each frame for
 * as long as a view follows it.
 */
export class ComponentProperties {
    private readonly followed = new Set<FollowedProperty>();
    private readonly places = new WeakMap<FlowState, Map<string, FollowedProperty>>();

    constructor(
        private readonly engine: Engine,
        private readonly reportError: (place: PropertyPlace, message: string) => void
    ) {}

    read(place: PropertyPlace): TypedValue {
        let ofState = this.places.get(place.state);
        if (!ofState) this.places.set(place.state, (ofState = new Map()));
        const key = [place.component.index, place.property, ...place.indexes].join('/');
        const known = ofState.get(key);
        if (known) return known.follow();
        const property: FollowedProperty = new FollowedProperty(this.engine, place, isFollowed => {
            if (isFollowed) ofState.set(key, property);
            else ofState.delete(key);
            if (isFollowed) this.followed.add(property);
            else this.followed.delete(property);
        });
        // The engine may rest: then nobody would tell its error, which can't be done while a view is being drawn, nor look at it again.
        if (property.error !== undefined || property.isRestless) this.engine.onWork?.();
        return property.follow();
    }

    /** Tells the views of what has changed. Answers whether something may change while no flow does anything. */
    refresh(): boolean {
        let isRestless = false;
        runInAction(() => {
            for (const property of this.followed) {
                property.refresh();
                isRestless ||= property.isRestless;
                if (property.hasNewError()) this.reportError(property.place, property.error!);
            }
        });
        return isRestless;
    }
}

class FollowedProperty {
    private readonly atom;
    private readonly property: WatchedProperty;
    private typedValue: TypedValue | undefined;
    private lastError: string | undefined;

    constructor(
        private readonly engine: Engine,
        readonly place: PropertyPlace,
        onFollowed: (isFollowed: boolean) => void
    ) {
        this.atom = createAtom('property', () => onFollowed(true), () => onFollowed(false));
        this.property = new WatchedProperty(engine, place.state, place.component, place.property, place.indexes);
    }

    follow(): TypedValue {
        // Views are told after a slice of work. Who asks in the middle of it, such as a step that keeps a figure, wants what holds now.
        if (!this.atom.reportObserved()) this.refresh();
        return (this.typedValue ??= this.makeTypedValue());
    }

    get isRestless(): boolean {
        return this.property.isRestless;
    }

    get error(): string | undefined {
        return this.property.error;
    }

    refresh(): void {
        if (!this.property.refresh()) return;
        this.typedValue = undefined;
        this.atom.reportChanged();
    }

    hasNewError(): boolean {
        const isNew = this.error !== undefined && this.error !== this.lastError;
        this.lastError = this.error;
        return isNew;
    }

    private makeTypedValue(): TypedValue {
        const { value } = this.property;
        return { value, valueType: typeOfValue(value, this.place.valueType, this.engine.hostObjects) };
    }
}
