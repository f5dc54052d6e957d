/*
 * Shows a text broken into lines, with one indent for the first line and another for the rest.
 * `draw` asks `getTextValue` for the text, offering `data`, `name` and `text`, and passes the
 * result through `toDrawnText` before painting; the build writes the static text and the two
 * indents. The text properties, the label, the loading hook, the conversion to flows and the test
 * for a missing text come from the static text module, so a change there reaches this widget too.
 */
import { WIDGET_TYPE_MULTILINE_TEXT } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { buildWidgetText } from '../../../pages/common/build/widget-text.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { checkCharacters } from './check-characters.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintMultilineText } from './painters/multiline-text.ts';
import { getStaticTextLabel, isTextMissing, moveStaticText, textProperties, toDrawnText, turnTextIntoData } from './static-text.ts';

/** A text that is broken into lines. */
export class MultilineTextWidget extends DeviceWidget {
    /** Shown in the editor in place of the text. */
    declare name?: string;
    declare text?: string;
    declare firstLineIndent?: number;
    /** Of all lines but the first. */
    declare hangingIndent?: number;

    override draw(surface: Surface, flowContext: FlowContext): void {
        // An unset indent counts as 0 here and in the build below, which keeps the preview and the
        // image in step.
        const { firstLineIndent = 0, hangingIndent = 0 } = this;
        const text = toDrawnText(getTextValue(flowContext, this, 'data', this.name, this.text));
        paintMultilineText(surface, { text, firstLineIndent, hangingIndent, style: getDrawnStyle(this.style) });
    }

    /**
     * The text goes first and the indents follow, first line before hanging; the reader depends on
     * that order. `name` is not written, as it serves the editor.
     */
    override buildFlowWidgetSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        buildWidgetText(writer, this.text);
        writer.writeInt16(this.firstLineIndent ?? 0);
        writer.writeInt16(this.hangingIndent ?? 0);
    }

    static override classInfo: ClassInfo<MultilineTextWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_MULTILINE_TEXT,
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'general' },
            ...textProperties,
            { name: 'firstLineIndent', type: PropertyType.Number, displayName: 'First line', propertyGridGroup: 'indentation' },
            { name: 'hangingIndent', type: PropertyType.Number, displayName: 'Hanging', propertyGridGroup: 'indentation' },
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { text: 'Multiline text', firstLineIndent: 0, hangingIndent: 0, left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:wrap_text',
        label: getStaticTextLabel,
        // `project` may be undefined and is handed on as it is, so `moveStaticText` has to accept
        // that.
        beforeLoadHook: (_widget, json, project?: Project) => moveStaticText(json, project),
        convertToFlows: turnTextIntoData,
        // The two tests are independent: a widget without text gets its message and still goes
        // through the character check. No property is named in that call, unlike in the drop-down
        // list, which passes 'options'.
        check: (widget, messages) => {
            if (isTextMissing(widget)) messages.push(propertyNotSetMessage(widget, 'text'));
            checkCharacters(widget, messages);
        }
    });
}
registerClass('MultilineTextWidget', MultilineTextWidget);
