/*
 * Builds random projects for tests: variables, structures, pages, user widgets and an action, with
 * flows that join arbitrary components holding arbitrary expressions. `project` asks `flow` for
 * the flow of each page, widget and action, `flow` asks `component` for its parts, and these fill
 * their fields from `expression` and from the tables at the top. The choices come from one seeded
 * `random`, so the order of the draws is part of the result: one more draw changes what follows
 * it. `flow` also sets `places`, which the expressions written after that read.
 */
import { describeFlow } from '../../../actions/common/testing/describe-flow.ts';
import { makeRandom } from '../../../base/common/testing/random.ts';
import { builtInFunctions } from '../../../flow/common/expression/built-in-functions.ts';

/**
 * The tables below use these names, so a variable renamed or retyped here has to be followed
 * there. The default values matter too: `a` starts as 3, so `list[a]` at first points just past
 * the end of `[1, 2, 3]`.
 */
const VARIABLES: [name: string, type: string, defaultValue: string][] = [
    ['a', 'integer', '3'],
    ['b', 'integer', '-7'],
    ['d', 'double', '0.1'],
    ['f', 'float', '2.7'],
    ['s', 'string', '"x"'],
    ['t', 'boolean', 'true'],
    ['list', 'array:integer', '[1, 2, 3]'],
    ['names', 'array:string', '["one", "two"]'],
    ['point', 'struct:Point', '{x: 1, y: 2.5, name: "p"}'],
    ['points', 'array:struct:Point', '[{x: 1}, {x: 2}]'],
    ['line', 'struct:Line', '{from: {x: 3}, ends: [{name: "e"}, {y: 1}]}'],
    ['grid', 'array:array:integer', '[[1, 2], [3]]'],
    ['data', 'json', '{a: [1, [2]], b: {c: "x"}}'],
    ['thing', 'any', '{a: [1, [2]], b: {c: "x"}}'],
    ['anything', 'any', '5'],
    ['when', 'date', '"2024-02-29 12:30:05"'],
    ['days', 'array:date', '["2027-01-31", 951782400250]'],
    ['entry', 'struct:Entry', '{day: "1999-12-31", marks: [1.5, 2], inner: {x: 7}}'],
    ['entries', 'array:struct:Entry', '[{isOn: true}, {marks: [0.1]}]'],
    ['notes', 'array:json', '[{a: [1, 2]}, [3, "x"]]'],
    ['mode', 'enum:Mode', 'Mode.On']
];
/** Of inputs, parameters and user properties. Dates are read from other texts on devices. */
const DECLARED_TYPES = ['struct:Entry', 'array:float', 'enum:Mode', 'any', 'any', 'integer', 'float', 'double', 'boolean', 'string', 'array:integer', 'array:string', 'struct:Point', 'array:struct:Point'];
/** What expressions name inside of values of these types, or of something else that stands where one is declared. */
const PARTS: Record<string, string[]> = {
    'struct:Point': ['.x', '.y', '.name'],
    'struct:Entry': ['.day', '.marks', '.marks[1]', '.inner', '.inner.x', '.inner.name', '.isOn', '.mode', '.rest'],
    'array:struct:Point': ['[0]', '[1].x', '[a].name'],
    'array:integer': ['[0]', '[a]'],
    'array:string': ['[0]'],
    'array:float': ['[1]'],
    any: ['.x', '.inner.x', '[0]', '[1].x', '["new"]']
};
/**
 * The value itself and then its parts: a `v` of type `struct:Point` gives `v`, `v.x`, `v.y` and
 * `v.name`. A type without an entry in `PARTS`, such as `float`, gives just `v`.
 */
const namePlaces = ({ name, type }: { name: string; type: string }) => [name, ...(PARTS[type] ?? []).map(part => name + part)];
/**
 * `project` turns these into lists of fields. The paths in `PARTS` and `PLACES` and the default
 * values in `VARIABLES` name the same fields, so they have to change together.
 */
const STRUCTURES = { Entry: { day: 'date', marks: 'array:float', inner: 'struct:Point', isOn: 'boolean', mode: 'enum:Mode', rest: 'any' }, Point: { x: 'integer', y: 'double', name: 'string' }, Line: { from: 'struct:Point', ends: 'array:struct:Point' } };
/**
 * These are read inside expressions and are also what `assignment` writes to, so literals and
 * calls don't belong here.
 */
