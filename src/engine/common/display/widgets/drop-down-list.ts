/*
 * Shows a list with its selected option, and opens a second widget with all options when it is
 * clicked. The list keeps that second widget while it is open, and its `arrange` holds and places
 * it with each frame. The options have a kind of their own, which reaches the list through
 * `parent` and hands a chosen row back to it; the list then assigns the index, sends the event and
 * closes.
 */
import { clamp } from '../../../../base/common/numbers.ts';
import { WIDGET_TYPE_DROP_DOWN_LIST } from '../../../../flow/common/component-type-ids.ts';
import { DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME, makeDropDownListActionParamsValue } from '../../../../flow/common/types/system-structures.ts';
import { paintDropDownList } from '../../../../widgets/common/device/painters/drop-down-list.ts';
import { paintOptions } from '../../../../widgets/common/device/painters/options.ts';
import { DisplayKey } from '../display-input.ts';
import { Scroll } from '../scroll.ts';
import { ShownWidget } from '../shown-widget.ts';
import { registerWidget, type WidgetKind } from '../widget-kind.ts';

/**
 * Both functions take the list itself, not the widget that shows its options.
 */
interface DropDownList {
    getOptions(list: ShownWidget): string[];
    select(list: ShownWidget, index: number): void;
}

interface Opened {
    options?: ShownWidget | undefined;
}

/**
 * The same object is kept for the list throughout, and only its field changes: undefined means
 * closed.
 */
const openedOf = (list: ShownWidget): Opened => list.keep(() => ({}));

registerWidget(WIDGET_TYPE_DROP_DOWN_LIST, ({ specific, data }) => {
    const optionsItem = specific.int16(0);
    const getOptions = (list: ShownWidget): string[] => {
        const options = list.getValue(optionsItem);
        return Array.isArray(options) ? options.map(String) : [];
    };
    const getIndex = (list: ShownWidget) => list.getNumber(data, 0);
    const select = (list: ShownWidget, selectedIndex: number) => {
        // The same index again is no change, so neither a value nor an event goes out. Compared
        // before `assign`, which may change what `getIndex` answers.
        if (selectedIndex === getIndex(list) || selectedIndex < 0) return;
        list.assign(selectedIndex);
        list.sendEvent(source => ({ structure: DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME, value: makeDropDownListActionParamsValue(source, selectedIndex) }));
    };
    const close = (list: ShownWidget) => void (openedOf(list).options = undefined);
    // Closes even when the chosen option was selected already and `select` did nothing.
    const optionsKind = makeOptionsKind({ getOptions, select: (list, index) => (select(list, index), close(list)) });
    return {
        paint: (surface, list) =>
            paintDropDownList(surface, {
                text: getShownOption(getOptions(list), getIndex(list)),
                style: list.getStyle(undefined, list.look)
            }),
        arrange(list, elapsed) {
            const { options } = openedOf(list);
            list.hold(options ? [options] : NOTHING);
            options?.show(placeOptions(list, getOptions(list).length), elapsed);
        },
        click(list) {
            const opened = openedOf(list);
            const { screen, state, indexes } = list;
            // The options borrow the record of the list, but without its action, its visibility
            // item and its timeline: a click on a row sends no event of its own, since
            // `sendWidgetEvent` ignores action 0.
            const ofOptions = { ...list.data, action: 0, visible: 0, timeline: [] };
            // A second click closes. A list without options doesn't open at all.
            opened.options = opened.options || getOptions(list).length === 0 ? undefined : new ShownWidget(screen, ofOptions, state, indexes, list, optionsKind);
        },
        // The step is subtracted, as smaller indexes stand higher: from index 2, a step of 1 leads
        // to 1.
        turn: (list, step) => select(list, clamp(getIndex(list) - step, 0, getOptions(list).length - 1)),
        press: (list, key) => {
            // While closed, escape means nothing to the list, and false says so.
            if (key !== DisplayKey.escape || !openedOf(list).options) return false;
            close(list);
            return true;
        },
        blur: close
    };
});

const NOTHING: never[] = [];

const getShownOption = (options: string[], index: number): string => (options.length > 0 ? (options[index] ?? '') : '<no options>');

/** Below the list, or above it where there is more room. */
function placeOptions({ rect, screen, height, width }: ShownWidget, count: number) {
    const below = screen.height - rect.top - height;
    // Below is taken if all rows fit there or if it has no less room than above. On a screen 240
    // high, a list at 180 with 5 rows of 30 has 30 below and needs 150, so it opens above with
    // `top` -150.
    const isBelow = below >= Math.min(count * height, rect.top);
    const room = isBelow ? below : rect.top;
    const optionsHeight = Math.min(count * height, room);
    return { left: 0, top: isBelow ? height : -optionsHeight, width, height: optionsHeight };
}

/** What opens below the list, or above it, with an option in each row. */
function makeOptionsKind({ getOptions, select }: DropDownList): WidgetKind {
    const getScroll = (options: ShownWidget) => options.keep(() => new Scroll());
    return {
        isAbove: true,
        isPart: true,
        hasShadow: true,
        getScroll,
        move(options, elapsed) {
            const scroll = getScroll(options);
            const list = options.parent!;
            // Set with each frame, as the options may change while open. Ten rows of 30 in a
            // height of 180 leave 120 to scroll.
            scroll.setLimit(getOptions(list).length * list.height - options.height);
            if (scroll.move(elapsed)) options.invalidate();
        },
        paint(surface, options) {
            const list = options.parent!;
            paintOptions(surface, {
                ...{ options: getOptions(list), selectedIndex: list.getNumber(list.data.data, 0) },
                ...{ rowHeight: list.height, offset: getScroll(options).offset },
                style: list.getStyle(),
                selectedStyle: list.getStyle(undefined, 'active')
            });
        },
        // The point counts from the visible top, so the offset is added: y 40 with offset 60 and
        // rows of 30 gives row 3.
        click: (options, point) => point && select(options.parent!, Math.floor((point.y + getScroll(options).offset) / options.parent!.height))
    };
}
