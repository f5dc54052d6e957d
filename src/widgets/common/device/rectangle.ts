/*
 * Fills an area with one of the two colours of a style. Which one depends on the project's version
 * and, in older projects, on a flag of the widget; drawing and building ask the same getter and so
 * agree. Converting a project between versions adjusts the flag or the style, so that the
 * rectangle keeps its look although the rule changes.
 */
import { WIDGET_TYPE_RECTANGLE } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { tellUnusedData, unusedData } from '../unused-data.ts';
import { DeviceWidget, forDevices } from './device-widget.ts';
import { paintRectangle } from './painters/rectangle.ts';

/**
 * Bits of one byte in the build, so they can be combined.
 */
const RectangleFlag = { IS_BACKGROUND: 1, IGNORE_LUMINOCITY: 2 };

/** An area in the look of a style. */
export class RectangleWidget extends DeviceWidget {
    declare invertColors?: boolean;
    declare ignoreLuminocity?: boolean;

    /** Older projects fill it with the style's colour. */
    private get isBackground(): boolean {
        // From v3 on the background colour is used whatever invertColors says, which is why that
        // property is disabled there.
        return isV3OrNewerProject(this) || Boolean(this.invertColors);
    }

    override draw(surface: Surface): void {
        paintRectangle(surface, { style: getDrawnStyle(this.style), isBackground: this.isBackground });
    }

    override buildFlowWidgetSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // An inverted rectangle that also ignores luminosity gives 1 | 2 = 3.
        writer.writeUint8((this.isBackground ? RectangleFlag.IS_BACKGROUND : 0) | (this.ignoreLuminocity ? RectangleFlag.IGNORE_LUMINOCITY : 0));
    }

    static override classInfo: ClassInfo<RectangleWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDevices,
        flowComponentId: WIDGET_TYPE_RECTANGLE,
        properties: [
            unusedData,
            { name: 'invertColors', type: PropertyType.Boolean, defaultValue: false, propertyGridGroup: 'specific', disabled: isV3OrNewerProject },
            { name: 'ignoreLuminocity', displayName: 'Ignore luminosity', type: PropertyType.Boolean, defaultValue: false, propertyGridGroup: 'specific', disabled: isV3OrNewerProject },
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:rectangle',
        // Going to v3, a rectangle without invertColors was filled with the style's colour, so its
        // colours are swapped and the flag is cleared. One with the flag already used the
        // background colour and is left alone. Going to v2, the flag is set, since there it is
        // needed to fill with the background colour. The style has to be handled first, while the
        // flag still has its old value.
        convertToVersion: (rectangle, version) => {
            const { updateObject } = getProjectStore(rectangle);
            if (version === 'v3' && !rectangle.invertColors) updateObject(rectangle.style, swapColors(rectangle.style));
            if (version === 'v2' || !rectangle.invertColors) updateObject(rectangle, { invertColors: version === 'v2' || undefined });
        },
        check: tellUnusedData
    });
}
registerClass('RectangleWidget', RectangleWidget);

/** What fills the rectangle in older projects fills it as a background in newer ones. */
function swapColors({ color, useStyle }: Style): NewValues<Style> {
    // A colour set on the style itself moves to the background, so color #ff0000 becomes
    // backgroundColor #ff0000 and color is removed.
    if (color) return { backgroundColor: color, color: undefined };
    // Without a colour of its own the style takes it from the named one, and just these two names
    // have a known counterpart. With another name, or none, the empty result changes nothing.
    const other = { default: 'default_inverse', default_inverse: 'default' }[useStyle ?? ''];
    return other ? { useStyle: other } : {};
}
