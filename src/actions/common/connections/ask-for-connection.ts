import type { Values } from '../../../base/common/validators.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { type GenericDialogField, reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';

interface ConnectionQuestion<Parameters> {
    fields: GenericDialogField[];
    values: Values;
    read(values: Values): Parameters;
    /** Connects once, and fails with what the user can act on. */
    tryOut(parameters: Parameters): Promise<void>;
}

/** Lets the user say how the connection of a variable is made, until it works. Nothing when he gives up. */
export async function askForConnection<Parameters>(variable: Variable, { fields, values, read, tryOut }: ConnectionQuestion<Parameters>): Promise<Parameters | undefined> {
    try {
        const result = await showGenericDialog(getProjectStore(variable), {
            dialogDefinition: { title: variable.description || variable.fullName, fields },
            values,
            okButtonText: 'Connect',
            onOk: async ({ values: entered }) => {
                try {
                    await tryOut(read(entered));
                    return true;
                } catch (error) {
                    reportError((error as Error).message);
                    return false;
                }
            }
        });
        return read(result.values);
    } catch (error) {
        if (error) throw error;
        return undefined;
    }
}
