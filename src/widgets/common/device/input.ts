/*
 * Lets a device page take a number or a text, with `inputType` deciding which of the other
 * properties count. That choice disables fields in the property grid, changes the labels of the
 * limits, picks the flags and index fields that the build writes, and sets which properties the
 * check demands. `draw` depends on the flow instead: with flow state it shows evaluated values,
 * without it the bare expression.
 */
import { WIDGET_TYPE_INPUT } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { INPUT_GROUP } from '../dashboard/dashboard-widget.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintInput } from './painters/input.ts';

/**
 * Separate bits, so they can be added: a password text is 1 + 256 = 257. The numbers end up in the
 * built image, so they can't be changed here alone.
 */
const InputFlag = { TEXT: 1, NUMBER: 2, PASSWORD: 256 };

/**
 * Returns a predicate rather than an answer, in the shape that `disabled` takes. The cast holds as
 * long as it is used on properties of this widget.
 */
const isOfType = (type: string) => (widget: QelObject) => (widget as InputEmbeddedWidget).inputType === type;
/**
 * Also true while `inputType` is unset, not just for a text.
 */
const isNoNumber = (widget: QelObject): boolean => !isOfType('number')(widget);
/** The limits of a text count its characters. */
const limit = <Name extends string>(name: Name, label: string) =>
    makeDataPropertyInfo(name, { displayName: widget => (isOfType('text')(widget) ? `${label} (chars)` : label) });

/** Lets the user of the device enter a number or a text. */
export class InputEmbeddedWidget extends DeviceWidget {
    declare inputType?: 'number' | 'text';
    declare min?: string;
    declare max?: string;
    declare precision?: string;
    declare unit?: string;
    declare password?: boolean;

    override draw(surface: Surface, flowContext: FlowContext): void {
        const valueOf = (name: 'data' | 'unit') => String(evalProperty(flowContext, this, name) ?? '');
        const isRunning = flowContext.flowState !== undefined;
        // Without flow state the expression itself stands in braces: `data` set to level gives
        // {level}, and unset gives {}. The unit is left out then.
        const text = isRunning ? valueOf('data') : `{${this.data ?? ''}}`;
        paintInput(surface, { text, unit: isRunning ? valueOf('unit') : '', style: getDrawnStyle(this.style) });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { inputType, password } = this;
        const isText = inputType === 'text';
        // `password` can stay true after a switch from text to number, as its field is merely
        // disabled, so it counts for a text alone. A number gives 2, a plain text 1, an unset type
        // 0.
        writer.writeUint16(isText ? InputFlag.TEXT + (password ? InputFlag.PASSWORD : 0) : inputType === 'number' ? InputFlag.NUMBER : 0);
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'min'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'max'));
        // A text has neither precision nor unit, but zeros are still written: the component index
        // behind them keeps its place, and the record stays at six 16-bit numbers.
        writer.writeInt16(isText ? 0 : assets.getWidgetDataItemIndex(this, 'precision'));
        writer.writeInt16(isText ? 0 : assets.getWidgetDataItemIndex(this, 'unit'));
        writer.writeUint16(assets.getComponentIndex(this));
    }

    static override classInfo: ClassInfo<InputEmbeddedWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: INPUT_GROUP,
        flowComponentId: WIDGET_TYPE_INPUT,
        properties: [
            makeDataPropertyInfo('data'),
            {
                name: 'inputType',
                type: PropertyType.Enum,
                enumItems: [{ id: 'number' }, { id: 'text' }],
                enumDisallowUndefined: true,
                propertyGridGroup: 'specific'
            },
            limit('min', 'Min'),
            limit('max', 'Max'),
            makeDataPropertyInfo('precision', { disabled: isNoNumber }),
            makeDataPropertyInfo('unit', { disabled: isNoNumber }),
            { name: 'password', type: PropertyType.Boolean, propertyGridGroup: 'specific', disabled: widget => !isOfType('text')(widget) },
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { left: 0, top: 0, width: 120, height: 40, inputType: 'number', password: false },
        icon: 'material:keyboard',
        check: (widget, messages) => {
            // Follows the same test that disables `precision` and `unit`, so no message asks for a
            // field that can't be edited. The limits are strings, so an entered '0' counts as set
            // while an empty string doesn't.
            const needed = isNoNumber(widget) ? (['data', 'min', 'max'] as const) : (['data', 'min', 'max', 'precision', 'unit'] as const);
            for (const name of needed) if (!widget[name]) messages.push(propertyNotSetMessage(widget, name));
        }
    });
}
registerClass('InputEmbeddedWidget', InputEmbeddedWidget);
