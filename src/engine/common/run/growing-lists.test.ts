/*
 * Builds random flows that grow, cut, share and change lists, and checks that they log what plain
 * copying would give. makeProgram carries out each step on both sides: as a component of the flow
 * and as the same change in a CopiedLists model. The components form one chain, so both sides
 * change in the same order. The logs stand at the end of that chain, when the lists have long gone
 * on changing, and must equal the expected texts in order.
 */
import { expect, test } from 'vitest';
import { describeFlow, setVariable } from '../../../actions/common/testing/describe-flow.ts';
import { makeRandom } from '../../../base/common/testing/random.ts';
import { TestRun } from '../testing/run-flow.ts';

const TYPES = { first: 'integer', second: 'integer', loose: 'any', points: 'struct:Point' };
type Name = keyof typeof TYPES;
/**
 * The steps that put in plain numbers choose among these; points has structures as elements and a
 * step of its own.
 */
const LISTS: Name[] = ['first', 'second', 'loose'];
const STRUCTURES = [{ name: 'Point', fields: [{ name: 'x', type: 'integer' }, { name: 'marks', type: 'array:integer' }] }];
const STEPS = 60;

interface Point {
    x: number;
    marks: number[];
}

/** What lists hold when each assignment and each line copies them. */
class CopiedLists {
    readonly lists: Record<Name, any[]>;

    constructor(length: number) {
        // Each place gets its own clone: with one shared object, points[0].x++ would count up
        // every point.
        const make = <T>(element: T) => Array.from({ length }, () => structuredClone(element));
        this.lists = { first: make(0), second: make(0), loose: make(0), points: make({ x: 0, marks: [0] }) };
    }

    /**
     * Without the clone, assigning one list to another would let a later change in place show in
     * both.
     */
    set(name: Name, list: unknown[]): void {
        this.lists[name] = structuredClone(list);
    }

    write = (name: Name): string => (name === 'points' ? this.lists.points.map(({ x, marks }: Point) => `${x}:${marks.join('.')}`) : this.lists[name]).join();
}

const writeList = (name: string) => `Array.join(${name}, ",")`;

/** A flow in which lists grow, are passed on and change, and what it logs. */
function makeProgram(seed: number) {
    const random = makeRandom(seed);
    const pick = <T>(list: readonly T[]): T => list[random(list.length)]!;
    const model = new CopiedLists(pick([1, 7, 70]));
    const { lists } = model;
    const initial = structuredClone(lists);
    const components: Parameters<typeof describeFlow>[0] = { start: 'Start' };
    const lines: string[] = [];
    const expected: string[] = [];
    let last = 'start';
    const add = (id: string, component: object) => {
        components[id] = component as { type: string };
        lines.push(`${last} -> ${id}`);
        last = id;
    };
    // The texts are taken when a list is passed on, though the logs that show them run after the
    // last step.
    const waiting: { id: string; text: string }[] = [];
    for (let i = 0; i < STEPS; i++) {
        const name = pick(LISTS);
        const other = random(3) ? name : pick(LISTS);
        const from = lists[other];
        const assign = (value: string, list: unknown[]) => {
            add(`set${i}`, setVariable(`${name} = ${value}`));
            model.set(name, list);
        };
        // Some positions lie outside the list: with 7 elements, 12 inserts at the end, and -3
        // becomes 0 in the model, since toSpliced would count it from the back.
        const position = pick([0, 0, 1, from.length - 1, from.length, from.length + 5, -3]);
        // Append stands here twice to be picked twice as often. Joining a list with itself doubles
        // it, so that step does nothing from 200 elements on; 199 can still become 398.
        const actions = [
            () => assign(`Array.append(${other}, ${i})`, [...from, i]),
            () => assign(`Array.append(${other}, ${i})`, [...from, i]),
            () => assign(`Array.insert(${other}, ${position}, ${i})`, from.toSpliced(Math.max(position, 0), 0, i)),
            () => assign(`Array.concat(${other}, [${i}, ${i + 1}])`, [...from, i, i + 1]),
            () => from.length < 200 && assign(`Array.concat(${other}, ${name})`, [...from, ...lists[name]]),
            () => assign(`Array.slice(${other}, 1)`, from.slice(1)),
            () => assign(`Array.remove(${other}, 2)`, from.toSpliced(2, 1)),
            () => assign(other, from),
            () => lists[name].length > 0 && assign(`${name}`, lists[name]),
            () => {
                // Slicing and removing can empty a list, which then has no element 0 to assign.
                if (lists[name].length === 0) return;
                add(`change${i}`, setVariable(`${name}[0] = ${i}`));
                lists[name][0] = i;
            },
            () => {
                add(`pass${i}`, { type: 'EvalExpr', expression: name });
                waiting.push({ id: `pass${i}`, text: model.write(name) });
            },
            () => {
                // The new point takes the list in first as its marks, so lists inside structures
                // are shared too. Index 0 exists because points starts with at least one element
                // and is never shortened.
                add(`point${i}`, setVariable(`points = Array.append(points, {x: ${i}, marks: first})`, 'points[0].x = points[0].x + 1', `points[0].marks = Array.append(points[0].marks, ${i})`));
                lists.points.push({ x: i, marks: [...lists.first] });
                lists.points[0].x++;
                lists.points[0].marks.push(i);
            }
        ];
        pick(actions)();
    }
    for (const [index, { id, text }] of waiting.entries()) {
        add(`log${index}`, { type: 'Log', value: writeList('x'), customInputs: [{ name: 'x', type: pick(['array:integer', 'any']) }] });
        lines.push(`${id}.result -> log${index}.x`);
        expected.push(text);
    }
    for (const name of LISTS) {
        add(`end-${name}`, { type: 'Log', value: writeList(name) });
        expected.push(model.write(name));
    }
    for (const index of [0, lists.points.length - 1]) {
        add(`point-${index}`, { type: 'Log', value: `points[${index}].x + ":" + Array.join(points[${index}].marks, ".")` });
        // Marks are joined with dots, so a comma stands only between points: "1:0.5,5:0" splits
        // into "1:0.5" and "5:0".
        expected.push(model.write('points').split(',').at(index)!);
    }
    // The flow must begin with the lists from before the steps; the model's own have changed by
    // now.
    const globalVariables = Object.entries(TYPES).map(([name, type]) => ({ name, type: `array:${type}`, defaultValue: JSON.stringify(initial[name as Name]) }));
    return { project: { globalVariables, structures: STRUCTURES, userPages: [{ name: 'Main', ...describeFlow(components, lines) }] }, expected };
}

/* COUNT=2000 npm test -- src/engine/common/run/growing-lists.test.ts looks further. */
test('whoever holds a list keeps it as it was, however it grows elsewhere', () => {
    for (let seed = 1; seed <= Number(process.env.COUNT ?? 12); seed++) {
        const { project, expected } = makeProgram(seed);
        expect(new TestRun(project).start().logs, `seed ${seed}`).toEqual(expected);
    }
});
