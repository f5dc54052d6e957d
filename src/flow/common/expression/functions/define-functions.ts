import { toDate, toNumber, toText, toWholeNumber } from '../dynamic-values.ts';
import { ExpressionError } from '../expression-error.ts';

/** What functions ask of the place where they run: the editor or the flow engine. */
export interface OperationContext {
    /** Indexes of the list and grid items that are being drawn, the innermost first. */
    readonly indexes: readonly number[];
    /** Seconds since the start of the page's timeline. */
    readonly timelinePosition: number;
    /** A text resource in the selected language. */
    translate(textResourceId: string): string;
    /** The colour's number (0xRRGGBB) in the selected theme. */
    getThemeColor(colorIndex: number): number;
    /** A constant that depends on where the project runs, such as "System.Platform". */
    getSystemConstant(name: string): unknown;
    /** The value as a place of the type holds it. Throws when it can't be of the type. */
    convertValue(value: unknown, valueType: string): unknown;
}

export interface FunctionParameter {
    name: string;
    type: string;
    isOptional: boolean;
    /** Takes every further argument. */
    isRest: boolean;
}

/** One function of the language: the checker, the evaluator, the compiler, the flow engine, completion and the help read this record. */
export interface BuiltInFunction {
    /** The number of the operation in compiled expressions. Once given it stays: built projects hold it. */
    operationIndex: number;
    /** How the function is written, such as "Math.abs(value: double): double". */
    signature: string;
    help: string;
    parameters: FunctionParameter[];
    /** The names of the arguments. */
    args: string[];
    arity: number | { min: number; max?: number };
    /** Takes the arguments as they come and converts them to the types of the parameters. */
    eval(context: OperationContext, ...args: unknown[]): unknown;
    getValueType(...types: string[]): string;
    /** Whether the function exists in a project; absent: in every one. */
    enabled?(traits: { isLVGL: boolean }): boolean;
}

type Implementation = (context: OperationContext, ...args: any[]) => unknown;
type Options = Partial<Pick<BuiltInFunction, 'enabled' | 'getValueType'>>;

/** A signature, its help, what it does with converted arguments, and what the signature can't say. */
export type FunctionRow = [signature: string, help: string, implementation: Implementation, options?: Options];

/** Names the functions by their signatures and numbers them from the first index on. */
export function defineFunctions(firstIndex: number, rows: FunctionRow[]): [name: string, builtInFunction: BuiltInFunction][] {
    return rows.map(([signature, help, implementation, options], position) => {
        const [, name, parameterTexts, resultType] = /^([\w.]+)\((.*)\): (.+)$/.exec(signature)!;
        const parameters = parameterTexts ? parameterTexts.split(', ').map(text => parseParameter(text)) : [];
        return [
            name!,
            {
                operationIndex: firstIndex + position,
                signature,
                help,
                parameters,
                args: parameters.map(parameter => parameter.name),
                arity: arityOf(parameters),
                eval: convertArguments(name!, parameters, implementation),
                getValueType: () => resultType!,
                ...options
            }
        ];
    });
}

function parseParameter(text: string): FunctionParameter {
    const [, rest, name, optional, type] = /^(\.\.\.)?(\w+)(\?)?: (.+)$/.exec(text)!;
    return { name: name!, type: type!, isOptional: optional !== undefined || rest !== undefined, isRest: rest !== undefined };
}

function arityOf(parameters: FunctionParameter[]): BuiltInFunction['arity'] {
    const min = parameters.filter(parameter => !parameter.isOptional).length;
    if (parameters.at(-1)?.isRest) return { min };
    return min === parameters.length ? min : { min, max: parameters.length };
}

type Converter = (value: unknown, functionName: string, parameterName: string) => unknown;

const CONVERTERS: Record<string, Converter | undefined> = {
    integer: toWholeNumber,
    float: toNumber,
    double: toNumber,
    string: value => (value === null || value === undefined ? '' : toText(value)),
    boolean: Boolean,
    date: toDate,
    blob: (value, functionName, parameterName) => {
        if (value instanceof Uint8Array) return value;
        if (typeof value === 'string') return new TextEncoder().encode(value);
        throw new ExpressionError(`${functionName}: "${parameterName}" must be a blob or a text`);
    },
    array: (value, functionName, parameterName) => {
        if (Array.isArray(value)) return value;
        throw new ExpressionError(`${functionName}: "${parameterName}" must be an array${value === null ? ', and is null' : ''}`);
    }
};

function convertArguments(name: string, parameters: FunctionParameter[], implementation: Implementation): BuiltInFunction['eval'] {
    const converters = parameters.map(({ type }) => CONVERTERS[type.startsWith('array:') ? 'array' : type]);
    const convert = (value: unknown, index: number) => {
        const { name: parameterName, isOptional } = parameters[index]!;
        const converter = converters[index];
        return converter && !(isOptional && value === undefined) ? converter(value, name, parameterName) : value;
    };
    if (parameters.length === 0) return implementation;
    if (parameters.length === 1 && !parameters[0]!.isRest) return (context, value) => implementation(context, convert(value, 0));
    const last = parameters.length - 1;
    return (context, ...args) => implementation(context, ...args.map((value, index) => convert(value, Math.min(index, last))));
}
