/*
 * Defines a flow step that gives out a fixed value. The expression is evaluated while the image is
 * built, not while the flow runs: the result is placed among the constants of the build, and the
 * step itself writes just the index at which it is found there.
 */
import { COMPONENT_TYPE_CONSTANT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ComponentInput, type ComponentOutput, dataOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';

export class ConstantActionComponent extends ActionComponent {
    declare value: string;

    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        // The connector keeps the name "value" whatever the constant is; only its display name
        // follows the expression text.
        return [sequenceOutput, { ...dataOutput('value', 'any'), displayName: this.value }, ...super.getOutputs()];
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // Written as an unsigned 16-bit number, so the index has to lie between 0 and 65535.
        writer.writeUint16(this.findConstantIndex(assets));
    }

    /**
     * Evaluates the expression and returns the index of its result. An error thrown on the way is
     * reported against this component, and the index of the null constant is returned instead, so
     * that the caller still has a number to write.
     */
    private findConstantIndex(assets: BuildAssets): number {
        try {
            const { value, valueType } = evalConstantExpression(getProject(this), this.value);
            // Documents are constants by their numbers.
            return assets.getConstantIndex(valueType === 'json' ? assets.registerJSONValue(value) : value, valueType);
        } catch (error) {
            assets.reportError(this, (error as Error).message);
            return assets.getConstantIndex(null, 'null');
        }
    }

    static override classInfo: ClassInfo<ConstantActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        icon: 'material:push_pin',
        flowComponentId: COMPONENT_TYPE_CONSTANT_ACTION,
        properties: [makeExpressionProperty({ name: 'value', expressionIsConstant: true, propertyGridGroup: 'specific' }, 'string')],
        componentHeaderColor: '#C0C0C0',
        enabledInComponentPalette: isNotForLiteProjects
    });
}
registerClass('ConstantActionComponent', ConstantActionComponent);
