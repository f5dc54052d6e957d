/*
 * Shows a group of buttons in the editor and writes its own fields of the record for the device.
 * Both paths ask `hasExpressions` first: it decides whether labels and selection come from two
 * properties, `data` and `selectedButton`, or both from the one variable that `data` names.
 * Drawing collects labels, index and the two styles and leaves the rest to the painter. The class
 * record uses the same question to name and disable properties, so the property grid agrees with
 * what is drawn and built.
 */
import { WIDGET_TYPE_BUTTON_GROUP } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintButtonGroup } from './painters/button-group.ts';
import { checkCharacters } from './check-characters.ts';

/** Others take the labels from the list of values that a variable can have. */
const hasExpressions = (widget: QelNode): boolean => hasFlowSupport(widget) && getProject(widget).settings.general.projectVersion === 'v3';

/** A row or a column of buttons, one of which is selected. */
export class ButtonGroupWidget extends DeviceWidget {
    declare selectedButton?: string;
    declare selectedStyle: Style;

    private getLabels(flowContext: FlowContext): string[] {
        // An evaluated value that isn't an array gives no labels instead of an error, and elements
        // of other types become strings: [1, 2] turns into "1" and "2".
        const labels = hasExpressions(this) ? getAnyValue(flowContext, this, 'data', []) : flowContext.dataContext.getValueList(this.data ?? '');
        return Array.isArray(labels) ? labels.map(String) : [];
    }

    /** The editor marks the first button where an expression tells which one is selected. */
    private getSelectedIndex({ dataContext }: FlowContext): number {
        // Without expressions the value of the variable is itself the index, counted from 0. A
        // variable without a value selects the first button.
        return hasExpressions(this) ? 0 : (dataContext.get(this.data ?? '') ?? 0);
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        paintButtonGroup(surface, {
            labels: this.getLabels(flowContext),
            selectedIndex: this.getSelectedIndex(flowContext),
            style: getDrawnStyle(this.style),
            selectedStyle: getDrawnStyle(this.selectedStyle)
        });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The style index comes before the data index, and the order of these two calls is the
        // layout of the record.
        writer.writeInt16(assets.getStyleIndex(this, 'selectedStyle'));
        // The zero keeps the field in place in projects without expressions, so the record has two
        // 16-bit numbers either way.
        writer.writeInt16(hasExpressions(this) ? assets.getWidgetDataItemIndex(this, 'selectedButton') : 0);
    }

    /**
     * Derived from the record of `Widget`, as `DeviceWidget` declares none of its own.
     */
    static override classInfo: ClassInfo<ButtonGroupWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_BUTTON_GROUP,
        properties: [
            makeDataPropertyInfo('data', { displayName: widget => (hasExpressions(widget) ? 'Button labels' : 'Data') }),
            makeDataPropertyInfo('selectedButton', { disabled: widget => !hasExpressions(widget) }),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('selectedStyle', 'Selected style')
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:view_week',
        // Runs on the stored JSON before the object is made, because the style may still be stored
        // as a plain name there.
        beforeLoadHook: (_group, json) => migrateStyleProperty(json, 'selectedStyle'),
        // An empty `data` gives one message only, as `checkCharacters` returns early then. The
        // property is named explicitly because the default without flows would be `text`, which
        // this widget doesn't have.
        check: (group, messages) => {
            if (!group.data) messages.push(propertyNotSetMessage(group, 'data'));
            checkCharacters(group, messages, 'data');
        }
    });
}
registerClass('ButtonGroupWidget', ButtonGroupWidget);