const PLACES = ['a', 'b', 'd', 'f', 's', 't', 'list[1]', 'list[a]', 'names[0]', 'point.x', 'point.y', 'point.name', 'points[1].x', 'points[a].name', 'anything', 'point', 'points[0]', 'list', 'names', 't ? a : b', 'line.from.x', 'line.ends[a].name', 'line.ends[1]', 'grid[1][0]', 'grid[0]', 'data', 'thing', 'thing["a"][0]', 'thing["a"][1][a]', 'thing["b"]["c"]', 'thing["b"]', 'thing["new"]', '(t ? list : names)[1]', '(t ? points[0] : line.from).x', 'entry.marks', 'entry.marks[1]', 'entry.inner', 'entry.inner.name', 'entry.isOn', 'entry.mode', 'entry.rest', 'entries[a]', 'entries[1].inner.y', 'entries[0].marks[a]', 'entries', 'mode', 'notes[a]'];
/**
 * Here `data` stands twice and so comes up twice as often as the others. Some literals mix types
 * on purpose of variety, such as `[a, d]` with an integer and a double.
 */
const CONTAINERS = ['notes', 'notes[1]', 'entry', 'entries', 'entries[1]', 'entry.marks', 'days', '{inner: point, marks: list, isOn: s}', '[entry]', 'list', 'names', 'point', 'points', 'points[0]', 'line', 'grid', 'data', 'data', 'thing["a"]', '[a, d]', '[s]', '[[a], s]', '{x: a, name: s}', '{y: 1}', '{from: point, ends: points}'];
/**
 * Many lie where number types end: 2147483648 is one more than a signed 32-bit integer holds,
 * 16777217 is 2^24 + 1, which a 32-bit float rounds to 16777216, and 9007199254740993 is 2^53 + 1,
 * which a double can't hold either. The quotients keep their parentheses because they are pasted
 * between operators: `2 * 0/0` would divide the product.
 */
const NUMBERS = ['0', '1', '2', '-1', '7', '0.1', '0.5', '3.25', '1000', '2147483647', '1e21', '1e-7', '2147483648', '-2147483649', '4294967297', '9007199254740993', '1.7976931348623157e308', '5e-324', '1.005', '(0/0)', '(1/0)', '(0 * -1)', '16777217'];
const TEXTS = ['"a😀ö"', '"ÄÖß é"', '"0x1f"', '"-1e400"', '"\\u2003x\\u00a0"', '""', '"abc"', '"12"', '" 3.5 "', '"ä€"', '"true"', '"%5.1f|%s"', '"a.1"', '"{\\"a\\": [1, 2]}"'];
/** The others depend on where they run, or differ in the last digit. */
const FUNCTIONS = Object.entries(builtInFunctions).filter(([name]) => !/^Flow\.|^Date\.(now|toLocaleString|fromString)|^Math\.(random|exp|log|sin|cos|tan|asin|acos|atan|pow)|fromCodePoint|Blob.fromString|sha256/.test(name));
/** Texts that aren't dates are other ones on devices. */
const DATES = ['when', 'days[0]', 'days[a]', 'entry.day', 'entries[0].day', 'Date.make(a, b, 30)', 'Date.make(2024, 2, 30, a, -b, 61.5, 1500)', 'Date.fromString("2027-01-31T12:30:05.250Z")', 'Date.fromString("1969-12-31")', 'd', 'a', '1e15', '-1e13', '9e15', '(0/0)'];
/**
 * Values are assigned to these, so unlike `DATES` they hold no calls or numbers.
 */
const DATE_PLACES = ['when', 'days[1]', 'days[a]', 'entry.day', 'entries[1].day'];
/** Lists to which flows add elements where they stand. */
const GROWING = ['list', 'names', 'points', 'grid', 'grid[0]', 'grid[a]', 'line.ends', 'entries', 'entry.marks', 'entries[a].marks', 'thing["a"]', 'data', 'anything', 'notes'];
const OPERATORS = ['+', '-', '*', '/', '%', '<<', '>>', '&', '|', '^', '==', '!=', '<', '>', '<=', '>=', '&&', '||'];

/** Something with a flow of its own; its Input and Output have names that begin with the id. */
interface Callee {
    /**
     * Also the prefix given to `flow` for the callee, which is how `halfin` and `halfout` come to
     * be names on both sides.
     */
    id: string;
    type: string;
}
/**
 * The `action` has to equal the name that `project` gives to the action. All fields but `id` are
 * copied into the component that makes the call.
 */
