/*
 * Sends a sorted copy of an array through output 1, then passes the sequence on. The order goes by
 * the elements themselves or, for declared structures, by one field.
 */
import { COMPONENT_TYPE_SORT_ARRAY_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toNumber } from '../../../flow/common/expression/dynamic-values.ts';
import { getElement } from '../values/containers.ts';
import { registerComponent } from './registry.ts';

const RESULT_OUTPUT = 1;
const ASCENDING = 1;
/**
 * Flags are bits: 3 means ascending and without regard to case.
 */
const IGNORE_CASE = 2;

registerComponent(COMPONENT_TYPE_SORT_ARRAY_ACTION, (engine, component) => {
    const evaluate = engine.decodeProperty(component, 0);
    const { specific } = component.data;
    // Elements may be records that nobody has declared, with their fields in another order.
    const type = engine.types.getTypeByIndex(specific.int32(0));
    // The field is stored as a position in the declared type, but looked up by name in the
    // elements. Undefined means that the element itself is compared.
    const field = type?.kind === 'array' && type.elementType.kind === 'object' ? type.elementType.fields[specific.int32(4)]?.name : undefined;
    const flags = specific.uint32(8);
    const direction = flags & ASCENDING ? 1 : -1;
    const keyOf = (element: unknown) => {
        const key = field === undefined ? element : getElement(element, field, engine.getHostField);
        return typeof key === 'string' && flags & IGNORE_CASE ? key.toLowerCase() : key;
    };
    return state => {
        const array = evaluate(state);
        if (!Array.isArray(array)) throw new Error('Only an array can be sorted');
        // Keys are made once for each element. The new array keeps the original in its order, and
        // lowercase is used for comparing only.
        const keys = array.map(element => ({ element, key: keyOf(element) }));
        keys.sort((a, b) => direction * compare(a.key, b.key));
        engine.send(state, component, RESULT_OUTPUT, keys.map(({ element }) => element));
        engine.sendSequence(state, component);
    };
});

/** Numbers, then what is no number, then texts by their letters. */
function compare(a: unknown, b: unknown): number {
    if (typeof a === 'string' && typeof b === 'string') return a < b ? -1 : a > b ? 1 : 0;
    if (typeof a === 'string' || typeof b === 'string') return typeof a === 'string' ? 1 : -1;
    const [first, second] = [toNumber(a), toNumber(b)];
    // What is no number comes after the numbers; two of them give NaN for the difference, which
    // the last `|| 0` turns into a tie. Ties keep their order.
    return Number(Number.isNaN(first)) - Number(Number.isNaN(second)) || first - second || 0;
}
