/*
 * Describes a numeric field whose value, limits and step are expressions, and lets flows move the
 * keyboard focus to it. The execution registered at the end gives each running component one state
 * object. A flow asks that object for focus, and whatever renders the field announces it there
 * through show. Either may come first: a request made too early is remembered and carried out once
 * the field appears.
 */
import { SLIDER_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { executeWidget } from '../../../pages/common/widgets/widget-execution.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { changeEvent, forDashboards, getOuterClassName, INPUT_GROUP } from './dashboard-widget.ts';

export class NumberInputDashboardWidget extends Widget {
    declare value?: string;
    declare min?: string;
    declare max?: string;
    declare step?: string;
    declare disableDefaultTabHandling?: boolean;

    /** The names of its style stand on the field. */
    override getClassName(): string {
        return getOuterClassName(this);
    }

    static override classInfo: ClassInfo<NumberInputDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: INPUT_GROUP,
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true }),
            makeExpressionProperty({ name: 'value', propertyGridGroup: 'specific' }, 'double'),
            makeExpressionProperty({ name: 'min', propertyGridGroup: 'specific' }, 'double'),
            makeExpressionProperty({ name: 'max', propertyGridGroup: 'specific' }, 'double'),
            makeExpressionProperty({ name: 'step', propertyGridGroup: 'specific' }, 'double'),
            { name: 'disableDefaultTabHandling', type: PropertyType.Boolean, checkboxStyleSwitch: true, propertyGridGroup: 'specific' }
        ],
        defaultValue: { left: 0, top: 0, width: 180, height: 32, min: '0', max: '100', step: '1', disableDefaultTabHandling: false },
        icon: 'material:pin',
        widgetEvents: changeEvent(SLIDER_CHANGE_EVENT_STRUCT_NAME),
        // Fills in a step for stored widgets that have none. An empty string counts as present and
        // is kept.
        beforeLoadHook: (_input, json) => {
            json.step ??= '1';
        }
    });
}
registerClass('NumberInputDashboardWidget', NumberInputDashboardWidget);

/** What flows can do with the field while it runs. */
export class NumberInputDashboardExecutionState implements HostState {
    /**
     * Set while the field is on the page, undefined before and after.
     */
    private field: { focus(): void } | undefined;
    private isFocusWanted = false;
    declare onDestroy?: () => void;

    /** Puts the keyboard focus into the field, or does so when that is shown: a flow may ask as soon as the page opens. */
    focus(): void {
        // With no field the wish is stored; with a field it is cleared, so one request does not
        // take the focus again at a later show.
        this.isFocusWanted = !this.field;
        this.field?.focus();
    }

    /** The field is shown until the returned function is called. */
    show(field: { focus(): void }): () => void {
        this.field = field;
        // The field must already be assigned here, otherwise focus would just store the wish
        // again.
        if (this.isFocusWanted) this.focus();
        return () => (this.field = undefined);
    }
}

registerExecution(NumberInputDashboardWidget, context => {
    executeWidget(context);
    // The component may execute many times. Creating the state once keeps the known field and a
    // pending focus request across those runs.
    if (!context.getComponentExecutionState()) context.setComponentExecutionState(new NumberInputDashboardExecutionState());
});