const ACTION = { id: 'half', type: 'CallAction', action: 'half' };
/**
 * `makePart` names the widget's page after the `id`, so `userWidgetPageName` has to be the same
 * text.
 */
const OUTER = { id: 'outer', type: 'LVGLUserWidgetWidget', userWidgetPageName: 'outer' };
const INNER = { id: 'inner', type: 'LVGLUserWidgetWidget', userWidgetPageName: 'inner' };

/** Flows of anything that can be joined, with expressions of anything that can be written: most fail sooner or later. */
export class RandomFlows {
    readonly random: (limit: number) => number;
    /** Only what others start has properties. */
    private places = PLACES;
    /**
     * Drawn once for each instance and shared by the action and both widgets, so a caller can fill
     * the same two names whichever callee it picks.
     */
    private readonly userProperties: { id: string; name: string; type: string; assignable: boolean }[];

    constructor(seed: number) {
        // Has to be set before the next line, because `pick` reads `this.random` when it is
        // called.
        this.random = makeRandom(seed);
        this.userProperties = ['given', 'place'].map(name => ({ id: name, name, type: this.pick(DECLARED_TYPES), assignable: name === 'place' }));
    }

    /**
     * The list must not be empty: there would be no element to return, and the `!` hides that from
     * the type checker.
     */
    readonly pick = <T>(list: readonly T[]): T => list[this.random(list.length)]!;

    /**
     * Writes an expression as text, nested at most `depth` operators or calls deep. Types are not
     * matched, so an operator can get operands it has no use for.
     */
    expression(depth = 3): string {
        const inner = () => this.expression(depth - 1);
        // At depth 0 nothing is drawn here and 13 leads to the default, a plain place or date,
        // which ends the recursion. Above that, 5 of 14 draws give a binary operator, 2 a function
        // call and 2 the default.
        switch (depth > 0 ? this.random(14) : 13) {
            case 0:
            case 1:
            case 2:
            case 3:
            case 4:
                return `(${inner()} ${this.pick(OPERATORS)} ${inner()})`;
            case 5:
                return `(${inner()} ? ${inner()} : ${inner()})`;
            case 6:
                // The parentheses keep signs apart: `-` before `-1` becomes `-(-1)` and not `--1`.
                return `${this.pick(['-', '!', '~', '+'])}(${inner()})`;
            case 7:
                return this.pick(CONTAINERS);
            case 8:
                return this.pick(TEXTS);
            case 9:
                return this.pick(NUMBERS);
            case 10:
            case 11:
                return this.call(depth);
            default:
                // One draw in eight gives a date, the others a place. `this.places` is read at
                // this moment, so it is the set that belongs to the flow being built.
                return this.pick(this.random(8) ? this.places : DATES);
        }
    }

    /** A function with arguments that mostly suit it. */
    private call(depth: number): string {
        const [name, { parameters }] = this.pick(FUNCTIONS);
        const args: string[] = [];
        for (const { type, isOptional } of parameters) {
            // Arguments go by position, so leaving out one optional parameter ends the list and
            // leaves out those after it.
            if (isOptional && this.random(2)) break;
            // A date parameter gets a date without the draw below, so arbitrary expressions don't
            // reach it.
            if (type === 'date') args.push(this.pick(DATES));
            else if (this.random(4) === 0) args.push(this.expression(depth - 1));
            else if (type.startsWith('array:') || type === 'json') args.push(this.pick(CONTAINERS));
            else args.push(this.pick(type === 'string' || type === 'blob' ? TEXTS : type === 'any' ? this.places : NUMBERS));
        }
        return `${name}(${args.join(', ')})`;
    }

    /**
     * One assignment in six appends to a list. Of the others, one in six writes a date to a date,
     * and the rest write any expression to any place.
     */
    private assignment() {
        // Drawn even when the list isn't used; moving it into the branch would change what each
        // seed gives.
        const list = this.pick(GROWING);
        if (this.random(6) === 0) return { variable: list, value: `Array.append(${list}, ${this.expression(1)})` };
        return this.random(6) ? { variable: this.pick(this.places), value: this.expression() } : { variable: this.pick(DATE_PLACES), value: this.pick(DATES) };
    }

    /** What a caller gives to the properties of an action or a user widget. */
    private userPropertyValues() {
        // The keys are the names of the user properties made in the constructor. `place` is the
        // assignable one, so it gets something that can be written to instead of a whole
        // expression.
        return { values: { given: this.expression(1), place: this.pick(PLACES) } };
    }

