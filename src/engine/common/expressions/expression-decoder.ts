import { builtInFunctions } from '../../../flow/common/expression/built-in-functions.ts';
import type { OperationContext } from '../../../flow/common/expression/functions/define-functions.ts';
import { TYPED_PLACE } from '../../../flow/common/expression/functions/flow-functions.ts';
import {
    EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT,
    EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE,
    EXPR_EVAL_INSTRUCTION_TYPE_OPERATION,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR,
    EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT,
    INSTRUCTION_OPERAND_MASK,
    INSTRUCTION_TYPE_MASK
} from '../../../flow/common/expression/instructions.ts';
import { toWholeNumber } from '../../../flow/common/expression/dynamic-values.ts';
import { CONDITIONAL_OPERATION_INDEX } from '../../../flow/common/expression/operators.ts';
import { getElement, type GetHostField, isCopiedArray } from '../values/containers.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import { convertPassed, lookAtInput, readInput } from '../values/indirect-values.ts';
import { ElementPlace, InputPlace, OutputPlace, type Place, TypedPlace, VariablePlace } from '../values/places.ts';
import type { VariableList } from '../values/variable-list.ts';
import { operations, quickOperations } from './operations.ts';

/** One running flow, as expressions see it. */
export interface ExpressionFrame {
    readonly inputs: unknown[];
    readonly locals: VariableList;
    /** The page around it. */
    readonly page: { readonly timelinePosition: number };
}

/** What the words of expressions name by number in every flow, and what operations ask for. */
export interface ExpressionEnvironment {
    readonly constants: readonly unknown[];
    readonly globals: VariableList;
    readonly types: FlowTypes;
    readonly context: OperationContext;
    readonly getHostField: GetHostField;
}

export type Evaluate = (frame: ExpressionFrame) => unknown;
export type Assign = (frame: ExpressionFrame, value: unknown) => void;
export type SendOutput = (frame: ExpressionFrame, outputIndex: number, value: unknown) => void;

/** An assignment target: what it takes is converted to the type that its place has. */
export interface Target {
    assign: Assign;
    /** The place that the target names at this moment. */
    locate(frame: ExpressionFrame): Place;
    /** The same for another flow, which has a type of its own for it. */
    refer(frame: ExpressionFrame): Place;
    /** What is there now. */
    evaluate: Evaluate;
    /** What is assigned leaves the component, and nothing can be read back. */
    isOutput: boolean;
}

interface Part {
    evaluate: Evaluate;
    /** The same value for a look at it, where that is cheaper. */
    peek?: Evaluate;
    /** The same value to be passed on as a whole: a `LentList` may stand for it. */
    lend?: Evaluate;
    constant?: unknown;
    locate?(frame: ExpressionFrame): Place;
    assignPlain?: Assign;
    isOutput?: boolean;
    /** Of a place whose type isn't that of the whole target. */
    typeIndex?: number;
    /** Of a conditional. */
    branches?: readonly [test: Evaluate, consequent: Part, alternate: Part];
    /** How many functions its evaluation nests. */
    depth: number;
    /** Names constants, variables and what lies in them: the same in every expression. */
    path?: string;
    /** Whether there is an array in this place that behaves as a copy. */
    canGrow?(frame: ExpressionFrame): boolean;
    /** Adds elements to it, before the one at a position or at its end. */
    grow?(frame: ExpressionFrame, elements: readonly unknown[], position?: number): void;
    /** Of the array at a path with further elements. */
    growth?: Growth;
    /** Of a long sum: what is done to the first value, in a loop. */
    steps?: ((frame: ExpressionFrame, left: unknown) => unknown)[];
}

interface Growth {
    path: string;
    elements: Evaluate;
    position?: Evaluate;
}

/** Longer chains of operators are evaluated in a loop, so that no text exhausts the stack. */
const MAX_DEPTH = 100;
const NO_PLACE = 'The expression names no place to assign to';
/** By the numbers of functions that add to an array, what they add to it. */
const GROWTHS: Record<number, (...operands: Evaluate[]) => Omit<Growth, 'path'>> = {
    [builtInFunctions['Array.append']!.operationIndex]: (_, element) => ({ elements: frame => [element!(frame)] }),
    [builtInFunctions['Array.insert']!.operationIndex]: (_, position, element) => ({ position, elements: frame => [element!(frame)] }),
    [builtInFunctions['Array.concat']!.operationIndex]: (_, elements) => ({ elements: elements! })
};
const TIMELINE_POSITION_INDEX = builtInFunctions['Flow.pageTimelinePosition']!.operationIndex;
const TYPED_PLACE_INDEX = builtInFunctions[TYPED_PLACE]!.operationIndex;

