/*
 * Defines minimal widgets and one action for tests, each reduced to a single trait: an expression,
 * children in a list, a single child, or a reference to a user page. The classes take over the
 * class info of their parent class and add little to it. Importing the module is enough, since the
 * registrations run as it loads, after those of the pages that it imports for their effect.
 */
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { registerActionComponents } from '../actions/define-actions.ts';
import { makeExpressionProperty } from '../components/expression-properties.ts';
import { getAdditionalFlowPropertiesForUserProperties, type UserPropertyValues, userPropertyValuesProperty } from '../flows/user-property-values.ts';
import { Widget } from '../widgets/widget.ts';
import '../register-pages.ts';

/* Small components for tests of what all components share. */

export class PlainWidget extends Widget {
    /**
     * A text although the expression is declared to give an integer: the property holds the
     * expression, not its result.
     */
    declare value?: string;

    static override classInfo: ClassInfo<PlainWidget> = makeDerivedClassInfo(Widget.classInfo, {
        properties: [makeExpressionProperty({ name: 'value' }, 'integer')]
    });
}
registerClass('PlainWidget', PlainWidget);

export class ContainerWidget extends Widget {
    declare widgets: Widget[];
    declare layout?: string;

    /**
     * The text in childWidgets has to match the name of the property that holds the children.
     */
    static override classInfo: ClassInfo<ContainerWidget> = makeDerivedClassInfo(Widget.classInfo, {
        childWidgets: 'widgets',
        properties: [
            { name: 'widgets', type: PropertyType.Array, typeClass: Widget },
            { name: 'layout', type: PropertyType.String }
        ]
    });
}
registerClass('ContainerWidget', ContainerWidget);

/**
 * Adds no properties, so it differs from its parent only in its class and its registered name.
 */
export class SelectWidget extends ContainerWidget {
    static override classInfo: ClassInfo<SelectWidget> = makeDerivedClassInfo(ContainerWidget.classInfo, {});
}
registerClass('SelectWidget', SelectWidget);

export class UserWidgetWidget extends Widget {
    declare userWidgetPageName: string;
    declare userPropertyValues: UserPropertyValues;

    static override classInfo: ClassInfo<UserWidgetWidget> = makeDerivedClassInfo(Widget.classInfo, {
        // The widget stores just the name of the page, so the page is looked up in the project at
        // each call.
        getReferencedFlow: widget => findPage(getProject(widget), widget.userWidgetPageName),
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        properties: [{ name: 'userWidgetPageName', type: PropertyType.String }, userPropertyValuesProperty]
    });
}
registerClass('UserWidgetWidget', UserWidgetWidget);

export class ListWidget extends Widget {
    /**
     * Held directly and not in an array, and it may be absent.
     */
    declare itemWidget?: Widget;

    static override classInfo: ClassInfo<ListWidget> = makeDerivedClassInfo(Widget.classInfo, {
        properties: [{ name: 'itemWidget', type: PropertyType.Object, typeClass: Widget, isOptional: true }]
    });
}
registerClass('ListWidget', ListWidget);

// Both ends carry data, not sequence, and are optional, so neither of them needs a line.
registerActionComponents('Tests', [
    {
        name: 'Probe',
        inputs: [{ name: 'in', type: 'string', isSequenceInput: false, isOptionalInput: true }],
        outputs: [{ name: 'out', type: 'integer', isSequenceOutput: false, isOptionalOutput: true }]
    }
]);