    /**
     * Returns a component together with the names of its inputs and outputs, from which `flow`
     * makes the lines. Names listed here have to be those the component type really has.
     */
    private component(callees: readonly Callee[]): { component: { type: string; [property: string]: unknown }; inputs: string[]; outputs: string[] } {
        const flow = { inputs: ['@seqin'], outputs: ['@seqout'] };
        const catchError = this.random(6) === 0;
        // Spread into a component, this adds the flag only when it is set, so the property is
        // otherwise absent instead of false.
        const more = catchError ? { catchError } : {};
        const errors = catchError ? ['@error'] : [];
        const input = { name: 'v', type: this.pick(DECLARED_TYPES) };
        // Without callees the limit is 15, so the default isn't reached and `pick` gets no empty
        // list. With callees, 3 of 18 draws make a call.
        switch (this.random(callees.length > 0 ? 18 : 15)) {
            case 0:
            case 1:
            case 2: {
                const entries = Array.from({ length: 1 + this.random(3) }, () => this.assignment());
                return { component: { type: 'SetVariable', entries, ...more }, inputs: flow.inputs, outputs: ['@seqout', ...errors] };
            }
            case 3:
                // The value names the custom input or a part of it, such as `v.inner.x`, so this
                // reads what arrives over a line to `v`.
                return { component: { type: 'Log', value: this.pick(namePlaces(input)), customInputs: [input] }, inputs: ['@seqin', 'v'], outputs: flow.outputs };
            case 4:
                return { component: { type: 'Log', value: this.expression(), ...more }, inputs: flow.inputs, outputs: ['@seqout', ...errors] };
            case 5:
                return { component: { type: 'IsTrue', value: this.expression() }, inputs: flow.inputs, outputs: ['@seqout', 'True', 'False'] };
            case 6:
                return { component: { type: 'EvalExpr', expression: this.expression(), ...more }, inputs: flow.inputs, outputs: ['@seqout', 'result', ...errors] };
            case 7:
                // Two in three wait for a literal number below 20; the others take whatever an
                // expression gives.
                return { component: { type: 'Delay', milliseconds: this.random(3) ? String(this.random(20)) : this.expression(1), ...more }, inputs: flow.inputs, outputs: ['@seqout', ...errors] };
            case 8:
                return { component: { type: 'Loop', variable: this.pick(['a', 'b', 'd', 'list[0]']), from: this.pick(['0', 'a', '0.5', '-2']), to: this.pick(['3', 'b', 's']), step: this.pick(['1', '1', '-1', '0.75', 'd']), version: 1 }, inputs: ['start', 'next'], outputs: ['@seqout', 'done'] };
            case 9:
                return { component: { type: 'Counter', countValue: this.pick(['2', 'a', '1.5', 's']) }, inputs: flow.inputs, outputs: ['@seqout', 'done'] };
            case 10:
                // The second condition is the literal `true`, so it holds whatever becomes of the
                // first.
                return { component: { type: 'Switch', tests: [{ condition: this.expression(2), outputName: 'one', outputValue: this.expression(2) }, { condition: 'true', outputName: 'two' }] }, inputs: flow.inputs, outputs: ['@seqout', 'one', 'two'] };
            case 11:
                // Here are the components with one side only: watching has no inputs and an error
                // no outputs. `flow` leaves them out of its targets or its sources.
                return this.random(3) === 0
                    ? { component: { type: 'WatchVariable', variable: this.random(2) ? this.pick(this.places) : this.expression(2) }, inputs: [], outputs: ['@seqout', 'variable'] }
                    : { component: { type: 'Error', message: '"failed " + a' }, inputs: flow.inputs, outputs: [] };
            case 12:
                return { component: { type: 'SortArray', array: this.pick(CONTAINERS), ascending: this.random(2) > 0, ...this.pick([{}, { structureName: 'Point', structureFieldName: 'y' }]), ...more }, inputs: flow.inputs, outputs: ['@seqout', 'result', ...errors] };
            case 13:
                return { component: { type: 'Compare', A: this.expression(1), B: this.expression(1), C: this.expression(1), operator: this.pick(['=', '<>', 'NOT', 'XOR', 'BETWEEN']) }, inputs: flow.inputs, outputs: ['True', 'False'] };
            case 14:
                return { component: { type: 'TestAndSet', variable: this.pick(['t', 'thing["b"]["c"]', 'anything', 'point.y']), ...more }, ...flow };
            default: {
                // The `id` is taken out because it only serves to name the input and output; the
                // rest describes the call.
                const { id, ...called } = this.pick(callees);
                return { component: { ...called, ...more, userPropertyValues: this.userPropertyValues() }, inputs: ['@seqin', `${id}in`], outputs: ['@seqout', `${id}out`, ...errors] };
            }
        }
    }