/**
 * Turns the words of an expression into nested functions, once; from then on the engine runs those. Words have no jumps, but neither
 * operators nor functions change anything, so what the result doesn't need is not evaluated and can't fail.
 */
export class ExpressionDecoder {
    constructor(private readonly environment: ExpressionEnvironment) {}

    decode(words: ArrayLike<number>, offset = 0): Evaluate {
        const { part } = this.read(words, offset);
        return part ? part.evaluate : () => undefined;
    }

    /** The value for whoever only sends it on: see `LentList`. */
    decodePassed(words: ArrayLike<number>): Evaluate {
        const { part } = this.read(words, 0);
        return part ? (part.lend ?? part.evaluate) : () => undefined;
    }

    /** What another flow gets, in the form of its type there. Nothing without an expression. */
    decodeParameter(words: ArrayLike<number>, valueType: string): Evaluate {
        const { part } = this.read(words, 0);
        if (!part) return () => undefined;
        const convert = this.environment.types.values.getParameterConverter(valueType);
        return convert ? frame => convert(part.evaluate(frame)) : part.evaluate;
    }

    /** `sendOutput` takes what is assigned to an output of the component that has the expression. */
    decodeTarget(words: ArrayLike<number>, offset: number, sendOutput: SendOutput): Target {
        const { part, end } = this.read(words, offset, sendOutput);
        return this.makeTarget(part, readType(words, end));
    }

    /**
     * An assignment as a whole. An array that gets further elements grows where it is: if a copy were made each time, a list that a flow
     * collects would take time with the square of its length. The first variables of a flow are its properties: what they have received may
     * have elements of other types, which an assignment converts or refuses.
     */
    decodeAssignment(target: ArrayLike<number>, value: ArrayLike<number>, sendOutput: SendOutput, propertyCount = 0): (frame: ExpressionFrame) => void {
        const { part: place, end } = this.read(target, 0, sendOutput);
        const typeIndex = readType(target, end);
        const { assign } = this.makeTarget(place, typeIndex);
        const { evaluate: read = () => undefined, lend, growth } = this.read(value, 0).part ?? {};
        const evaluate = place?.assignPlain || place?.isOutput ? (lend ?? read) : read;
        const assignWhole = (frame: ExpressionFrame) => assign(frame, evaluate(frame));
        const isInProperty = target[0]! >= EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR && target[0]! < EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR + propertyCount;
        if (!place?.canGrow || !growth || growth.path !== place.path || isInProperty) return assignWhole;
        const { canGrow, grow } = place;
        const { types } = this.environment;
        const type = types.getTypeByIndex(place.typeIndex ?? typeIndex);
        const convert = types.values.getConverter(type?.kind === 'array' ? type.elementType.valueType : 'any');
        const { position, elements } = growth;
        return frame => {
            if (!canGrow(frame)) return assignWhole(frame);
            const index = position && toWholeNumber(position(frame));
            // What it reads may be this place, which is shared from then on.
            const added = elements(frame);
            if (Array.isArray(added)) grow!(frame, added.map(element => convert(element)), index);
            else assignWhole(frame);
        };
    }

    /** Where the value of an ordinary expression stands. Nothing when it is computed, so that there is no place. */
    decodePlace(words: ArrayLike<number>): ((frame: ExpressionFrame) => Place | undefined) | undefined {
        return locatePart(this.read(words, 0).part);
    }

    private makeTarget(part: Part | undefined, typeIndex: number): Target {
        if (part?.branches) {
            const [test, ...parts] = part.branches;
            const [consequent, alternate] = parts.map(branch => this.makeTarget(branch, typeIndex)) as [Target, Target];
            const choose = (frame: ExpressionFrame) => (test(frame) ? consequent : alternate);
            return {
                assign: (frame, value) => choose(frame).assign(frame, value),
                locate: frame => choose(frame).locate(frame),
                refer: frame => choose(frame).refer(frame),
                evaluate: frame => choose(frame).evaluate(frame),
                isOutput: consequent.isOutput && alternate.isOutput
            };
        }
        if (!part?.locate) throw new Error(NO_PLACE);
        const { locate, assignPlain, evaluate, isOutput = false } = part;
        const { types } = this.environment;
        const valueType = types.getTypeByIndex(part.typeIndex ?? typeIndex)?.valueType ?? 'any';
        const convert = types.values.getConverter(valueType);
        const convertParameter = types.values.getParameterConverter(valueType);
        const assign: Assign = assignPlain
            ? (frame, value) => assignPlain(frame, convertPassed(value, convert))
            : (frame, value) => locate(frame).set(convertPassed(value, convert));
        const refer = (frame: ExpressionFrame) => (convertParameter ? new TypedPlace(locate(frame), convertParameter) : locate(frame));
        return { locate, refer, assign, evaluate, isOutput };
    }

