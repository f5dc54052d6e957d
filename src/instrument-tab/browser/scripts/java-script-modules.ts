import { format } from '../../../base/common/units.ts';
import { validators } from '../../../base/common/validators.ts';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { DialogDefinition, FieldValues } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { dismiss, error, info, success, update, warn } from '../../../ui/browser/toast/toast.tsx';
import { ERROR, INFO, SUCCESS, WARNING } from '../../../ui/browser/toast/toasts.ts';
import { readViewText, writeViewState } from '../../../ui/browser/view-state.ts';
import type { JavaScriptSession } from './java-script-session.ts';
import type { ScriptConnection } from './script-connection.ts';

/** What users' scripts find under these names, in this order. Scripts everywhere rely on it: add, but change nothing. */
export const createJavaScriptModules = (session: JavaScriptSession, connection: ScriptConnection, instrument: InstrumentObject) => ({
    session,
    connection,
    instrument: {
        get properties() {
            return instrument.properties;
        }
    },
    notify: {
        info: session.lend(info),
        success: session.lend(success),
        warn: session.lend(warn),
        error: session.lend(error),
        update: session.lend(update),
        dismiss: session.lend(dismiss),
        INFO,
        SUCCESS,
        WARNING,
        ERROR
    },
    validators,
    input: session.lend(input),
    format,
    storage: createStorage(instrument)
});

/** Asks the user; completes with the values of the fields, or with none when he cancels. */
const input = (dialogDefinition: DialogDefinition, values: FieldValues = {}): Promise<Record<string, any> | undefined> =>
    showGenericDialog({ dialogDefinition, values }).then(
        result => result.values,
        error => {
            // A dialog that could not be drawn is the script's own fault.
            if (error !== undefined) throw error;
            return undefined;
        }
    );

/** What the scripts of an instrument remember in this window's storage. */
function createStorage(instrument: InstrumentObject) {
    const keyOf = (key: string) => instrument.viewStateKey(`scripts-storage/${key}`);
    return {
        getItem(key: string, defaultValue: unknown): unknown {
            try {
                return JSON.parse(readViewText(keyOf(key)) ?? '');
            } catch {
                return defaultValue;
            }
        },
        setItem: (key: string, value: unknown): void => writeViewState(keyOf(key), value)
    };
}
