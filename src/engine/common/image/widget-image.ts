import type { RecordReader } from './record-reader.ts';

/** What all pages and widgets have in their record. */
export interface WidgetData {
    readonly type: number;
    /** Numbers of what the engine computes are below 0, those of what the device itself has above. */
    readonly data: number;
    readonly visible: number;
    readonly action: number;
    readonly left: number;
    readonly top: number;
    readonly width: number;
    readonly height: number;
    readonly style: number;
    /** By which edges of its parent it goes when that changes its size: 1 left, 2 right, 4 top, 8 bottom. */
    readonly pinToEdge: number;
    /** 1 width, 2 height. */
    readonly fixSize: number;
    readonly timeline: readonly KeyframeData[];
    /** What its class has written for itself. */
    readonly specific: RecordReader;
}

export interface PageData extends WidgetData {
    readonly widgets: readonly WidgetData[];
    readonly closesIfTouchedOutside: boolean;
    readonly isUserWidget: boolean;
    readonly scalesToFit: boolean;
}

export interface KeyframeData {
    readonly start: number;
    readonly end: number;
    /** What isn't animated is absent. */
    readonly left?: KeyframeValue;
    readonly top?: KeyframeValue;
    readonly width?: KeyframeValue;
    readonly height?: KeyframeValue;
    readonly opacity?: KeyframeValue;
    /** Two or four numbers when the widget goes along a curve. */
    readonly controlPoints: readonly number[];
}

export interface KeyframeValue {
    readonly value: number;
    /** The code of the easing function. */
    readonly easing: number;
}

const KEYFRAME_PROPERTIES = ['left', 'top', 'width', 'height', 'opacity'] as const;

export function readWidget(widget: RecordReader): WidgetData {
    const [data, visible, action, left, top, width, height, style] = widget.int16s(2, 8);
    const resizing = widget.uint16(18);
    return {
        ...{ type: widget.uint16(0), data, visible, action, left, top, width, height, style },
        pinToEdge: resizing & 15,
        fixSize: resizing >> 4,
        timeline: widget.list(20).map(readKeyframe),
        specific: widget.at(28)
    };
}

/** The pages in the order of their numbers. Where one is missing between others with ids, its record is empty: the next one begins there. */
export const readPages = (root: RecordReader): (PageData | undefined)[] =>
    root.list(4).map((page, index, pages) => (page.start === pages[index + 1]?.start ? undefined : readPage(page)));

function readPage(record: RecordReader): PageData {
    const page = readWidget(record);
    const flags = page.specific.uint16(8);
    return {
        ...page,
        widgets: page.specific.list(0).map(readWidget),
        closesIfTouchedOutside: (flags & 2) !== 0,
        isUserWidget: (flags & 4) !== 0,
        scalesToFit: (flags & 16) !== 0
    };
}

function readKeyframe(keyframe: RecordReader): KeyframeData {
    const flags = keyframe.uint32(8);
    const values = [...keyframe.int16s(12, 4), keyframe.float(20)];
    const animated = KEYFRAME_PROPERTIES.flatMap((name, bit) => (flags & (1 << bit) ? [[name, { value: values[bit]!, easing: keyframe.uint8(24 + bit) }]] : []));
    const count = flags & 32 ? 2 : flags & 64 ? 4 : 0;
    return {
        start: keyframe.float(0),
        end: keyframe.float(4),
        ...Object.fromEntries(animated),
        controlPoints: Array.from({ length: count }, (_, index) => keyframe.int16(32 + index * 2))
    };
}
