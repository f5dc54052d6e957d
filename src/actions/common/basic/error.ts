/*
 * Holds the two sides of error handling in a flow. One step raises an error whose message is a
 * string expression; the other starts a sequence when an error reaches it and gives out the text.
 * They mirror each other in their connectors: the first adds a sequence input and no output, the
 * second adds outputs and no input.
 */
import { COMPONENT_TYPE_CATCH_ERROR_ACTION, COMPONENT_TYPE_ERROR_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

/** Fails with a message. */
export class ErrorActionComponent extends ActionComponent {
    declare message: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getBody(): string | undefined {
        // A message that is exactly the name of a custom input gives no body, as it would just
        // repeat that name. With an input msg, the message "msg" shows nothing, while "msg + x"
        // shows in full.
        return this.customInputs.some(({ name }) => name === this.message) ? undefined : this.message;
    }

    static override classInfo: ClassInfo<ErrorActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_ERROR_ACTION,
        properties: [makeExpressionProperty({ name: 'message', propertyGridGroup: 'specific' }, 'string')],
        icon: 'material:error_outline',
        componentHeaderColor: '#fc9b9b',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('ErrorActionComponent', ErrorActionComponent);

/** Receives the errors that the components of its flow don't give out themselves. */
export class CatchErrorActionComponent extends ActionComponent {
    /**
     * No sequence input is added, because the sequence begins here with the arrival of an error
     * and not after another step.
     */
    override getOutputs(): ComponentOutput[] {
        return [sequenceOutput, dataOutput('Message', 'string'), ...super.getOutputs()];
    }

    static override classInfo: ClassInfo<CatchErrorActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_CATCH_ERROR_ACTION,
        icon: 'material:error_outline',
        componentHeaderColor: '#FFAAAA',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('CatchErrorActionComponent', CatchErrorActionComponent);
