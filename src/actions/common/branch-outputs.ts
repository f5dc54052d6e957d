import { type ComponentOutput, sequenceOutput } from '../../pages/common/components/connectors.ts';
import { outputIsOptionalIfAtLeastOneOutputExists } from '../../pages/common/components/optional-outputs.ts';

/** The outputs of a component that decides between two ways, by the names under which they are shown. */
export function branchOutputs(yes: string, no: string): ComponentOutput[] {
    const branch = (name: string, displayName: string): ComponentOutput => ({
        name,
        displayName,
        type: 'boolean',
        isSequenceOutput: true,
        isOptionalOutput: outputIsOptionalIfAtLeastOneOutputExists
    });
    return [sequenceOutput, branch('True', yes), branch('False', no)];
}
