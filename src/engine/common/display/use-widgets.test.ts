/*
 * An example project is loaded from its file and used as a person would: by clicks, drags, the
 * wheel and keys at fixed places of its page. `openExample` makes a new display for each use, so
 * no test sees the values that another has left. Most checks read a global variable afterwards,
 * while others compare the pixels of whole pictures.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { TestDisplay } from '../testing/run-display.ts';
import { DisplayKey } from './display-input.ts';

/** A display with all widgets of devices, which share a few variables. */
function openExample(change: (widgets: Record<string, any>[]) => void = () => {}): TestDisplay {
    // The path counts from the working directory. `change` gets the plain JSON before it is
    // loaded, so whatever it sets passes through the loader like the rest of the project.
    const json = JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8'));
    change(json.userPages[0].components);
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, json);
    store.setProject(project, undefined);
    return new TestDisplay(project);
}

// The level starts at 33 and the channel at 0. A typed 9 is added to the text and makes 339, which
// is limited to 100; hence the two backspaces before 42. The steps joined by `??` rely on `point`
// and `frames` returning nothing, as the next one would be left out otherwise.
test.each<[what: string, variable: string, value: unknown, use: (display: TestDisplay) => void]>([
    ['a toggle button', 'isOn', true, display => display.click(458, 164)],
    ['the middle of a slider', 'level', 50, display => display.click(553, 438)],
    ['a slider drawn beyond its end', 'level', 100, display => display.drag([536, 438], [700, 300])],
    ['a slider, turned', 'level', 35, display => display.point({ x: 553, y: 438, pressed: false }) ?? display.frame({ wheel: { deltaY: -200, pressed: false } })],
    ['the upper button of a number', 'level', 34, display => display.click(120, 226)],
    ['the lower button, held', 'level', 22, display => display.point({ x: 30, y: 226, pressed: true }) ?? display.frames(60) ?? display.point({ x: 30, y: 226, pressed: false })],
    ['a typed number', 'level', 42, display => (display.click(318, 438), display.type(DisplayKey.backspace, DisplayKey.backspace, '42', DisplayKey.enter))],
    ['a typed number that is too large', 'level', 100, display => (display.click(318, 438), display.type('9', DisplayKey.enter))],
    ['what is no number', 'level', 33, display => (display.click(318, 438), display.type('x', DisplayKey.enter))],
    ['what is typed and given up', 'level', 33, display => (display.click(318, 438), display.type('9', DisplayKey.escape), display.click(20, 20))],
    ['an option of a list', 'channel', 1, display => (display.click(424, 438), display.click(424, 409))],
    ['a list that is closed again', 'channel', 0, display => (display.click(424, 438), display.click(20, 20), display.click(424, 409))],
    ['a value below the band of a roller', 'channel', 2, display => display.click(513, 397)],
    ['a roller drawn up', 'channel', 3, display => display.drag([513, 380], [513, 304])],
    ['the second widget by key', 'isOn', true, display => display.type(DisplayKey.next, DisplayKey.next, DisplayKey.enter)]
])('%s changes "%s" to %s', (_what, variable, value, use) => {
    const display = openExample();
    use(display);
    expect(display.getGlobal(variable)).toBe(value);
    expect(display.errors).toEqual([]);
});

test('a typed fraction is stored in the type of its variable', () => {
    // The precision allows the field to take 42.7, so it is the variable's type that cuts the
    // value to 42. Rounding would give 43.
    const display = openExample(widgets => Object.assign(widgets.find(({ type }) => type.startsWith('Input'))!, { precision: '0.1' }));
    display.click(318, 438);
    display.type(DisplayKey.backspace, DisplayKey.backspace, '42.7', DisplayKey.enter);
    expect(display.getGlobal('level')).toBe(42);
});

test('a text that blinks comes and goes, and nothing else is drawn for it', () => {
    const display = openExample(([title]) => Object.assign(title!.style, { blink: true }));
    // The title lies in the upper 40 rows of a picture 800 pixels wide. It is seen if a pixel
    // there differs from the corner, which has the colour of the background.
    const isSeen = () => display.picture.some((pixel, at) => at < 40 * 800 && pixel !== display.getPixel(0, 0));
    const seen: boolean[] = [];
    // `frame` answers nothing when it had nothing to draw. Three entries in 100 frames thus mean
    // three drawings, and any other redrawing would make the list longer.
    for (let frame = 0; frame < 100; frame++) if (display.frame()) seen.push(isSeen());
    expect(seen).toEqual([false, true, false]);
});

test('what is drawn part by part looks as if it was drawn at once', () => {
    const display = openExample();
    let seed = 1;
    // The fixed seed gives the same rounds in each run, so a failure can be repeated. The product
    // stays below 2^53 and is exact: the first step gives 48271, and with a limit of 800 that is
    // 271.
    const random = (limit: number) => (seed = (seed * 48271) % 0x7fffffff) % limit;
    for (let round = 0; round < 150; round++) {
        const [x, y] = [random(800), random(480)];
        if (round % 5 === 0) display.type([DisplayKey.next, DisplayKey.up, DisplayKey.enter, 55][random(4)]!);
        else if (round % 7 === 0) display.drag([x, y], [random(800), random(480)]);
        else display.click(x, y);
        display.frames(random(4));
        const inParts = display.picture;
        // Marks the whole display as damaged, so the next frame draws everything anew. A
        // difference from the picture before means that some change didn't report the area it
        // touched.
        display.display.damage.addAll();
        display.frame();
        // What moves by itself may have gone on.
        if (display.frame() === undefined) expect(display.picture.findIndex((pixel, at) => pixel !== inParts[at]), `in round ${round}`).toBe(-1);
    }
    expect(display.errors).toEqual([]);
});

// Each value is wrapped in an array because `test.each` spreads arrays into arguments: `[]` would
// otherwise arrive as no value at all.
test.each([null, NaN, -1, 1e12, 0.5, '', 'text', true, [], [null, 'a'], { numItems: -3 }, new Date(0)].map(value => [value]))('widgets go on when all values are %j', value => {
    const display = openExample();
    for (const index of display.engine.globals.values.keys()) display.engine.globals.set(index, value);
    // 12 × 10 clicks in a grid over the page, so that the widgets also have to handle input with
    // these values and not only draw them.
    for (let x = 30; x < 800; x += 66) for (let y = 60; y < 480; y += 44) display.click(x, y);
    display.frames(3);
    expect(display.recorder.error).toBeUndefined();
});
