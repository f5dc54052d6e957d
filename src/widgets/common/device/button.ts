/*
 * Draws a button with one label in the editor, writes its fields for the device and keeps its
 * label in the right property. With flows the label is the expression in `data`, without them it
 * is the plain `text`. The load hook, the defaults of a new button, the conversion to flows and
 * the check all follow that split, so a change to one of them usually concerns the others.
 */
import { WIDGET_TYPE_BUTTON } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { buildWidgetText } from '../../../pages/common/build/widget-text.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getBooleanValue, getTextValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, makeTextPropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getOuterClassName } from '../dashboard/dashboard-widget.ts';
import { checkCharacters } from './check-characters.ts';
import { DeviceWidget, forDevices, presetStyles } from './device-widget.ts';
import { paintButton } from './painters/button.ts';
import { isTextMissing, moveStaticText, toDrawnText, turnTextIntoData } from './static-text.ts';

export class ButtonWidget extends DeviceWidget {
    /** What projects without flows show; in others `data` gives it. */
    declare text?: string;
    /**
     * With flows this is an expression; without them it refers to an object of the project, which
     * the check below looks up.
     */
    declare enabled?: string;
    /**
     * Takes the place of `style` while the button isn't enabled; both are handed to the painter,
     * which gets `isEnabled` along with them.
     */
    declare disabledStyle: Style;

    /**
     * `text` goes along for projects in which `data` doesn't give the label, and `true` is the
     * fallback for a button whose `enabled` is left open.
     */
    override draw(surface: Surface, flowContext: FlowContext): void {
        paintButton(surface, {
            text: toDrawnText(getTextValue(flowContext, this, 'data', undefined, this.text)),
            isEnabled: getBooleanValue(flowContext, this, 'enabled', true),
            style: getDrawnStyle(this.style),
            disabledStyle: getDrawnStyle(this.disabledStyle)
        });
    }

    override getClassName(): string {
        return getOuterClassName(this);
    }

    /**
     * Text, `enabled` and style follow each other in this order in the record. With flows and no
     * static text, the first field is a 32-bit zero.
     */
    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        buildWidgetText(writer, this.text);
        // Written in projects without flows too, unlike values that go through `getFlowDataIndex`.
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'enabled'));
        writer.writeInt16(assets.getStyleIndex(this, 'disabledStyle'));
    }

    static override classInfo: ClassInfo<ButtonWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDevices,
        flowComponentId: WIDGET_TYPE_BUTTON,
        properties: [
            makeDataPropertyInfo('data', { displayName: widget => (hasFlowSupport(widget) ? 'Label' : 'Data') }),
            makeTextPropertyInfo('text', { disabled: hasFlowSupport }),
            makeDataPropertyInfo('enabled'),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('disabledStyle', 'Disabled style')
        ],
        defaultValue: { left: 0, top: 0, width: 80, height: 40, data: '"Button"', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] },
        // The second spread has to come last and name `data` even though it is undefined, so that
        // it replaces the quoted "Button" of `defaultValue`. As for styles, a new button in a
        // firmware module begins with `button_M`, in other firmware with `button`, and outside
        // firmware it gets no preset at all.
        componentDefaultValue: store => ({
            ...presetStyles(store, { style: 'button', disabledStyle: 'button_disabled' }, { style: 'button_M', disabledStyle: 'button_M_disabled' }),
            // Without flows `data` names a variable.
            ...(!store.projectTypeTraits.hasFlowSupport && { data: undefined, text: 'Button' })
        }),
        icon: 'material:smart_button',
        // The project is needed to tell where the label belongs: with flows a stored text of Go
        // becomes the expression "Go" in quotes, and `text` disappears.
        beforeLoadHook: (_button, json, project?: Project) => {
            moveStaticText(json, project);
            migrateStyleProperty(json, 'disabledStyle');
        },
        convertToFlows: turnTextIntoData,
        check: (button, messages) => {
            // A label can also arrive through an input of the button itself. `data` then equals
            // the name of that input, and no text is reported as missing.
            const isInput = button.customInputs.some(({ name }) => name === button.data);
            if (isTextMissing(button) && !isInput) messages.push(propertyNotSetMessage(button, 'text'));
            checkCharacters(button, messages);
            // With flows `enabled` is an expression, so looking it up as a reference to an object
            // makes sense only without them.
            if (!hasFlowSupport(button)) checkObjectReference(button, 'enabled', messages, true);
        }
    });
}
registerClass('ButtonWidget', ButtonWidget);
