/*
 * Defines a step that chooses the action to call while the flow runs. At build time it writes
 * where its parameters begin among the built inputs and outputs. At run time the registered
 * execution evaluates the name, looks up the flow index and starts the call, or throws an error if
 * either fails.
 */
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { registerExecution } from '../../../pages/common/running/component-execution.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { StepActionComponent } from '../step-action-component.ts';

/** Runs the user action whose name an expression gives. Custom inputs and outputs stand for its parameters, in their order. */
export class DynamicCallActionActionComponent extends StepActionComponent {
    declare action: string;

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        const [input] = this.customInputs;
        const [output] = this.customOutputs;
        writer.writeInt16(-1);
        // Position of the first custom input among the built ones: 1 if a single other input
        // precedes it. Without a custom input findIndex gives -1, which an unsigned byte can't
        // hold, so Math.max makes it 0. The output below follows the same rule.
        writer.writeUint8(Math.max(this.buildInputs.findIndex(({ name }) => name === input?.name), 0));
        writer.writeUint8(Math.max(this.buildOutputs.findIndex(({ name }) => name === output?.name), 0));
    }

    static override classInfo: ClassInfo<DynamicCallActionActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        icon: 'material:play_circle_outline',
        properties: [makeExpressionProperty({ name: 'action', propertyGridGroup: 'specific' }, 'string')],
        componentPaletteGroupName: 'Dashboard Specific',
        componentPaletteLabel: 'DynamicCallAction',
        componentHeaderColor: '#C7E9C0'
    });
}
registerClass('DynamicCallActionActionComponent', DynamicCallActionActionComponent);

registerExecution(DynamicCallActionActionComponent, context => {
    const name: unknown = context.evalProperty('action');
    // An expression can yield a value of another type, so this is tested before the lookup.
    if (typeof name !== 'string') return context.throwError('Invalid action name property');
    const flowIndex = context.findActionFlowIndex(name);
    // Compared with undefined because index 0 would fail a plain truth test.
    if (flowIndex === undefined) return context.throwError(`Invalid action name: ${name}`);
    context.executeCallAction(flowIndex);
});
