/*
 * Stacks several child widgets at one place and shows the one whose position in the list matches
 * the value of data. With a flow state the value alone decides; in the editor the child that holds
 * the selection comes first, then the one remembered from an earlier selection, then the value.
 * The type of the variable behind data gives names to the positions, which serve both the labels
 * of the children and the check of their count. A child that is added takes the size of the
 * select, and the check warns when the sizes differ later.
 */
import { WIDGET_TYPE_SELECT } from '../../../flow/common/component-type-ids.ts';
import { getEnumMemberNames } from '../../../flow/common/types/project-value-types.ts';
import { isEnumType } from '../../../flow/common/types/value-type-names.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { childWidgetsProperty, findSelectedChild, notForLVGL } from './child-widgets.ts';

/** Several widgets at the same place, of which a value chooses one. */
export class SelectWidget extends Widget {
    /**
     * The order counts: the position of a child is the value that shows it, so moving a child
     * changes when it appears.
     */
    declare widgets: Widget[];
    /** What the editor shows, until something in another child is selected. */
    _lastSelectedIndexInSelectWidget = -1;

    /** The child that is shown; -1: none. */
    getSelectedIndex(flowContext: FlowContext): number {
        const toIndex = (value: unknown, otherwise: number) =>
            typeof value === 'number' ? value : typeof value === 'boolean' ? Number(value) : otherwise;
        // With a flow state, true gives 1, false gives 0, and a value that is neither number nor
        // boolean shows nothing. A number is returned as it is, without a comparison with the
        // count of children.
        if (flowContext.flowState) return toIndex(evalProperty(flowContext, this, 'data'), -1);
        const selected = findSelectedChild(this.widgets, flowContext);
        // Remembered so that the child stays in view when the selection moves out of the select.
        // The field is set while reading, so the result depends on earlier calls.
        if (selected >= 0) this._lastSelectedIndexInSelectWidget = selected;
        const last = this._lastSelectedIndexInSelectWidget;
        // Children may have gone since: a remembered 2 with two children left is out of range, and
        // the value of data decides instead.
        if (last >= 0 && last < this.widgets.length) return last;
        return this.widgets.length > 0 ? toIndex(evalProperty(flowContext, this, 'data'), 0) : -1;
    }

    /** The value for which the child is shown. */
    getChildLabel(child: Widget): string | undefined {
        const index = this.widgets.indexOf(child);
        if (index < 0) return undefined;
        // For a boolean variable the first two children are labelled 0 and 1; a third one has no
        // name and falls back to its index, 2.
        return this.valueNames?.[index] ?? String(index);
    }

    /** The names of the values that the variable can have; nothing for an expression, or for any number. */
    private get valueNames(): readonly string[] | undefined {
        const project = getProject(this);
        const type = findVariable(project, this.data)?.type;
        if (!type || type === 'integer') return undefined;
        if (isEnumType(type)) return getEnumMemberNames(project, type);
        // Other types give an empty list and not undefined, so checkChildren reports even a single
        // child as one too many.
        return type === 'boolean' ? ['0', '1'] : [];
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeArray(this.widgets, widget => assets.writeWidget(writer, widget));
    }

    private checkChildren(messages: Message[]): void {
        const { widgets, valueNames } = this;
        const { width, height } = this.rect;
        const report = (text: string) => messages.push(new Message(MessageType.ERROR, text, this));
        if (valueNames && widgets.length < valueNames.length) report('Some select children are missing');
        if (valueNames && widgets.length > valueNames.length) report('Too many select children defined');
        for (const child of widgets) {
            const warn = (text: string) => messages.push(new Message(MessageType.WARNING, text, child));
            if (child.width !== width) warn('Child of Select widget has different width');
            if (child.height !== height) warn('Child of Select widget has different height');
        }
    }

    static override classInfo: ClassInfo<SelectWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLVGL,
        flowComponentId: WIDGET_TYPE_SELECT,
        childWidgets: 'widgets',
        properties: [
            makeDataPropertyInfo('data', {}, 'boolean'),
            makeStylePropertyInfo('style', 'Default style'),
            {
                ...childWidgetsProperty,
                childLabel: (child, label) => {
                    // The parent of a child is the list, and the parent of that list is the
                    // select.
                    const select = getParent(getParent(child)!) as SelectWidget;
                    return `${select.getChildLabel(child as Widget) ?? ''} ➔ ${label}`;
                },
                interceptAddObject: (list, child) => {
                    const { width, height } = (getParent(list) as SelectWidget).rect;
                    // The child fills the select from its top left corner, so it starts without
                    // the size warnings of checkChildren.
                    getProjectStore(list).updateObject(child as Widget, { left: 0, top: 0, width, height });
                    return child;
                }
            }
        ],
        defaultValue: { widgets: [], left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:layers',
        check: (select, messages) => {
            if (!select.data) messages.push(propertyNotSetMessage(select, 'data'));
            select.checkChildren(messages);
        }
    });
}
registerClass('SelectWidget', SelectWidget);
