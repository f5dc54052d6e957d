import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** Pages and widgets, as their record needs them. */
interface WidgetLike extends QelObject {
    left?: number;
    top?: number;
    width?: number;
    height?: number;
    getWidgetType?(): number;
    buildFlowWidgetSpecific?(assets: BuildAssets, writer: ImageWriter): void;
}

const [LEAST, MOST] = [-32768, 32767];

/** What lies too far away is reported, and stands where it can't be seen either. */
function fitLength(assets: BuildAssets, object: QelObject, name: string, length: number): number {
    const fitting = Math.max(LEAST, Math.min(length, MOST));
    if (fitting !== length) assets.reportError(object, `The ${name} is ${length}. A device holds numbers from ${LEAST} to ${MOST} there`);
    return fitting;
}

/** Writes the record of a page or widget: what all have in common, then its own part. */
export function writeWidget(assets: BuildAssets, writer: ImageWriter, object: QelObject): void {
    const shown: WidgetLike = object;
    const widget = object instanceof Widget ? object : undefined;
    writer.writeUint16(shown.getWidgetType?.() ?? 0);
    writer.writeInt16(widget ? assets.getWidgetDataItemIndex(widget, 'data') : 0);
    writer.writeInt16(widget ? assets.getWidgetDataItemIndex(widget, 'visible') : 0);
    writer.writeInt16(widget ? assets.getWidgetActionIndex(widget, 'action') : 0);
    for (const name of ['left', 'top', 'width', 'height'] as const) writer.writeInt16(fitLength(assets, object, name, shown[name] ?? 0));
    writer.writeInt16(assets.getStyleIndex(object, 'style'));
    writer.writeUint16((widget?.resizing?.pinToEdge ?? 0) | ((widget?.resizing?.fixSize ?? 0) << 4));
    writer.writeArray(widget?.timeline ?? [], keyframe => keyframe.build(writer));
    shown.buildFlowWidgetSpecific?.(assets, writer);
}
