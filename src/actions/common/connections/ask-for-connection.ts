import type { Values } from '../../../base/common/validators.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { type GenericDialogField, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

interface ConnectionQuestion<Parameters> {
    fields: GenericDialogField[];
    values: Values;
    read(values: Values): Parameters;
    /** Connects once, and fails with what the user can act on. */
    tryOut(parameters: Parameters): Promise<void>;
}

/** Between two looks whether the user still waits, in milliseconds. */
const LOOK = 200;

/** Lets the user say how the connection of a variable is made, until it works. Nothing when he gives up. */
export async function askForConnection<Parameters>(variable: Variable, { fields, values, read, tryOut }: ConnectionQuestion<Parameters>): Promise<Parameters | undefined> {
    try {
        const result = await showGenericDialog(getProjectStore(variable), {
            dialogDefinition: { title: variable.description || variable.fullName, size: 'medium', fields },
            values,
            okButtonText: 'Connect',
            onOk: async ({ values: entered, onProgress }) => {
                const goesOn = () => onProgress('info', 'Connecting...');
                goesOn();
                // An address at which nobody answers is noticed late.
                let timer: ReturnType<typeof setInterval> | undefined;
                const aborted = new Promise<false>(resolve => (timer = setInterval(() => goesOn() || resolve(false), LOOK)));
                try {
                    return await Promise.race([tryOut(read(entered)).then(() => true), aborted]);
                } catch (error) {
                    onProgress('error', (error as Error).message);
                    return false;
                } finally {
                    clearInterval(timer);
                }
            }
        });
        return read(result.values);
    } catch (error) {
        if (error) throw error;
        return undefined;
    }
}