    /**
     * Makes the components first and then the lines between them. `prefix` begins the name of each
     * component; `isCalled` adds what a caller needs: an input, an output and an end.
     */
    private flow(prefix: string, callees: readonly Callee[], isCalled: boolean) {
        // Has to come before the components are made, since their expressions read it. The user
        // properties stand in threefold to come up more often: with an integer and a
        // `struct:Point` they have 1 + 4 names, which makes 15 entries beside those of `PLACES`.
        this.places = isCalled ? [...PLACES, ...Array(3).fill(this.userProperties.flatMap(namePlaces)).flat()] : PLACES;
        const components: Parameters<typeof describeFlow>[0] = { [`${prefix}start`]: 'Start' };
        const sources: [string, string[]][] = [[`${prefix}start`, ['@seqout']]];
        const targets: [string, string[]][] = [];
        // Between 2 and 8 components, besides the start and those added below.
        const count = 2 + this.random(7);
        for (let i = 0; i < count; i++) {
            const { component, inputs, outputs } = this.component(callees);
            const name = `${prefix}${i}`;
            components[name] = component;
            if (outputs.length > 0) sources.push([name, outputs]);
            if (inputs.length > 0) targets.push([name, inputs]);
        }
        if (isCalled) {
            // Together with the prefix this is the name that `component` lists among the inputs of
            // a call, so `in` and `out` can't be renamed here alone.
            components[`${prefix}in`] = { type: 'Input', name: 'in', inputType: this.pick(DECLARED_TYPES) };
            components[`${prefix}out`] = { type: 'Output', name: 'out', outputType: 'any' };
            components[`${prefix}end`] = 'End';
            sources.push([`${prefix}in`, ['@seqout']]);
            targets.push([`${prefix}out`, ['@seqin']], [`${prefix}end`, ['@seqin']]);
        }
        // One flow in four gets this component, which is a source and not a target, so no line
        // leads to it.
        if (this.random(4) === 0) {
            components[`${prefix}caught`] = 'CatchError';
            sources.push([`${prefix}caught`, ['@seqout', 'Message']]);
        }
        const lines: string[] = [];
        for (const [source, outputs] of sources)
            for (const output of outputs)
                if (targets.length > 0 && this.random(5) > 0) {
                    // Any target will do, also the source itself or one that has lines already, so
                    // flows can have cycles and inputs can be joined several times. An output has
                    // one line at most, and about one in five has none.
                    const [target, inputs] = this.pick(targets);
                    lines.push(`${source}.${output} -> ${target}.${this.pick(inputs)}`);
                }
        return describeFlow(components, lines);
    }

    /** Pages with user widgets, which have others inside, and all call an action. */
    project(pageCount = 1) {
        // A second call goes on with the same random sequence: it gives other flows, but the same
        // user properties.
        const { userProperties } = this;
        // The lists of callees go one way, from pages to `outer`, to `inner`, to `half`, which
        // calls nothing. A callee that led back would let flows start each other without end.
        const makePart = (id: string, callees: readonly Callee[]) => ({ name: id, isUsedAsUserWidget: true, ...this.flow(id, callees, true), userProperties });
        // The properties are evaluated from top to bottom and draw as they go, so pages come
        // before widgets and the action. Another order would give other flows for the same seed.
        return {
            globalVariables: VARIABLES.map(([name, type, defaultValue]) => ({ name, type, defaultValue })),
            enums: [{ name: 'Mode', members: [{ name: 'Off', value: 0 }, { name: 'On', value: 1 }, { name: 'Auto', value: 5 }] }],
            structures: Object.entries(STRUCTURES).map(([name, fields]) => ({ name, fields: Object.entries(fields).map(([name, type]) => ({ name, type })) })),
            userPages: Array.from({ length: pageCount }, (_, index) => ({ name: `Page ${index}`, ...this.flow(`m${index}`, [ACTION, OUTER], false) })),
            userWidgets: [makePart(OUTER.id, [ACTION, INNER]), makePart(INNER.id, [ACTION])],
            actions: [{ objID: ACTION.id, name: ACTION.action, implementationType: 'flow', ...this.flow(ACTION.id, [], true), userProperties }]
        };
    }
}