    /** Nothing for the words of a property that has no expression. */
    private read(words: ArrayLike<number>, offset: number, sendOutput?: SendOutput): { part: Part | undefined; end: number } {
        const stack: Part[] = [];
        for (let position = offset; ; position++) {
            const word = words[position];
            if (word === undefined) throw new Error('The expression has no end');
            const index = word & INSTRUCTION_OPERAND_MASK;
            switch (word & INSTRUCTION_TYPE_MASK) {
                case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_CONSTANT: {
                    const constant = this.environment.constants[index];
                    stack.push({ evaluate: () => constant, constant, path: String(word), depth: 1 });
                    break;
                }
                case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_INPUT:
                    stack.push({
                        evaluate: ({ inputs }) => readInput(inputs, index),
                        peek: ({ inputs }) => lookAtInput(inputs, index),
                        lend: ({ inputs }) => inputs[index],
                        locate: ({ inputs }) => new InputPlace(inputs, index),
                        depth: 1
                    });
                    break;
                case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_LOCAL_VAR:
                    stack.push({ ...readLocal(index), path: String(word) });
                    break;
                case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_GLOBAL_VAR:
                    stack.push({ ...readGlobal(this.environment.globals, index), path: String(word) });
                    break;
                case EXPR_EVAL_INSTRUCTION_TYPE_PUSH_OUTPUT:
                    stack.push({
                        evaluate: () => undefined,
                        locate: frame => new OutputPlace(value => sendOutput!(frame, index, value)),
                        isOutput: true,
                        depth: 1
                    });
                    break;
                case EXPR_EVAL_INSTRUCTION_ARRAY_ELEMENT: {
                    const key = stack.pop()!;
                    stack.push(this.readElement(stack.pop()!, key));
                    break;
                }
                case EXPR_EVAL_INSTRUCTION_TYPE_OPERATION:
                    stack.push(this.readOperation(stack, index));
                    break;
                default:
                    return { part: stack.pop(), end: position };
            }
        }
    }

    private readElement(container: Part, key: Part): Part {
        const { getHostField, globals } = this.environment;
        const look = container.peek ?? container.evaluate;
        const locateContainer = locatePart(container);
        const readKey = key.peek ?? key.evaluate;
        const checkKey = (frame: ExpressionFrame) => {
            const value = readKey(frame);
            if (value === null || value === undefined) throw new Error('The index of an element is undefined');
            return value;
        };
        const peek: Evaluate = frame => {
            const value = look(frame);
            return value === null || value === undefined ? undefined : getElement(value, checkKey(frame), getHostField);
        };
        const locate =
            locateContainer &&
            ((frame: ExpressionFrame) => {
                const place = locateContainer(frame);
                if (!place) throw new Error(NO_PLACE);
                return new ElementPlace(place, checkKey(frame), getHostField, globals.listener);
            });
        return {
            // Whoever keeps a container from inside another holds a part of that one.
            evaluate: frame => {
                const value = peek(frame);
                if (container.peek && typeof value === 'object' && value !== null) container.evaluate(frame);
                return value;
            },
            peek,
            locate,
            ...(container.path !== undefined && key.path !== undefined && { path: `${container.path}[${key.path}]` }),
            ...(locate && {
                canGrow: (frame: ExpressionFrame) => isCopiedArray(peek(frame)),
                grow: (frame: ExpressionFrame, elements: readonly unknown[], position?: number) => locate(frame).grow(elements, position)
            }),
            depth: Math.max(container.depth, key.depth) + 1
        };
    }

