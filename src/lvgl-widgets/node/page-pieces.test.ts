/*
 * Tests that a page which follows changes of its project piece by piece looks the same as one that
 * is made from nothing. MobX autoruns call the runtime's build and moveWidgets whenever the store
 * changes, and the result is compared with a second page from showPage. Random edits, repeatable
 * by their seed, cover the breadth; the other tests fix single cases, such as which labels are
 * written again, what happens during a drag, and how a large page is built in steps.
 */
import { autorun, transaction } from 'mobx';
import { expect, test } from 'vitest';
import '../../widgets/common/widgets-part.ts';
import type { Page } from '../../pages/common/pages/page.ts';
import { createObject } from '../../project/common/file/create-object.ts';
import type { JsonObject } from '../../project/common/model/class-info.ts';
import type { NewValues } from '../../project/common/model/new-values.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { getLvglWidgets } from '../common/names/page-widgets.ts';
import { LVGLLabelWidget } from '../common/widgets/label.ts';
import { LVGLWidget } from '../common/widgets/lvgl-widget.ts';
import { RandomWidgets } from './testing/random-widgets.ts';
import { show, showPage, widget } from './testing/show-page.ts';

type Shown = ReturnType<typeof show>;

/**
 * Creates the widget in the store without giving it a place yet. It joins the page when a caller
 * adds or inserts it.
 */
const make = ({ store }: Shown, json: object) => createObject(store, json as JsonObject, LVGLWidget as never) as LVGLWidget;

/** Changes something about the widgets of a page. Answers what, for whoever looks for a fault. */
function edit(shown: Shown, random: RandomWidgets): string {
    const { store, page, project } = shown;
    const [inner] = getLvglWidgets(project.userWidgets[0] as Page);
    // The screen comes first in the list and is split off, so that it can receive widgets but is
    // never moved, hidden or deleted itself.
    const [screen, ...widgets] = getLvglWidgets(page) as [LVGLWidget, ...LVGLWidget[]];
    const chosen = random.pick(...widgets);
    // A list of children that can take a widget. The pattern matches Tabview by its "Tab" as well,
    // which is why that type is excluded by name.
    const { children } = random.pick(screen, ...widgets.filter(({ type }) => /Panel|Container|Tab|Button/.test(type) && type !== 'LVGLTabviewWidget'));
    // Changes the chosen widget unless another object is given, such as a style or the widget
    // inside the user widget.
    const set = (values: object, object: QelObject = chosen!) => store.updateObject(object, values as NewValues<QelObject>);
    // Edits by name. Those further down need a chosen widget and are left out when the page has
    // run empty, while adding, inserting and undoing remain possible.
    const edits: { [name: string]: () => unknown } = {
        add: () => store.addObject(children, make(shown, random.makeWidget(1))),
        insert: () => store.insertObject(children, random.below(children.length + 1), make(shown, random.makeWidget(1))),
        undo: () => store.undoManager.canUndo && store.undoManager.undo(),
        named: () => set(random.makeLook(), project.lvglStyles.styles[0]!.definition),
        inner: () => set(random.makePlace(), inner),
        ...(chosen && {
            move: () => set({ left: random.below(150), top: random.below(70) }),
            place: () => set(random.makePlace()),
            // Goes through a drag as a pointer would: the widget is shifted on the screen, the
            // same 5 pixels are stored, and then the shift ends. Ending it first would show the
            // old place in between.
            drag: () => {
                shown.runtime.shift([chosen], { x: 5, y: 5 });
                set({ left: chosen.left + 5, top: chosen.top + 5 });
                shown.runtime.endShift();
            },
            enter: () => {
                // Nothing can hold what holds it.
                if (chosen.children.length > 0 || children === chosen.children) return;
                // Takes the widget out and puts the same object into the other list. The delete is
                // told where it is headed, so it can be treated as a move.
                store.deleteObject(chosen, { dropPlace: children });
                store.addObject(children, chosen);
            },
            hide: () => set({ hiddenFlag: !chosen.hiddenFlag }),
            style: () => set(random.makeLook(), chosen.localStyles),
            delete: () => store.deleteObject(chosen)
        })
    };
    const name = random.pick(...Object.keys(edits));
    edits[name]!();
    return `${name} ${chosen?.type}`;
}

