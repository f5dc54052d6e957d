import type { Point } from '../../../base/common/geometry.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { WidgetData } from '../image/widget-image.ts';
import type { Scroll } from './scroll.ts';
import type { ShownWidget } from './shown-widget.ts';

/** What a display does with the widgets of one record. It is made once; whatever belongs to one of the widgets is kept by that. */
export interface WidgetKind {
    /**
     * Draws the widget from its own corner. It is drawn again when something changes that it has asked the widget for, and after
     * `widget.invalidate()`.
     */
    paint?(surface: Surface, widget: ShownWidget): void;
    /** Beyond what the project says of all widgets. */
    isVisible?(widget: ShownWidget): boolean;
    /** Places the widgets inside, with each frame. */
    arrange?(widget: ShownWidget, elapsed: number): void;
    /** Called with each frame, with the time since the last one in milliseconds. */
    move?(widget: ShownWidget, elapsed: number): void;
    /** Stands above everything that isn't above the page too. */
    readonly isAbove?: boolean;
    readonly hasShadow?: boolean;
    /** It belongs to the widget around it, which keeps the keys when this one is pressed. */
    readonly isPart?: boolean;
    /** What is inside can't be seen beyond its edges. */
    readonly clips?: boolean;
    /** Moves what is inside when the user draws it along, or turns the wheel. */
    getScroll?(widget: ShownWidget): Scroll | undefined;

    // What the user does. Points count from the widget's corner.

    /** False: nothing happens to it now. */
    isEnabled?(widget: ShownWidget): boolean;
    /** It was pressed, and the pointer has moved since. A widget with this keeps the pointer, so that nothing scrolls. */
    drag?(widget: ShownWidget, point: Point): void;
    /** A press or drag ends. */
    release?(widget: ShownWidget): void;
    /** Pressed and released in the same place, or chosen with the keyboard: then there is no point. */
    click?(widget: ShownWidget, point: Point | undefined): void;
    /** One step more (1) or less (-1), by the wheel or the arrows. */
    turn?(widget: ShownWidget, step: number): void;
    /** Another key, while the widget has the focus. Answers whether it means something to the widget. */
    press?(widget: ShownWidget, key: number): boolean;
    blur?(widget: ShownWidget): void;
}

type PrepareWidget = (data: WidgetData) => WidgetKind;

const preparations = new Map<number, PrepareWidget>();
const kinds = new WeakMap<WidgetData, WidgetKind>();

/** Called once by the module that holds a kind of widget, while it loads. */
export function registerWidget(type: number, prepare: PrepareWidget): void {
    preparations.set(type, prepare);
}

export function getWidgetKind(data: WidgetData): WidgetKind {
    let kind = kinds.get(data);
    if (!kind) kinds.set(data, (kind = preparations.get(data.type)?.(data) ?? {}));
    return kind;
}
