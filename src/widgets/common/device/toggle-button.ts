/*
 * Defines and registers a button with two states for device pages, each with a text, and with a
 * style of its own for the checked one. The editor draws the unchecked state, so drawing needs no
 * flow context, and `data` matters there just to the check. The build writes both texts and the
 * checked style, which leaves the choice between them to whatever reads the image.
 */
import { WIDGET_TYPE_TOGGLE_BUTTON } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { buildWidgetText } from '../../../pages/common/build/widget-text.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintToggleButton } from './painters/toggle-button.ts';
import { checkCharacters } from './check-characters.ts';

/** A button that stays pressed, with a text for each state. */
export class ToggleButtonWidget extends DeviceWidget {
    /**
     * Plain strings, not expressions. `text1` belongs to the off state and `text2` to the on
     * state, as the display names in `properties` say.
     */
    declare text1?: string;
    declare text2?: string;
    declare checkedStyle: Style;

    /** The editor shows the first text, whatever the value. */
    override draw(surface: Surface): void {
        // The defaults replace undefined, so an unset text reaches the painter as an empty string.
        const { text1 = '', text2 = '' } = this;
        // Both styles are resolved although the state is fixed, because the painter takes the
        // pair.
        const [style, checkedStyle] = [getDrawnStyle(this.style), getDrawnStyle(this.checkedStyle)];
        paintToggleButton(surface, { isChecked: false, text1, text2, style, checkedStyle });
    }

    /**
     * The off text, the on text and then the style index. The scroll bar has its styles ahead of
     * its texts, so the order can't be carried over from one widget to another.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        buildWidgetText(writer, this.text1);
        buildWidgetText(writer, this.text2);
        writer.writeInt16(assets.getStyleIndex(this, 'checkedStyle'));
    }

    static override classInfo: ClassInfo<ToggleButtonWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_TOGGLE_BUTTON,
        properties: [
            makeDataPropertyInfo('data', {}, 'boolean'),
            { name: 'text1', displayName: 'Text while off', type: PropertyType.String, propertyGridGroup: 'specific' },
            { name: 'text2', displayName: 'Text while on', type: PropertyType.String, propertyGridGroup: 'specific' },
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('checkedStyle', 'Checked style')
        ],
        defaultValue: { left: 0, top: 0, width: 32, height: 32 },
        icon: 'material:toggle_on',
        // An empty text is reported like an unset one, so a button that is meant to be blank in
        // one state still gets a message. The characters are checked without naming a style,
        // unlike in widgets whose buttons have a style of their own.
        check: (button, messages) => {
            for (const name of ['data', 'text1', 'text2'] as const) if (!button[name]) messages.push(propertyNotSetMessage(button, name));
            for (const name of ['text1', 'text2'] as const) checkCharacters(button, messages, name);
        }
    });
}
registerClass('ToggleButtonWidget', ToggleButtonWidget);
