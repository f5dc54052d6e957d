import { easingFunctions } from '../../../base/common/easing.ts';
import { LONGEST, resolveLength } from '../constants/codes.ts';
import type { StyleName, StyleValues } from '../constants/style-properties.ts';
import type { LvObject } from '../objects/object.ts';

/** What a keyframe can change, in the order of its bits, and by which styles. Opacity counts from 0 to 1. */
const settings: { styles: StyleName[]; unit: number }[] = [
    { styles: ['x'], unit: 1 },
    { styles: ['y'], unit: 1 },
    { styles: ['width'], unit: 1 },
    { styles: ['height'], unit: 1 },
    { styles: ['opa'], unit: 255 },
    { styles: ['transform_scale_x', 'transform_scale_y'], unit: 1 },
    { styles: ['transform_rotation'], unit: 1 }
];
const X = 0;
const Y = 1;
const easings = [...easingFunctions.values()];

export interface Keyframe {
    /** In seconds. */
    start: number;
    end: number;
    /** For each of the settings, a target and the number of an easing, or nothing. */
    targets: ({ value: number; easing: number } | undefined)[];
    /** None, one or two points that bend the way of the object. */
    bends: { x: number; y: number }[];
}

/** Shows objects as their keyframes say, at any moment. */
export class Timeline {
    private readonly objects = new Map<LvObject, { keyframes: Keyframe[]; first: number[]; flow: number }>();

    clear(): void {
        this.objects.clear();
    }

    forget(object: LvObject): void {
        this.objects.delete(object);
    }

    /** `flow` is the number of the flow whose timeline moves the object; 0 where none runs. */
    add(object: LvObject, keyframe: Keyframe, flow = 0): void {
        const known = this.objects.get(object);
        if (known) known.keyframes.push(keyframe);
        else this.objects.set(object, { keyframes: [keyframe], flow, first: settings.map(({ styles, unit }) => (object.style(styles[0]!) as number) / unit) });
    }

    /** Goes to a moment, in seconds: everywhere, or for the objects of one flow. */
    show(position: number, ofFlow?: number): void {
        const moving = [...this.objects].filter(([, { flow }]) => ofFlow === undefined || flow === ofFlow);
        // Before any of them has moved.
        for (const [object, moved] of moving) if (moved.first.some(value => value > LONGEST)) moved.first = toPixels(object, moved.first);
        for (const [object, { keyframes, first }] of moving) {
            const values = valuesAt(keyframes, first, position);
            const changes: StyleValues = {};
            settings.forEach(({ styles, unit }, index) => {
                if (!keyframes.some(({ targets }) => targets[index])) return;
                for (const style of styles) Object.assign(changes, { [style]: Math.round(values[index]! * unit) });
            });
            object.setStyles(changes);
        }
    }
}

/** Lengths that follow from the content or the parent begin with the pixels that they have. */
function toPixels(object: LvObject, [x = 0, y = 0, width = 0, height = 0, ...others]: number[]): number[] {
    object.engine.updateLayout(object);
    const { parent } = object;
    const sizes = [width > LONGEST ? object.width : width, height > LONGEST ? object.height : height];
    return [resolveLength(x, parent?.contentWidth ?? 0), resolveLength(y, parent?.contentHeight ?? 0), ...sizes, ...others];
}

/** Past keyframes leave their targets; within one the values are on their way. */
function valuesAt(keyframes: Keyframe[], first: number[], position: number): number[] {
    const values = [...first];
    for (const { start, end, targets, bends } of keyframes) {
        if (position < start) break;
        const isUnderWay = position < end;
        const progress = isUnderWay ? (position - start) / (end - start) : 1;
        targets.forEach((target, index) => {
            if (!target) return;
            const eased = isUnderWay ? (easings[target.easing] ?? easings[0]!)(progress) : 1;
            const along = index === X ? bends.map(({ x }) => x) : index === Y ? bends.map(({ y }) => y) : [];
            values[index] = pointOnCurve([values[index]!, ...along, target.value], eased);
        });
        if (isUnderWay) break;
    }
    return values;
}

/** A place on a line, or on a curve with one or two points more. */
function pointOnCurve(points: number[], t: number): number {
    while (points.length > 1) points = points.slice(1).map((point, index) => points[index]! + (point - points[index]!) * t);
    return points[0]!;
}
