import { ActionComponent } from '../../pages/common/components/action-component.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../pages/common/components/connectors.ts';

/** A step that is entered at "@seqin" and left at "@seqout". */
export abstract class StepActionComponent extends ActionComponent {
    override getInputs(): ComponentInput[] {
        return [sequenceInput, ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [sequenceOutput, ...super.getOutputs()];
    }
}

/** One to which a line must lead. */
export abstract class ReachedStepActionComponent extends StepActionComponent {
    override getInputs(): ComponentInput[] {
        const [input, ...others] = super.getInputs();
        return [{ ...input!, isOptionalInput: false }, ...others];
    }
}
