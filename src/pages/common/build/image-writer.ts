import type { QelObject } from '../../../project/common/model/qel-object.ts';

/*
 * What components and resources use to write themselves into a build. The build stands above them and provides both.
 */

/**
 * Writes the little-endian asset image. Plain values go to the current place, which must fit their width; what stands elsewhere
 * (texts, lists, records) is written by a function that runs later, or more than once: it must not change anything.
 */
export interface ImageWriter {
    writeInt8(value: number): void;
    writeUint8(value: number): void;
    writeInt16(value: number): void;
    writeUint16(value: number): void;
    /** For the words of expressions. */
    writeUint16NonAligned(value: number): void;
    writeInt32(value: number): void;
    writeUint32(value: number): void;
    writeFloat(value: number): void;
    writeDouble(value: number): void;
    /** The text itself; mostly `writeObjectOffset(() => writer.writeString(text))` is wanted. */
    writeString(text: string): void;
    writeUint8Array(bytes: Uint8Array | readonly number[]): void;
    /** An offset to what the function writes. */
    writeObjectOffset(write: () => void, alignment?: 4 | 8): void;
    /** A list of records, each found through an offset of its own. */
    writeArray<T>(items: readonly T[], write: (item: T, position: number) => void, alignment?: 4 | 8): void;
    /** A list of numbers without gaps. */
    writeNumberArray<T>(items: readonly T[], write: (item: T, position: number) => void): void;
}

/** Knows the number of everything that the image refers to. Asking for one is what puts the thing into the build. */
export interface BuildAssets {
    getPageIndex(object: QelObject, propertyName: string): number;
    getWidgetDataItemIndex(widget: QelObject, propertyName: string): number;
    getWidgetActionIndex(widget: QelObject, eventName: string): number;
    getStyleIndex(object: QelObject, propertyName: string): number;
    getFontIndex(object: QelObject, propertyName: string): number;
    getBitmapIndex(object: QelObject, propertyName: string): number;
    getColorIndex(style: QelObject, propertyName: string): number;
    getTypeIndex(valueType: string): number;
    /** One number for each pair of value and type. */
    getConstantIndex(value: unknown, valueType: string): number;
    /** The number by which a constant of the type "json" names the value. */
    registerJSONValue(value: unknown): number;
    getFlowIndex(flow: QelObject): number;
    /** What calls of an action name: its flow, or a number behind those of all flows for one that lives in the device's own code. */
    getCalledFlowIndex(action: QelObject, caller: QelObject): number;
    /** Told of every LVGL action that flows do, by its number. */
    onLvglActionUsed(id: number): void;
    getComponentIndex(component: QelObject): number;
    getComponentInputIndex(component: QelObject, inputName: string): number;
    getComponentOutputIndex(component: QelObject, outputName: string): number;
    getComponentPropertyIndex(component: QelObject, propertyName: string): number;
    /** Writes the words of an expression of the component, ready to be evaluated by the engine. Mistakes are told at the property that is named. */
    writeExpression(writer: ImageWriter, component: QelObject, expression: string, propertyName?: string): void;
    writeAssignableExpression(writer: ImageWriter, component: QelObject, expression: string): void;
    /** Writes the record of a page or widget, its own part included. */
    writeWidget(writer: ImageWriter, widget: QelObject): void;
    /** Tells of something that can't be built as it stands; the build goes on. */
    reportError(object: QelObject, text: string): void;
}
