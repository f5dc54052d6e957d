/*
 * Defines and registers a roller input for device pages: its editable properties, its picture in
 * the editor and the fields it adds to a built image. The picture is made from two styles alone,
 * while the build writes indices for the range, the text, the two extra styles and the component.
 * The names in `properties` are the same strings that the build and the load hook look up, so a
 * rename has to reach all three.
 */
import { WIDGET_TYPE_ROLLER } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentInput } from '../../../pages/common/components/connectors.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite, presetStyles } from './device-widget.ts';
import { paintRoller } from './painters/roller.ts';

/** Values that are rolled past, of which the one in the middle is chosen. */
export class RollerWidget extends DeviceWidget {
    declare min?: string;
    declare max?: string;
    declare text?: string;
    declare selectedValueStyle: Style;
    declare unselectedValueStyle: Style;

    /**
     * Puts `clear` ahead of the inherited inputs. Without the spread of `super.getInputs()` those
     * would be lost.
     */
    override getInputs(): ComponentInput[] {
        return [{ name: 'clear', type: 'any', isSequenceInput: true, isOptionalInput: true }, ...super.getInputs()];
    }

    /**
     * Takes no flow context, so neither the value nor the range is evaluated and the picture stays
     * the same whatever they are.
     */
    override draw(surface: Surface): void {
        paintRoller(surface, { style: getDrawnStyle(this.style), selectedValueStyle: getDrawnStyle(this.selectedValueStyle) });
    }

    /**
     * Writes six 16-bit fields: data items for min, max and text, then the selected and unselected
     * styles, then the component. No names go into the image, so the order within both lists is
     * part of the format.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        for (const name of ['min', 'max', 'text']) writer.writeInt16(assets.getWidgetDataItemIndex(this, name));
        for (const name of ['selectedValueStyle', 'unselectedValueStyle']) writer.writeInt16(assets.getStyleIndex(this, name));
        // Unsigned, so it can run to 65535, while the signed fields before it end at 32767 and
        // leave room for negative values.
        writer.writeUint16(assets.getComponentIndex(this));
    }

    static override classInfo: ClassInfo<RollerWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: INPUT_GROUP,
        flowComponentId: WIDGET_TYPE_ROLLER,
        properties: [
            makeDataPropertyInfo('data', {}, 'integer'),
            makeDataPropertyInfo('min'),
            makeDataPropertyInfo('max'),
            makeDataPropertyInfo('text'),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('selectedValueStyle', 'Selected value style'),
            makeStylePropertyInfo('unselectedValueStyle', 'Unselected value style')
        ],
        defaultValue: { left: 0, top: 0, width: 40, height: 120 },
        // A function and not part of `defaultValue`, because the preset styles are found through
        // the store that the new widget goes into.
        componentDefaultValue: store =>
            presetStyles(store, { style: 'roller', selectedValueStyle: 'roller_selected_value', unselectedValueStyle: 'roller_unselected_value' }),
        icon: 'material:swap_vert',
        // Changes the raw JSON before a widget is made from it. Just the two extra styles are
        // handled here; `style` isn't in the list.
        beforeLoadHook: (_roller, json) => {
            for (const name of ['selectedValueStyle', 'unselectedValueStyle']) migrateStyleProperty(json, name);
        }
    });
}
registerClass('RollerWidget', RollerWidget);
