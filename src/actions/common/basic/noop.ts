/*
 * Registers a step that adds nothing to StepActionComponent but an optional name and its looks:
 * connectors and building are all inherited. The name serves as the label.
 */
import { COMPONENT_TYPE_NOOP_ACTION } from '../../../flow/common/component-type-ids.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Does nothing: a place where lines meet. */
export class NoopActionComponent extends StepActionComponent {
    declare name: string;

    static override classInfo: ClassInfo<NoopActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_NOOP_ACTION,
        properties: [{ name: 'name', type: PropertyType.String, propertyGridGroup: 'specific' }],
        // The name may be unset, and the label is then an empty string rather than undefined.
        label: ({ name }) => name ?? '',
        componentPaletteLabel: 'NoOp',
        icon: 'material:circle',
        componentHeaderColor: '#fff5c2'
    });
}
registerClass('NoopActionComponent', NoopActionComponent);
