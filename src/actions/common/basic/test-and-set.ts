/*
 * Registers a step whose only setting is a boolean flag, given as an assignable expression. The
 * class says which flag it is and how the step looks, shows the flag in the body and leaves
 * connectors to StepActionComponent.
 */
import { COMPONENT_TYPE_TEST_AND_SET_ACTION } from '../../../flow/common/component-type-ids.ts';
import { makeAssignableExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Waits until a flag is off and turns it on, so that one part of a flow runs only once at a time. */
export class TestAndSetActionComponent extends StepActionComponent {
    /**
     * Has to be something that can be assigned to, since the flag is set as well as read; a
     * comparison such as a > b yields a boolean but can't be a target.
     */
    declare variable: string;

    override getBody(): string {
        return this.variable;
    }

    static override classInfo: ClassInfo<TestAndSetActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_TEST_AND_SET_ACTION,
        properties: [makeAssignableExpressionProperty({ name: 'variable', propertyGridGroup: 'specific' }, 'boolean')],
        icon: 'material:lock',
        componentHeaderColor: '#AAAA66',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('TestAndSetActionComponent', TestAndSetActionComponent);
