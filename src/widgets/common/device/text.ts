/*
 * Defines and registers a text widget for device pages, which draws its text in the editor and
 * writes its static text and one flag for the image. Whether `text` or `data` counts depends on
 * flow support in the project. The rules for that are shared helpers, which `classInfo` plugs in
 * as properties, label, load step, conversion and check, so a change to them affects more than
 * this class.
 */
import { WIDGET_TYPE_TEXT } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { buildWidgetText } from '../../../pages/common/build/widget-text.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { ElementStyle, FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { hasFlowSupport, isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getOuterClassName } from '../dashboard/dashboard-widget.ts';
import { checkCharacters } from './check-characters.ts';
import { DeviceWidget, forDevices } from './device-widget.ts';
import { paintText } from './painters/text.ts';
import { getStaticTextLabel, isTextMissing, moveStaticText, textProperties, toDrawnText, turnTextIntoData } from './static-text.ts';

/** One line of text. */
export class TextWidget extends DeviceWidget {
    /** Shown in the editor in place of the text. */
    declare name?: string;
    /** What projects without flows show; in others `data` gives it. */
    declare text?: string;
    /**
     * This spelling is the key in `properties` and so in saved projects; just the display name is
     * spelled in the usual way. A rename would need a migration, or stored values would no longer
     * be found.
     */
    declare ignoreLuminocity?: boolean;
    declare focusStyle?: Style;

    /**
     * `getTextValue` may return an object with an expression in place of a string, and
     * `toDrawnText` reduces both to the string that the painter needs.
     */
    override draw(surface: Surface, flowContext: FlowContext): void {
        const text = toDrawnText(getTextValue(flowContext, this, 'data', this.name, this.text));
        paintText(surface, { text, style: getDrawnStyle(this.style) });
    }

    /**
     * Replaces the inherited result and makes no `super` call, so the shared helper alone decides
     * the class name.
     */
    override getClassName(): string {
        return getOuterClassName(this);
    }

    /**
     * The inherited hook runs first, so the alignment set here has the last word on `textAlign`.
     */
    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        style.textAlign = this.style.getStyleProperty('alignHorizontal');
    }

    /**
     * The text comes first and the flag follows as one byte. An unset flag is written as 0, so the
     * byte is present either way. The project version isn't looked at here, although the property
     * is disabled in V3 and newer projects.
     */
    override buildFlowWidgetSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        buildWidgetText(writer, this.text);
        writer.writeUint8(this.ignoreLuminocity ? 1 : 0);
    }

    static override classInfo: ClassInfo<TextWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDevices,
        flowComponentId: WIDGET_TYPE_TEXT,
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'general' },
            ...textProperties,
            { name: 'ignoreLuminocity', displayName: 'Ignore luminosity', type: PropertyType.Boolean, defaultValue: false, propertyGridGroup: 'specific', disabled: isV3OrNewerProject },
            makeStylePropertyInfo('style', 'Default style'),
            // Files have it, but a text can't be focused.
            makeStylePropertyInfo('focusStyle', 'Focused style', { isOptional: true, disabled: () => true })
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:title',
        label: getStaticTextLabel,
        // Both steps change the JSON in place, before a widget is made from it. The first moves a
        // text only in a project with flows; the second applies to any project, as files may hold
        // a focus style though it can't be edited.
        beforeLoadHook: (_widget, json, project?: Project) => {
            moveStaticText(json, project);
            migrateStyleProperty(json, 'focusStyle');
        },
        convertToFlows: turnTextIntoData,
        // The message names the property that can be filled in: `data` with flows, where `text` is
        // disabled, and `text` without them. The characters are checked whatever the outcome.
        check: (widget, messages) => {
            if (isTextMissing(widget)) messages.push(propertyNotSetMessage(widget, hasFlowSupport(widget) ? 'data' : 'text'));
            checkCharacters(widget, messages);
        }
    });
}
registerClass('TextWidget', TextWidget);
