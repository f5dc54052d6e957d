/*
 * Times single frames of a running device screen in four situations: one value changes, everything
 * is redrawn, nothing changes, and a long list glides. `open` loads the example project with an
 * added variable and altered widgets, and `measure` repeats a frame with an untimed preparation
 * before it. The first three situations use the same display in turn, the list has its own.
 */
import { readFileSync } from 'node:fs';
import { loadProject } from '../../src/project/common/store/project-text.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import { TestDisplay } from '../../src/engine/common/testing/run-display.ts';
import { median, timeOf } from './times.ts';

export const name = 'Running screens of devices, 800 × 480 with 63 widgets of all kinds';

const ROUNDS = 300;
const ITEMS = 1000;

/** The example with all widgets, whose first page has others if they are given. */
function open(variable: object, change: (components: object[]) => object[]): TestDisplay {
    // Read anew for each display, because the parsed project is changed below.
    const json = JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8'));
    json.userPages[0].components = change(json.userPages[0].components);
    // Put in front, so the added variable has index 0, which the changing round relies on.
    json.variables.globalVariables.unshift(variable);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.setProject(loadProject(store, json), undefined);
    return new TestDisplay(store.project!);
}

const text = (data: string, place: object) => ({ type: 'TextWidget', width: 150, height: 40, data, style: { useStyle: 'default' }, ...place });

async function measure(rounds: number, prepare: (round: number) => void, run: () => void): Promise<number[]> {
    const times: number[] = [];
    for (let round = 0; round < rounds; round++) {
        // Outside the timed part, so that setting a value or marking damage is not counted.
        prepare(round);
        times.push(await timeOf(run));
    }
    // The first third is warm-up: of 300 rounds the last 200 count.
    return times.slice(rounds / 3);
}

/** Of 100 frames, those that take longer than a display shows one. */
const countLate = (times: readonly number[]): number => (100 * times.filter(time => time > 16).length) / times.length;

export async function run() {
    const page = open({ name: 'value', type: 'integer', defaultValue: '0' }, widgets => [...widgets, text('value', { left: 600, top: 0 })]);
    // Counting from 1 makes each value differ from the one before, including the default of 0. An
    // equal value might leave nothing to draw.
    const change = (round: number) => page.engine.globals.set(0, round + 1);
    const frame = () => void page.frame();
    const changed = await measure(ROUNDS, change, frame);
    const full = await measure(ROUNDS, () => page.display.damage.addAll(), frame);
    const idle = await measure(ROUNDS, () => {}, frame);

    const cells = [0, 160, 320, 480].map(left => text('items[$index]', { left, top: 0 }));
    const itemWidget = { type: 'ContainerWidget', width: 800, height: 40, layout: 'static', widgets: cells, style: { useStyle: 'default' } };
    // The inner array turns into text with commas, which gives a literal of the form ["Item
    // 0","Item 1"].
    const items = { name: 'items', type: 'array:string', defaultValue: `[${Array.from({ length: ITEMS }, (_, at) => `"Item ${at}"`)}]` };
    const list = open(items, () => [{ type: 'ListWidget', left: 0, top: 0, width: 800, height: 480, data: 'items', itemWidget }]);
    // Every 60th round turns the wheel by 5000 and the others by 0, so most timed frames show the
    // list moving on by itself. After the warm-up, the turns at 120, 180 and 240 remain.
    const swipe = await measure(ROUNDS, round => list.display.showFrame({ pointerEvents: [], keysPressed: [], wheel: { deltaY: round % 60 === 0 ? 5000 : 0, pressed: false } }), () => void list.frame());
    // The limit for late frames starts from those of the idle screen, so a busy computer does not
    // count against the list: with 1 of 100 late at rest, 3 are allowed.
    return [
        { label: 'one value changes', value: median(changed), limit: 2, unit: 'ms' },
        { label: 'everything is drawn again', value: median(full), limit: 10, unit: 'ms' },
        { label: 'nothing changes', value: median(idle), unit: 'ms' },
        { label: `a list of ${ITEMS} glides past, one frame`, value: median(swipe), unit: 'ms' },
        { label: 'late frames of 100 among those', value: countLate(swipe), limit: countLate(idle) + 2, unit: '' }
    ];
}