// Each seed gives one screen with five widgets and twelve rounds of edits. The comparison comes
// after each round, so a difference shows up close to the edit that caused it.
test.each(Array.from({ length: 20 }, (_, seed) => seed))('a page that follows its project looks like one that is made anew (%i)', seed => {
    const random = new RandomWidgets(seed);
    const screen = { type: 'LVGLScreenWidget', left: 0, top: 0, width: 200, height: 100, children: Array.from({ length: 5 }, () => random.makeWidget()) };
    const shown = show([screen], random.makeNamed() as { [part: string]: unknown });
    // Two separate reactions, as moving widgets and building them depend on different parts of the
    // project.
    const stops = [autorun(() => shown.runtime.build()), autorun(() => void shown.runtime.moveWidgets())];
    const moment = random.pick(0, 0.7);
    const edits: string[] = [];
    for (let step = 0; step < 12; step++) {
        // Much can change before the next picture.
        transaction(() => {
            // One edit or three, with 1 listed twice to come up more often. Inside the transaction
            // the autoruns wait, so three edits reach the runtime as a single change.
            for (let count = random.pick(1, 1, 3); count > 0; count--) edits.push(edit(shown, random));
        });
        // Large pages are made in many steps.
        if (seed % 2) do shown.runtime.build(0); while (!shown.runtime.isComplete);
        // The moment has to be set before the picture is taken. The places are read from the
        // widgets of the same page in both calls, whichever runtime is passed.
        const look = ({ showMoment, getPicture }: ReturnType<typeof showPage>) => {
            showMoment(moment);
            return { picture: getPicture().toString('base64'), places: getLvglWidgets(shown.page).map(({ shownRect }) => shownRect) };
        };
        // Has to be taken before showPage makes a second runtime for the same page, which could
        // give the widgets other places.
        const now = look(shown);
        // The edits so far serve as the message, so a failure tells the way that led to it.
        expect(now, edits.join(', ')).toEqual(look(showPage(shown.page)));
    }
    for (const stop of stops) stop();
});

test.each([
    ['Container', { layout: 'FLEX' }],
    ['Window', {}]
])('so does one where something takes the rest of what is as large as its contents: %s', (type, look) => {
    // Wraps values as a local style of the main part in its default state.
    const style = (values: object) => ({ localStyles: { definition: { MAIN: { DEFAULT: values } } } });
    const children = [widget('Button', style({ flex_grow: 1 })), widget('Button', { width: 60, height: 90 })];
    const { store, widgets, runtime, getPicture, page } = show([widget(type, { widthUnit: 'content', heightUnit: 'content', children, ...style(look) })]);
    const stop = autorun(() => runtime.build());
    // Hiding the second button takes away what gave the container most of its size, and the
    // growing button has to share in a new remainder. The first button isn't touched itself, yet
    // has to be laid out again.
    store.updateObject(widgets[0]!.children[1]!, { hiddenFlag: true });
    expect(getPicture().equals(showPage(page).getPicture())).toBe(true);
    stop();
});

