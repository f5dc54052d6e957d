/*
 * Describes one step of a widget's animation and turns it into a binary record for devices and
 * into a label for people. Loading first brings older JSON into the present form, with a setting
 * object for each property, and the other methods rely on that. The control points are kept as
 * text and parsed when they are read.
 */
import { getEasingFunctionCode } from '../../../base/common/easing.ts';
import { humanize } from '../../../base/common/text.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, type JsonObject, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import type { ImageWriter } from '../build/image-writer.ts';

/** What a keyframe does to one property of its widget. A setting that is switched off keeps its value. */
export interface KeyframeSetting {
    enabled: boolean;
    /** Reached at the end of the keyframe. */
    value?: number;
    easingFunction: string;
}

/**
 * The order is also that of the items in a label. The record for devices has an order of its own
 * and leaves out scaling and rotation.
 */
export const KEYFRAME_PROPERTIES = ['left', 'top', 'width', 'height', 'scale', 'scaleX', 'scaleY', 'rotate', 'opacity'] as const;
export type KeyframeProperty = (typeof KEYFRAME_PROPERTIES)[number];

const setting = <Name extends KeyframeProperty>(name: Name) => ({ name, type: PropertyType.Any });

/** What a widget changes into between two moments, in seconds. */
export class TimelineKeyframe extends QelObject {
    declare start: number;
    declare end: number;
    declare left: KeyframeSetting;
    declare top: KeyframeSetting;
    declare width: KeyframeSetting;
    declare height: KeyframeSetting;
    declare scale: KeyframeSetting;
    declare scaleX: KeyframeSetting;
    declare scaleY: KeyframeSetting;
    declare rotate: KeyframeSetting;
    declare opacity: KeyframeSetting;
    /** Where the path of the widget is pulled: "(x1, y1) (x2, y2)", one point or none. */
    declare controlPoints: string;

    /** The coordinates of the points one after the other: 0, 2 or 4 numbers. */
    get controlPointsArray(): readonly number[] {
        // A path needs both coordinates to move. With either one switched off, the text of the
        // points is kept but has no effect.
        if (!this.left.enabled || !this.top.enabled) return [];
        // "(10, 20) (30.6, 40)" loses its brackets and commas, is split at the spaces and ends up
        // as 10, 20, 31, 40. An empty text gives NaN, which the next step drops.
        const numbers = (this.controlPoints ?? '').replace(/[,()]/g, '').split(' ').map(parseFloat);
        const known = numbers.filter(number => !Number.isNaN(number)).map(Math.round);
        // Only whole points count: three numbers are cut to two, more than four to four, and a
        // single one gives none.
        return known.slice(0, known.length >= 4 ? 4 : known.length >= 2 ? 2 : 0);
    }

    /** Writes the record that the engine of devices reads. */
    build(writer: ImageWriter): void {
        const geometry = [this.left, this.top, this.width, this.height];
        const points = this.controlPointsArray;
        // Left, top, width, height and opacity take the bits 0 to 4 in this order. Left and
        // opacity together give 1 + 16 = 17.
        const flags = [...geometry, this.opacity].reduce((bits, { enabled }, bit) => bits | (enabled ? 1 << bit : 0), 0);
        writer.writeFloat(this.start);
        writer.writeFloat(this.end);
        // 32 stands for one control point and 64 for two, never both. Left and top with one point
        // give 1 + 2 + 32 = 35.
        writer.writeUint32(flags | (points.length === 2 ? 32 : 0) | (points.length === 4 ? 64 : 0));
        // A setting that is switched off may still hold a value, but 0 is written. Fractions are
        // cut towards zero.
        for (const { enabled, value = 0 } of geometry) writer.writeInt16(enabled ? Math.trunc(value) : 0);
        writer.writeFloat(this.opacity.enabled ? (this.opacity.value ?? 0) : 0);
        for (const { enabled, easingFunction } of [...geometry, this.opacity]) writer.writeUint8(enabled ? getEasingFunctionCode(easingFunction) : 0);
        // The five easing bytes end at byte 29 of the record; this byte and the next two fill it
        // up to 32, where the points begin.
        writer.writeUint8(0);
        writer.writeUint16(0);
        // All four places are written, with 0 for absent ones, so each record has the same length
        // of 40 bytes.
        for (let index = 0; index < 4; index++) writer.writeInt16(points[index] ?? 0);
    }

    static override classInfo: ClassInfo<TimelineKeyframe> = makeClassInfo({
        properties: [
            { name: 'start', type: PropertyType.Number },
            { name: 'end', type: PropertyType.Number },
            ...KEYFRAME_PROPERTIES.map(setting),
            { name: 'controlPoints', type: PropertyType.String }
        ],
        label: labelOf,
        beforeLoadHook: (_keyframe, json) => convertOldKeyframe(json)
    });
}
registerClass('TimelineKeyframe', TimelineKeyframe);
cacheGetters(TimelineKeyframe, ['controlPointsArray']);

/**
 * A function, so that each property gets an object of its own; with a shared one, switching on one
 * setting would switch on the others.
 */
export const disabledSetting = (): KeyframeSetting => ({ enabled: false, easingFunction: 'linear' });

/** Older files hold plain numbers. */
function convertOldKeyframe(json: JsonObject): void {
    for (const name of KEYFRAME_PROPERTIES) {
        // A plain 40 becomes an enabled, linear setting with the value 40. Absent ones become
        // disabled settings, because the getter, build and the label read "enabled" without
        // checking for a missing object.
        const value: unknown = json[name];
        if (typeof value === 'number') json[name] = { enabled: true, value, easingFunction: 'linear' };
        else if (value === undefined || value === null) json[name] = disabledSetting();
    }
}

function labelOf(keyframe: TimelineKeyframe): string {
    const items = KEYFRAME_PROPERTIES.flatMap(name => {
        const { enabled, value, easingFunction } = keyframe[name];
        if (!enabled) return [];
        return `${humanize(name)} to ${value}${easingFunction === 'linear' ? '' : `/${easingFunction}`}`;
    }).join(', ');
    const { start, end } = keyframe;
    // Without a duration the values are set at once, so the label names one moment instead of a
    // span.
    return start === end ? `At ${end} s set ${items}` : `From ${start} s to ${end} s animate ${items}`;
}
