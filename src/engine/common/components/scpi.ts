/*
 * Sends SCPI commands and queries to an instrument and assigns the answers. While preparing,
 * `readLines` turns the bytes of the component into lines of text and decoded expressions. On a
 * run, the lines are sent in order in the background, each waiting for the one before, and the
 * sequence is passed on after the last. The flow may finish during a wait, so that is checked
 * before its state is touched again.
 */
import {
    SCPI_PART_COMMAND,
    SCPI_PART_END,
    SCPI_PART_EXPR,
    SCPI_PART_QUERY,
    SCPI_PART_QUERY_WITH_ASSIGNMENT,
    SCPI_PART_STRING
} from '../../../base/common/scpi-parser.ts';
import { COMPONENT_TYPE_SCPI_ACTION } from '../../../flow/common/component-type-ids.ts';
import { toText } from '../../../flow/common/expression/dynamic-values.ts';
import {
    EXPR_EVAL_INSTRUCTION_TYPE_END,
    EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE,
    INSTRUCTION_TYPE_MASK
} from '../../../flow/common/expression/instructions.ts';
import type { Evaluate, Target } from '../expressions/expression-decoder.ts';
import type { RecordReader } from '../image/record-reader.ts';
import { LogType } from '../run/engine-observer.ts';
import type { Engine } from '../run/engine.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { registerComponent } from './registry.ts';

/** A command line or query, of literal text and expressions. */
interface ScpiLine {
    parts: (string | Evaluate)[];
    isQuery: boolean;
    /**
     * Present only for a query whose answer is assigned.
     */
    target?: Target;
}

/** Lines go out one after the other; each is put together when its turn comes, so it can use the answers before it. */
registerComponent(COMPONENT_TYPE_SCPI_ACTION, (engine, component) => {
    const [instrument, timeout, delay] = [0, 1, 2].map(property => engine.decodeProperty(component, property)) as [Evaluate, Evaluate, Evaluate];
    const lines = readLines(engine, component);
    const say = async (state: FlowState) => {
        const { context } = engine;
        // Kept from the start, because the context may hold other indexes once an await has let
        // other work run. They are put back for each text, each assignment and the final sequence.
        const { indexes } = context;
        // Timeout, delay and instrument are evaluated once and hold for all lines, even if an
        // answer changes what they were made from.
        const options = { timeout: numberOf(timeout(state)), delay: numberOf(delay(state)) };
        const receiver = instrument(state);
        for (const { parts, isQuery, target } of lines) {
            const text = context.withIndexes(indexes, () => parts.map(part => (typeof part === 'string' ? part : toText(part(state)))).join(''));
            engine.log(LogType.SCPI, state, component, text.trim());
            const answer = await engine.host.sendToInstrument?.(receiver, text, { isQuery, ...options });
            // The flow has ended during the wait: the answer is dropped and the remaining lines
            // aren't sent.
            if (state.isFinished) return;
            if (isQuery) engine.log(LogType.SCPI, state, component, () => `Answer: ${answer instanceof Uint8Array ? `${answer.length} bytes` : toText(answer)}`);
            context.withIndexes(indexes, () => target?.assign(state, answer));
        }
        context.withIndexes(indexes, () => engine.sendSequence(state, component));
    };
    return state => {
        // Comes before `say`, which runs at once up to its first await, so the background work is
        // known before anything is sent.
        engine.background.start(state, component);
        say(state)
            .catch(error => !state.isFinished && engine.fail(state, component, error))
            .finally(() => {
                // Reached after success and after a failure; a flow that has finished, perhaps
                // through `fail`, isn't ended here. `onWork` is called in either case.
                if (!state.isFinished) engine.background.end(state, component);
                engine.onWork?.();
            });
    };
});

/**
 * What isn't a number becomes undefined, so the host never gets a text as timeout or delay.
 */
const numberOf = (value: unknown) => (typeof value === 'number' ? value : undefined);

/** The parts follow each other without gaps: a byte that tells the kind, then what the kind has. */
function readLines(engine: Engine, component: FlowComponent): ScpiLine[] {
    const { specific } = component.data;
    const lines: ScpiLine[] = [];
    let parts: ScpiLine['parts'] = [];
    const end = (line: Omit<ScpiLine, 'parts'>) => {
        lines.push({ parts, ...line });
        // A new array and not an emptied one, since the line just stored keeps the old one.
        parts = [];
    };
    for (let offset = 0; ; ) {
        const kind = specific.uint8(offset++);
        if (kind === SCPI_PART_STRING) {
            const length = specific.uint16(offset);
            offset += 2;
            // One byte gives one character. With a length of 3, the part takes 1 + 2 + 3 = 6
            // bytes.
            parts.push(String.fromCharCode(...Array.from({ length }, (_, index) => specific.uint8(offset + index))));
            offset += length;
        } else if (kind === SCPI_PART_EXPR) {
            parts.push(engine.decode(specific.at(offset)));
            // Decoding doesn't tell how long the expression is, so its end is searched for
            // separately.
            offset = findEnd(specific, offset);
        } else if (kind === SCPI_PART_QUERY_WITH_ASSIGNMENT) {
            end({ isQuery: true, target: engine.decodeTarget(component, specific.at(offset)) });
            offset = findEnd(specific, offset);
        } else if (kind === SCPI_PART_QUERY || kind === SCPI_PART_COMMAND) end({ isQuery: kind === SCPI_PART_QUERY });
        else if (kind === SCPI_PART_END) return lines;
        else throw new Error(`The commands can't be read: there is no part of the kind ${kind}`);
    }
}

/** Where the words of an expression end. */
function findEnd(record: RecordReader, offset: number): number {
    while ((record.uint16(offset) & INSTRUCTION_TYPE_MASK) !== EXPR_EVAL_INSTRUCTION_TYPE_END) offset += 2;
    // The plain end is one word of 2 bytes; the one with a value type has 4 more bytes behind it.
    // With the end word at 14, the next part starts at 16 or at 20.
    return offset + (record.uint16(offset) === EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE ? 6 : 2);
}
