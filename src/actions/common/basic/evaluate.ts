/*
 * Defines a step that evaluates an expression and gives the value out as "result" when the
 * sequence goes on. The class describes the connectors, the property and the looks, and the text
 * of the expression doubles as the body.
 */
import { COMPONENT_TYPE_EVAL_EXPR_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

export class EvalExprActionComponent extends ActionComponent {
    declare expression: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // The result is typed "any" because the expression property accepts any type as well. The
        // inherited outputs come after these two.
        return [sequenceOutput, dataOutput('result', 'any'), ...super.getOutputs()];
    }

    override getBody(): string {
        // Returned as it stands, even if it is no more than the name of an input.
        return this.expression;
    }

    static override classInfo: ClassInfo<EvalExprActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:functions',
        flowComponentId: COMPONENT_TYPE_EVAL_EXPR_ACTION,
        properties: [makeExpressionProperty({ name: 'expression', propertyGridGroup: 'specific' }, 'any')],
        // Takes no component, so the label is the same whatever the properties hold.
        label: () => 'Evaluate',
        componentPaletteLabel: 'Evaluate',
        componentHeaderColor: '#A6BBCF',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('EvalExprActionComponent', EvalExprActionComponent);
