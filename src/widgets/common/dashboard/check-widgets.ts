/*
 * Defines three dashboard inputs for choosing: a checkbox, a radio button and a switch. They
 * differ in their properties and in the structure that their change event carries, while the
 * palette group, the outer class names and the shape of the event come from shared helpers.
 * Checkbox and switch keep their state in data; a radio button compares a group variable with its
 * own value instead. Each class is registered right after its definition.
 */
import {
    CHECKBOX_CHANGE_EVENT_STRUCT_NAME,
    RADIO_CHANGE_EVENT_STRUCT_NAME,
    SWITCH_CHANGE_EVENT_STRUCT_NAME
} from '../../../flow/common/types/system-structures.ts';
import { makeAssignableExpressionProperty, makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { changeEvent, forDashboards, getOuterClassName, INPUT_GROUP } from './dashboard-widget.ts';

/**
 * One property object serves both the checkbox and the radio button, so a change here affects the
 * two of them.
 */
const labelProperty = makeExpressionProperty({ name: 'label', propertyGridGroup: 'specific' }, 'string');

export class CheckboxWidget extends Widget {
    declare label?: string;
    declare enabled?: string;

    override getClassName(): string {
        // Gives just the general names, such as qel-widget CheckboxWidget, because the style
        // belongs to an element inside the widget.
        return getOuterClassName(this);
    }

    static override classInfo: ClassInfo<CheckboxWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [makeDataPropertyInfo('data', { displayName: 'Value' }), labelProperty, makeDataPropertyInfo('enabled')],
        defaultValue: { left: 0, top: 0, width: 120, height: 20 },
        icon: 'material:check_box',
        widgetEvents: changeEvent(CHECKBOX_CHANGE_EVENT_STRUCT_NAME)
    });
}
registerClass('CheckboxWidget', CheckboxWidget);

/** One of several that share a variable: it is chosen while the variable holds its value. */
export class RadioWidget extends Widget {
    declare label?: string;
    /**
     * Radio buttons form a group by naming the same variable; no other link between them is kept
     * here.
     */
    declare variable?: string;
    /**
     * Should differ between the buttons of a group, since two with equal values would be chosen
     * together.
     */
    declare value?: string;
    declare enabled?: string;

    override getClassName(): string {
        return getOuterClassName(this);
    }

    /**
     * The data property stays in the record but is hidden in the property grid, as variable and
     * value describe the choice. The variable is made assignable, unlike value, which is an
     * ordinary expression that is only read.
     */
    static override classInfo: ClassInfo<RadioWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
            labelProperty,
            makeAssignableExpressionProperty({ name: 'variable', displayName: 'Group variable', propertyGridGroup: 'specific' }, 'any'),
            makeExpressionProperty({ name: 'value', propertyGridGroup: 'specific' }, 'any'),
            makeDataPropertyInfo('visible'),
            makeDataPropertyInfo('enabled')
        ],
        defaultValue: { left: 0, top: 0, width: 120, height: 20 },
        icon: 'material:radio_button_checked',
        widgetEvents: changeEvent(RADIO_CHANGE_EVENT_STRUCT_NAME)
    });
}
registerClass('RadioWidget', RadioWidget);

export class SwitchDashboardWidget extends Widget {
    declare enabled?: string;

    override getClassName(): string {
        return getOuterClassName(this);
    }

    /**
     * There is no label property here, in contrast to the two classes above. The event has the
     * name ON_CHANGE and code 1 like theirs, with a structure of its own as the parameter.
     */
    static override classInfo: ClassInfo<SwitchDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [makeDataPropertyInfo('data', { displayName: 'Value' }), makeDataPropertyInfo('enabled')],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:toggle_on',
        widgetEvents: changeEvent(SWITCH_CHANGE_EVENT_STRUCT_NAME)
    });
}
registerClass('SwitchDashboardWidget', SwitchDashboardWidget);
