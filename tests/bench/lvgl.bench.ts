/*
 * Measures the LVGL module in three parts: edits on a page with many labels, the first picture and
 * a changed text in a fresh module, and the memory that many rebuilds leave behind. Each timed
 * step ends by fetching the synced buffer, so that the times cover the picture and not only the
 * changes to the objects. The edits are given as a share of a full rebuild, which makes them less
 * dependent on the machine.
 */
import { createModule, type LvglModule } from '../../src/lvgl/common/module/lvgl-module.ts';
import { readBuiltInFonts } from '../../src/lvgl/node/testing/fonts.ts';
import type { LVGLLabelWidget } from '../../src/lvgl-widgets/common/widgets/label.ts';
import { show, widget } from '../../src/lvgl-widgets/node/testing/show-page.ts';
import { median } from './times.ts';

export const name = 'The LVGL preview: a screen of 50 objects, 480 x 320';

const WIDTH = 480;
const HEIGHT = 320;
const ROUNDS = 60;
const REBUILDS = 1000;
const fonts = readBuiltInFonts();

function openModule(): LvglModule {
    const lvgl = createModule('9.5.0', { fonts });
    lvgl._init!(0, 0, 0, 0, WIDTH, HEIGHT, 0, 0, 0);
    return lvgl;
}

const KINDS = ['button', 'slider', 'switch', 'checkbox', 'bar', 'arc', 'dropdown', 'obj', 'label', 'led'];

/** Five rows of ten widgets, as a preview creates them. Answers the screen and a label in it. */
function buildScreen(lvgl: LvglModule): { screen: number; label: number } {
    const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, WIDTH, HEIGHT);
    let label = 0;
    for (let i = 0; i < 50; i++) {
        const kind = KINDS[i % KINDS.length]!;
        const object = lvgl[`_lv_${kind}_create`]!(screen);
        // Ten columns of 48 and five rows of 64 fill the 480 x 320 exactly. Object 23 stands at
        // 144, 128.
        lvgl._lv_obj_set_pos!(object, (i % 10) * 48, Math.floor(i / 10) * 64);
        // A label is left without a set size. Of the five labels the last one, object 48, is
        // answered.
        if (kind !== 'label') lvgl._lv_obj_set_size!(object, 44, 40);
        else label = object;
    }
    lvgl._lvglScreenLoad!(-1, screen);
    return { screen, label };
}

const time = (work: () => void) => {
    const start = performance.now();
    work();
    return performance.now() - start;
};

/** Builds the screen again and again, each time in place of the last one. */
function rebuild(lvgl: LvglModule, count: number): void {
    let before = 0;
    for (let i = 0; i < count; i++) {
        const { screen } = buildScreen(lvgl);
        lvgl._getSyncedBuffer!();
        // The old screen goes only after buildScreen has loaded the new one, so the screen that is
        // deleted is not the one on display. In the first round there is none, which 0 stands for.
        if (before) lvgl._lvglDeleteObject!(before);
        before = screen;
    }
}

function measureGrowth(): number {
    const lvgl = openModule();
    const used = () => {
        // The function gc exists only if Node was started with --expose-gc. Collecting first
        // leaves in the count what is still referenced.
        global.gc!();
        return process.memoryUsage().heapUsed + process.memoryUsage().arrayBuffers;
    };
    // A tenth of the rebuilds runs before the first count, so that what grows once and then stays
    // isn't taken for growth.
    rebuild(lvgl, REBUILDS / 10);
    const before = used();
    rebuild(lvgl, REBUILDS);
    return (used() - before) / 2 ** 20;
}

const LABELS = 1000;

/** One of many labels on an edited page moves, as an arrow key does it, or gets another text. */
function measureEdits(): { move: number; change: number; rebuild: number } {
    const labels = Array.from({ length: LABELS }, (_, i) => widget('Label', { left: (i % 20) * 10, top: (i / 20) * 2, text: `${i}` }));
    const { store, page, runtime, module, draw, widgets } = show(labels);
    const rounds = Array.from({ length: ROUNDS }, (_, round) => {
        // Each change to the store happens before its clock starts, so only the work of bringing
        // the picture up to date is timed.
        store.updateObject(widgets[LABELS / 2]!, { left: round });
        const move = time(() => {
            runtime.moveWidgets();
            runtime.placeWidgets();
            module._getSyncedBuffer!();
        });
        const show = () => {
            draw();
            module._getSyncedBuffer!();
        };
        store.updateObject(widgets[LABELS / 2]! as LVGLLabelWidget, { text: `${round}` });
        const change = time(show);
        // All that stands on a page is made for its size.
        store.updateObject(page, { height: 100 + (round % 2) });
        // The height alternates between 100 and 101, so each round differs from the last one and
        // there is something to make anew.
        return { move, change, rebuild: time(show) };
    }).slice(ROUNDS / 3);
    // The first third of the rounds was cut off above as warm-up, so 40 of the 60 count.
    const medianOf = (name: 'move' | 'change' | 'rebuild') => median(rounds.map(round => round[name]));
    return { move: medianOf('move'), change: medianOf('change'), rebuild: medianOf('rebuild') };
}

export async function run() {
    const { move, change, rebuild: anew } = measureEdits();
    const first: number[] = [];
    const next: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
        // Each round opens a new module, since only there the picture is a first one.
        const lvgl = openModule();
        let label = 0;
        first.push(
            time(() => {
                label = buildScreen(lvgl).label;
                lvgl._getSyncedBuffer!();
            })
        );
        // The text is put into the module's memory before the clock starts, so that only setting
        // and drawing it is timed.
        const text = lvgl.stringToNewUTF8(`${round} V`);
        next.push(
            time(() => {
                lvgl._lv_label_set_text!(label, text);
                lvgl._getSyncedBuffer!();
            })
        );
    }
    return [
        { label: 'First picture', value: median(first.slice(ROUNDS / 3)), limit: 15, unit: 'ms' },
        { label: 'One changed text', value: median(next.slice(ROUNDS / 3)), limit: 2, unit: 'ms' },
        { label: `One of ${LABELS} labels moves on an edited page, against making all anew (${Math.round(anew)} ms)`, value: move / anew, limit: 0.25, unit: 'of the time' },
        { label: 'One of them gets another text, against that', value: change / anew, limit: 0.5, unit: 'of the time' },
        { label: `Memory after ${REBUILDS} rebuilds`, value: measureGrowth(), limit: 2, unit: 'MB more' }
    ];
}
