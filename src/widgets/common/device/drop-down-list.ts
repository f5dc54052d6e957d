/*
 * Puts a drop-down list on a device page, with a preview for the editor and the data that the
 * build stores for it. The preview evaluates `options` and hands one entry to the painter, while
 * the build writes just the index of the data item behind that same property, not the entries
 * themselves. The class info declares the properties that both paths read, and the last statement
 * registers the class while the module loads.
 */
import { WIDGET_TYPE_DROP_DOWN_LIST } from '../../../flow/common/component-type-ids.ts';
import { DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { changeEvent, INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite, presetStyles } from './device-widget.ts';
import { paintDropDownList } from './painters/drop-down-list.ts';
import { checkCharacters } from './check-characters.ts';

export class DropDownListWidget extends DeviceWidget {
    declare options?: string;

    /** The editor shows the first option. */
    override draw(surface: Surface, flowContext: FlowContext): void {
        // A value that is not an array counts as having no first option, so the string 'abc' is
        // not indexed to 'a'.
        const options: unknown = getAnyValue(flowContext, this, 'options', []);
        const first: unknown = Array.isArray(options) ? options[0] : undefined;
        // An empty list gives undefined and [1, 2] gives the number 1; both end in the
        // placeholder, since only a string is drawn as it is. An empty string stays empty.
        paintDropDownList(surface, { text: typeof first === 'string' ? first : '<no options>', style: getDrawnStyle(this.style) });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'options'));
    }

    static override classInfo: ClassInfo<DropDownListWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: INPUT_GROUP,
        componentPaletteLabel: 'Dropdown',
        flowComponentId: WIDGET_TYPE_DROP_DOWN_LIST,
        properties: [makeDataPropertyInfo('data', {}, 'integer'), makeDataPropertyInfo('options'), makeStylePropertyInfo('style', 'Default style')],
        defaultValue: { left: 0, top: 0, width: 120, height: 32 },
        // The style preset needs the store, so it can't be part of the constant `defaultValue`
        // above.
        componentDefaultValue: store => presetStyles(store, { style: 'drop_down_list' }),
        icon: 'material:arrow_drop_down_circle',
        widgetEvents: changeEvent(DROP_DOWN_LIST_CHANGE_EVENT_STRUCT_NAME),
        check: (list, messages) => checkCharacters(list, messages, 'options')
    });
}
registerClass('DropDownListWidget', DropDownListWidget);
