/*
 * Makes the table of underscored functions through which a host drives components by numbers and
 * addresses alone. Most calls go through serve, which finds the flow state and component for the
 * numbers and then runs the work with them and the current run. Values cross the border as
 * addresses: a lent value stays the engine's, a given one is the caller's to free, and a taken one
 * is read from the caller's memory. An answer of 0 stands for no value. The run is asked for at
 * each call, so the table can be made before there is one.
 */
import type { Memory } from '../../base/common/memory.ts';
import { callAction } from '../../engine/common/components/call-action.ts';
import { decodeOnce } from '../../engine/common/host/decode-once.ts';
import type { RecordReader } from '../../engine/common/image/record-reader.ts';
import { LogType } from '../../engine/common/run/engine-observer.ts';
import type { FlowComponent } from '../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../engine/common/run/flow-state.ts';
import { setElement } from '../../engine/common/values/containers.ts';
import { getObjectIds } from './host-objects.ts';
import type { HostedEngine } from './hosted-engine.ts';

/** How many lists and grids around a widget are told of. */
const MAX_INDEXES = 4;

/**
 * The functions by which a host runs components, and widgets show their values. Flows, components, inputs, properties and outputs are
 * the numbers of the map. A flow that is over ignores what comes for it.
 */
export function makeComponentFunctions(memory: Memory, getRun: () => HostedEngine) {
    // Hands the work the run that was current when the call came in, so one call doesn't mix two
    // runs.
    const serve = (flowState: number, component: number, work: (state: FlowState, component: FlowComponent, run: HostedEngine) => number | void) => {
        const run = getRun();
        return run.serve(flowState, component, (state, component) => work(state, component, run));
    };
    // The map's entry of a component holds the type indexes; the component itself holds the
    // expression records. Both are addressed by the same property number.
    const entryOf = (run: HostedEngine, { flowIndex, index }: FlowComponent) => run.module.assetsMap.flows[flowIndex]!.components[index]!;
    const typeOf = (run: HostedEngine, component: FlowComponent, property: number) =>
        run.module.assetsMap.types[entryOf(run, component).properties[property]!.valueTypeIndex];
    // Decoding is separate from evaluating: decodeOnce answers a function that is then applied to
    // the flow state. The result passes through run.show before it goes to the host.
    const evaluate = (run: HostedEngine, state: FlowState, component: FlowComponent, record: RecordReader) =>
        run.show(decodeOnce(run.engine, component, record)(state));
    // Runs the work with the host's list indexes in the engine's context, so expressions in it can
    // refer to the current element of the lists around a widget.
    const withIndexes = <T>({ engine }: HostedEngine, state: FlowState, component: FlowComponent, address: number, work: () => T): T => {
        // The host gives as many as there is room for.
        const count = address ? Math.min(engine.countLists(state, component) || MAX_INDEXES, MAX_INDEXES) : 0;
        // A word is 4 bytes, so address 4096 is word 1024. The numbers are copied out of memory,
        // so later writes there don't change them while the work runs.
        return engine.context.withIndexes(Array.from(memory.words.subarray(address >> 2, (address >> 2) + count)), work);
    };

    return {
        // A flow state that is gone gives -1, which is no index in the map; the host then finds no
        // entry for its component.
        _getFlowIndex: (flowState: number) => getRun().engine.flows.states.get(flowState)?.flowIndex ?? -1,

        // What components keep between their executions

        _getComponentExecutionState: (flowState: number, componentIndex: number) =>
            serve(flowState, componentIndex, (state, component, { id }) => {
                // What is kept is just an object whose id is the handle; 0 tells the host that the
                // component keeps nothing.
                const kept = state.componentStates.get(component);
                return kept ? getObjectIds(id).getId(kept) : 0;
            }),
        /** Answers the handle under which the host keeps what the component wants to keep. */
        _allocateDashboardComponentExecutionState: (flowState: number, componentIndex: number) =>
            serve(flowState, componentIndex, (state, component, { engine, id }) => {
                // The empty object matters only for its identity. The host's real state lies in
                // its own map under this id, so the engine never has to know its shape.
                const kept = {};
                engine.setComponentState(state, component, kept);
                return getObjectIds(id).getId(kept);
            }),
        // Removes the kept object from the component's state, after which asking for the handle
        // gives 0.
        _deallocateDashboardComponentExecutionState: (flowState: number, componentIndex: number) =>
            serve(flowState, componentIndex, (state, component, { engine }) => engine.setComponentState(state, component, undefined)),

        // What the component's class has written

        _getUint8Param: (flowState: number, componentIndex: number, offset: number) =>
            serve(flowState, componentIndex, (_, { data }) => data.specific.uint8(offset)),
        _getUint32Param: (flowState: number, componentIndex: number, offset: number) =>
            serve(flowState, componentIndex, (_, { data }) => data.specific.uint32(offset)),
        // The text is lent, so the host has to copy it and must not free it.
        _getStringParam: (flowState: number, componentIndex: number, offset: number) =>
            serve(flowState, componentIndex, (_, { data }, { values }) => values.lendText(data.specific.textAt(offset))),
        /** Answers where the number of values stands; they follow 8 bytes later. */
        _getExpressionListParam: (flowState: number, componentIndex: number, offset: number) =>
            serve(flowState, componentIndex, (state, component, run) =>
                run.values.lendElements(component.data.specific.list(offset).map(record => evaluate(run, state, component, record)))
            ),
        /** Nothing has to be done: lists are lent. */
        _freeExpressionListParam: (_list: number): void => {},
        // A list parameter begins with its count, so this is the same read as for a 32-bit
        // parameter. No element is evaluated for it.
        _getListParamSize: (flowState: number, componentIndex: number, offset: number) =>
            serve(flowState, componentIndex, (_, { data }) => data.specific.uint32(offset)),
        /** The message begins what is told of an error. */
        _evalListParamElementExpression: (
            flowState: number,
            componentIndex: number,
            list: number,
            element: number,
            offset: number,
            message: number
        ) =>
            serve(flowState, componentIndex, (state, component, run) => {
                // A position past the end of the list gives 0 rather than an error. The list is
                // found by its offset in the component's data, the expression by its offset in the
                // element.
                const record = component.data.specific.list(list)[element]?.reference(offset);
                if (!record) return 0;
                try {
                    // Given and not lent: the caller frees it once it has been read.
                    return run.values.give(evaluate(run, state, component, record));
                } catch (error) {
                    // The caller's text is read only on failure, so it must stay in memory for the
                    // whole call. With the text Column and the cause no value, the error says
                    // Column: no value.
                    throw new Error(`${memory.readText(message)}: ${(error as Error).message}`);
                }
            }),

        // Inputs, properties and outputs

        /** The value stays the engine's. */
        _getInputValue: (flowState: number, input: number) => {
            // Inputs belong to the flow state and not to a component, so this looks the state up
            // itself instead of using serve. A flow that is over gives 0.
            const run = getRun();
            const state = run.engine.flows.states.get(flowState);
            return state ? run.values.lend(run.show(state.inputs[input])) : 0;
        },
        _clearInputValue: (flowState: number, input: number): void => {
            const { engine } = getRun();
            const state = engine.flows.states.get(flowState);
            // Clearing means setting the input to undefined through the engine, and not writing
            // into the state directly.
            if (state) engine.setInput(state, input, undefined);
        },
        /** What a view asks for may have no value yet: then its component hasn't failed. */
        _evalProperty: (flowState: number, componentIndex: number, property: number, indexes: number, isForView: number | boolean) =>
            serve(flowState, componentIndex, (state, component, run) => {
                // A property without a record has no expression to evaluate and counts as having
                // no value.
                const record = component.data.properties[property];
                if (!record) return 0;
                try {
                    const value = withIndexes(run, state, component, indexes, () => evaluate(run, state, component, record));
                    // Success passes undefined where a failure passes its message, so tellOnce
                    // hears of both outcomes for this property.
                    run.tellOnce(state, component, property, undefined);
                    // The property's type from the map goes along, so the value is written as that
                    // type. The host owns the result and frees it.
                    return run.values.give(value, typeOf(run, component, property)?.valueType);
                } catch (error) {
                    // For a component that executes, the error goes on to serve. For a view it is
                    // told and 0 is answered, so drawing can continue.
                    if (!isForView) throw error;
                    run.tellOnce(state, component, property, (error as Error).message);
                    return 0;
                }
            }),
        _assignProperty: (flowState: number, componentIndex: number, property: number, indexes: number, value: number) =>
            serve(flowState, componentIndex, (state, component, run) => {
                const target = run.engine.decodeTarget(component, component.data.properties[property]!);
                // The assignment happens while the indexes are set, since the target may itself be
                // an element chosen by them.
                withIndexes(run, state, component, indexes, () => target.assign(state, run.values.take(value)));
            }),
        _setPropertyField: (flowState: number, componentIndex: number, property: number, field: number, value: number) =>
            serve(flowState, componentIndex, (state, component, run) => {
                const { engine, values } = run;
                const type = typeOf(run, component, property);
                // Only types with named fields can be written this way; for others the call has no
                // effect.
                if (type?.kind !== 'object') return;
                const place = engine.decodeTarget(component, component.data.properties[property]!).locate(state);
                const { name, valueType } = type.fields[field]!;
                // The host gives the field's number, while the object is written by name. The
                // value is first converted to the field's declared type, so the object keeps to
                // its structure.
                setElement(place.own(), name, engine.types.values.convert(values.take(value), valueType));
            }),
        /** Without a component the output is the flow of an action, which the value starts. */
        _propagateValue: (flowState: number, componentIndex: number, output: number, value: number) =>
            serve(flowState, Math.max(componentIndex, 0), (state, component, { engine, values }) => {
                // Taken before anything is sent, so the engine no longer depends on the caller's
                // memory, which may be freed right after the call.
                const taken = values.take(value);
                if (componentIndex >= 0) engine.send(state, component, output, taken);
                else engine.flows.runStarters(engine.flows.start(output, { parent: state, callArguments: [taken], isCall: true }));
            }),
        _propagateValueThroughSeqout: (flowState: number, componentIndex: number) =>
            serve(flowState, componentIndex, (state, component, { engine }) => engine.sendSequence(state, component)),

        // Time

        _startAsyncExecution: (flowState: number, componentIndex: number) =>
            serve(flowState, componentIndex, (state, component, run) => run.startAsync(state, component)),
        // Goes straight to the run with the bare numbers, without serve looking up the state and
        // component first.
        _endAsyncExecution: (flowState: number, componentIndex: number): void => getRun().endAsync(flowState, componentIndex),
        _executeCallAction: (flowState: number, componentIndex: number, flowIndex: number) =>
            serve(flowState, componentIndex, (state, component, { engine }) => callAction(engine, state, component, flowIndex)),

        _logInfo: (flowState: number, componentIndex: number, text: number) =>
            serve(flowState, componentIndex, (state, component, { engine }) => engine.log(LogType.INFO, state, component, memory.readText(text))),
        // Fails the component through the run instead of throwing, so the call itself returns to
        // the host.
        _throwError: (flowState: number, componentIndex: number, text: number) =>
            serve(flowState, componentIndex, (state, component, run) => run.fail(state, component, memory.readText(text)))
    };
}
