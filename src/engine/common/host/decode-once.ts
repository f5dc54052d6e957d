import type { Evaluate } from '../expressions/expression-decoder.ts';
import type { RecordReader } from '../image/record-reader.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';

const decoded = new WeakMap<FlowComponent, Map<number, Evaluate>>();

/** The expression in a record of a component. Its words are decoded once, whoever executes the component. */
export function decodeOnce(engine: Engine, component: FlowComponent, record: RecordReader): Evaluate {
    let ofComponent = decoded.get(component);
    if (!ofComponent) decoded.set(component, (ofComponent = new Map()));
    let evaluate = ofComponent.get(record.start);
    if (!evaluate) ofComponent.set(record.start, (evaluate = engine.decode(record)));
    return evaluate;
}
