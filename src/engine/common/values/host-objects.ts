import { readBoolean } from '../../../flow/common/types/typed-values.ts';
import { isObjectType } from '../../../flow/common/types/value-type-names.ts';
import type { FlowTypes } from './flow-types.ts';
import { FlowRecord, getRecordType, markAsJson } from './containers.ts';
import { LentList, ReferredPlace } from './indirect-values.ts';

/**
 * The objects of the host that flows hold, such as connections. A flow can't close what it drops, so the engine looks from time to
 * time which of them nobody holds any more.
 */
export class HostObjects {
    private readonly types = new Map<object, string>();
    /** What components hold that haven't come to their end yet. */
    private readonly inUse = new Map<object, ReadonlySet<unknown>>();

    constructor(private readonly flowTypes: FlowTypes) {}

    get size(): number {
        return this.types.size;
    }

    getType(object: object): string | undefined {
        return this.types.get(object);
    }

    /** Gives a value of the host the form that flows work with. */
    take(value: unknown, valueType: string): unknown {
        if (typeof value === 'string' && valueType === 'boolean') return readBoolean(value);
        if (typeof value !== 'object' || value === null) return value;
        if (valueType === 'json') return markAsJson(value);
        const type = this.flowTypes.getType(valueType);
        if (isObjectType(valueType)) this.types.set(value, valueType);
        else if (type?.kind === 'array' && Array.isArray(value)) return value.map(element => this.take(element, type.elementType.valueType));
        else if (type?.kind === 'object') {
            // It has been taken before.
            if (value instanceof FlowRecord && getRecordType(value) === type) return value;
            const fields = type.fields.map(({ name, valueType }) => [name, this.take((value as Record<string, unknown>)[name], valueType)]);
            return this.flowTypes.values.convert(Object.fromEntries(fields), valueType);
        }
        return value;
    }

    /** Keeps what an execution works with until it is over. */
    use(execution: object, values: ReadonlySet<unknown>): void {
        this.inUse.set(execution, values);
    }

    endUse(execution: object): void {
        this.inUse.delete(execution);
    }

    /** Forgets everything, whoever holds it, and answers the objects. */
    removeAll(): [object: object, valueType: string][] {
        this.inUse.clear();
        return this.removeFree([]);
    }

    /** Forgets the objects that can't be reached from the places any more, and answers them. */
    removeFree(places: Iterable<readonly unknown[]>): [object: object, valueType: string][] {
        const held = new Set<object>();
        const visit = (values: Iterable<unknown>) => {
            for (const value of values) {
                if (typeof value !== 'object' || value === null || held.has(value)) continue;
                held.add(value);
                if (Array.isArray(value)) visit(value);
                else if (value instanceof FlowRecord) visit(Object.values(value));
                else if (value instanceof ReferredPlace) visit([value.place.get()]);
                else if (value instanceof LentList) visit([value.peek()]);
            }
        };
        for (const values of places) visit(values);
        for (const values of this.inUse.values()) visit(values);
        const free = [...this.types].filter(([object]) => !held.has(object));
        for (const [object] of free) this.types.delete(object);
        return free;
    }
}