    private readOperation(stack: Part[], index: number): Part {
        if (index === CONDITIONAL_OPERATION_INDEX) {
            const [test, consequent, alternate] = stack.splice(-3) as [Part, Part, Part];
            return joinConditional(test, consequent, alternate);
        }
        if (index === TYPED_PLACE_INDEX) {
            const [place, typeIndex] = stack.splice(-2) as [Part, Part];
            return { ...place, typeIndex: typeIndex.constant as number };
        }
        // Each page has its own, and widgets ask at any time.
        if (index === TIMELINE_POSITION_INDEX) return { evaluate: ({ page }) => page.timelinePosition, depth: 1 };
        const operation = operations[index];
        if (!operation) throw new Error(`Unknown operation ${index}`);
        const operandCount = operation.operandCount ?? (stack.pop()!.constant as number);
        const operands = operandCount > 0 ? stack.splice(-operandCount) : [];
        const { context } = this.environment;
        const { apply, isPlain, listCount = 0 } = operation;
        const depth = Math.max(0, ...operands.map(operand => operand.depth)) + 1;
        const isOnlySeen = (place: number) => isPlain || (place < listCount && depth <= MAX_DEPTH);
        const readers = operands.map(({ evaluate, peek }, place) => (isOnlySeen(place) ? (peek ?? evaluate) : evaluate));
        const [first, second] = readers;
        if (listCount > 0 && depth <= MAX_DEPTH) {
            const evaluate = keepElements(frame => apply(context, ...readers.map(read => read(frame))), operands.slice(0, listCount));
            const path = operands[0]!.path;
            const growth = path === undefined ? undefined : GROWTHS[index]?.(...operands.map(operand => operand.evaluate));
            return { evaluate, depth, ...(growth && { growth: { path: path!, ...growth } }) };
        }
        if (operandCount === 2) {
            const join = quickOperations[index] ?? ((left: Evaluate, right: Evaluate) => (frame: ExpressionFrame) => apply(context, left(frame), right(frame)));
            if (depth > MAX_DEPTH) return addStep(operands[0]!, left => join(left, second!));
            return { evaluate: join(first!, second!), depth };
        }
        if (operandCount === 0) return { evaluate: () => apply(context), depth };
        if (operandCount === 1) return { evaluate: frame => apply(context, first!(frame)), depth };
        return { evaluate: frame => apply(context, ...readers.map(read => read(frame))), depth };
    }
}

/** The number of the type that the end of an expression names; -1 when it names none. */
const readType = (words: ArrayLike<number>, end: number): number =>
    words[end] === EXPR_EVAL_INSTRUCTION_TYPE_END_WITH_DST_VALUE_TYPE ? words[end + 1]! | (words[end + 2]! << 16) : -1;

function locatePart(part: Part | undefined): ((frame: ExpressionFrame) => Place | undefined) | undefined {
    if (!part?.branches) return part?.locate;
    const [test, ...branches] = part.branches;
    const [consequent, alternate] = branches.map(locatePart);
    return (consequent || alternate) && (frame => (test(frame) ? consequent : alternate)?.(frame));
}

/** Whoever keeps elements in which something can change holds a part of their lists. */
function keepElements(makeList: Evaluate, lists: readonly Part[]): Evaluate {
    const kept = lists.filter(({ peek }) => peek);
    const isContainer = (element: unknown) => typeof element === 'object' && element !== null;
    if (kept.length === 0) return makeList;
    return frame => {
        const list = makeList(frame) as unknown[];
        if (list.some(isContainer)) for (const { evaluate } of kept) evaluate(frame);
        return list;
    };
}

function readLocal(index: number): Part {
    return {
        evaluate: ({ locals }) => locals.get(index),
        peek: ({ locals }) => locals.peek(index),
        lend: ({ locals }) => locals.lend(index),
        locate: ({ locals }) => new VariablePlace(locals, index),
        assignPlain: ({ locals }, value) => locals.set(index, value),
        canGrow: ({ locals }) => locals.canGrow(index),
        grow: ({ locals }, elements, position) => locals.grow(index, elements, position),
        depth: 1
    };
}

function readGlobal(globals: VariableList, index: number): Part {
    const place = new VariablePlace(globals, index);
    return {
        evaluate: () => globals.get(index),
        peek: () => globals.peek(index),
        lend: () => globals.lend(index),
        locate: () => place,
        assignPlain: (_, value) => globals.set(index, value),
        canGrow: () => globals.canGrow(index),
        grow: (_, elements, position) => globals.grow(index, elements, position),
        depth: 1
    };
}

function joinConditional(test: Part, consequent: Part, alternate: Part): Part {
    const decide = test.peek ?? test.evaluate;
    const [first, second] = [consequent.evaluate, alternate.evaluate];
    return {
        evaluate: frame => (decide(frame) ? first(frame) : second(frame)),
        branches: [decide, consequent, alternate],
        depth: Math.max(test.depth, consequent.depth, alternate.depth) + 1
    };
}

/** The value on the left as a function, for steps of a loop: it has one slot, which is read before anything can fill it again. */
function addStep(left: Part, join: (left: Evaluate) => Evaluate): Part {
    let current: unknown;
    const step = join(() => current);
    const run = (frame: ExpressionFrame, value: unknown) => {
        current = value;
        return step(frame);
    };
    if (left.steps) {
        left.steps.push(run);
        return left;
    }
    const steps = [run];
    const evaluate: Evaluate = frame => {
        let value = left.evaluate(frame);
        for (const next of steps) value = next(frame, value);
        return value;
    };
    return { evaluate, steps, depth: left.depth + 1 };
}