test('only what has changed is made anew', () => {
    const made: string[] = [];
    const { toLVGLCode } = LVGLLabelWidget.prototype;
    // Notes the text of each label whose code is written, then goes on to the real method. The
    // prototype is shared by all labels, so the last line of the test puts the method back.
    LVGLLabelWidget.prototype.toLVGLCode = function (this: LVGLLabelWidget, code) {
        made.push(this.text);
        toLVGLCode.call(this, code);
    };
    // A style with an x of its own sets One apart from Two: a new left makes One anew, while Two
    // is just moved.
    const place = { localStyles: { definition: { MAIN: { DEFAULT: { x: 20 } } } } };
    const look = (values: object) => ({ definition: { MAIN: { DEFAULT: values } } });
    const named = { name: 'Named', forWidgetType: 'LVGLLabelWidget', definition: look({ text_color: '#000000' }) };
    const labels = [widget('Label', { text: 'One', ...place }), widget('Label', { text: 'Two', useStyle: 'Named' })];
    const shown = show([...labels, widget('Panel', { children: [widget('Label', { text: 'Three' })] })], { lvglStyles: { styles: [named], defaultStyles: {} } });
    const { store, runtime, widgets, project } = shown;
    const style = project.lvglStyles.styles[0]!.definition;
    const stop = autorun(() => runtime.build());
    // Empties the list, makes the change and answers the texts written because of it. That works
    // without waiting, since MobX runs the autorun before the change returns.
    const after = (change: () => void) => {
        made.length = 0;
        change();
        return made.join();
    };
    const [one, two, panel] = widgets as [LVGLWidget, LVGLWidget, LVGLWidget];
    const add = (list: LVGLWidget[]) => store.addObject(list, make(shown, widget('Label', { text: 'New' })));
    // Moving Two, deleting it and giving the named style another colour write nothing, and undoing
    // the delete writes Two alone. A property that the style didn't have before, pad_top, writes
    // as many labels as there are by then: One, Two, Three and two called New.
    expect([
        after(() => store.updateObject(one, { left: 50 })),
        after(() => store.updateObject(two, { left: 50 })),
        after(() => add(widgets)),
        after(() => add(panel.children)),
        after(() => store.deleteObject(two)),
        after(() => store.undoManager.undo()),
        after(() => store.updateObject(style, look({ text_color: '#ff0000' }) as NewValues<typeof style>)),
        after(() => store.updateObject(style, look({ text_color: '#ff0000', pad_top: 5 }) as NewValues<typeof style>)).split(',').length
    ]).toEqual(['One', '', 'New', 'New', '', 'Two', '', 5]);
    stop();
    // With the autorun stopped, the very change that wrote One before has no effect.
    expect(after(() => store.updateObject(one, { left: 60 }))).toBe('');
    LVGLLabelWidget.prototype.toLVGLCode = toLVGLCode;
});

// The shift of 40 and 20 exists in the runtime alone and isn't stored. A change of the button
// during the drag must not lose it, or the button would jump back under the pointer.
test('what is being dragged stays where the pointer is when it changes', () => {
    const { store, runtime, widgets, getPicture } = show([widget('Button')]);
    const [button] = widgets as [LVGLWidget];
    const stop = autorun(() => runtime.build());
    runtime.shift([button], { x: 40, y: 20 });
    const before = getPicture();
    store.updateObject(button, { clickableFlag: false });
    expect(getPicture().equals(before)).toBe(true);
    stop();
});

test('a large page is made in steps, but at once when it changes faster than that', () => {
    const { store, page, runtime } = show(['One', 'Two', 'Three'].map(text => widget('Label', { text })));
    const resize = (height: number) => store.updateObject(page, { height });
    // A budget of 0 lets each call make one piece. The answer tells whether the page is complete
    // and how many children the screen has so far.
    const build = () => {
        runtime.build(0);
        return [runtime.isComplete, runtime.call('lv_obj_get_child_count', runtime.call('lv_screen_active'))];
    };
    resize(90);
    // Three labels take three calls, with counts 1, 2 and 3. The resize to 80 starts over at 1;
    // the one to 70 arrives before that build is finished, so the next call makes all three at
    // once instead of starting over again.
    const steps = [build(), build(), build()];
    resize(80);
    const first = build();
    resize(70);
    expect([...steps, first, build()]).toEqual([[false, 1], [false, 2], [true, 3], [false, 1], [true, 3]]);
});
