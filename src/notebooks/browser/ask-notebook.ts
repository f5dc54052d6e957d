import { validators, type Values } from '../../base/common/validators.ts';
import type { DialogField } from '../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import type { Notebook } from '../common/notebook-stores.ts';
import { listNotebooks, notebooks } from './notebooks.ts';

/** A notebook that is here, but for the one that is being renamed, has the name. */
export const isNameTaken = (name: string, renamed?: Notebook): boolean => [...notebooks.values()].some(notebook => notebook.id !== renamed?.id && notebook.name === name);

interface NameQuestion {
    label?: string;
    okButtonText: string;
    renamed?: Notebook;
}

/** Asks for a name that no other notebook has. Answers nothing when the user gives none. */
export async function askNotebookName({ label = 'Notebook name', okButtonText, renamed }: NameQuestion): Promise<string | undefined> {
    const isUnique = ({ name }: Values) => (isNameTaken(String(name).trim(), renamed) ? 'Notebook with the same name already exists' : null);
    const field: DialogField = { name: 'name', displayName: label, type: 'string', validators: [validators.required, isUnique] };
    const answer = await ask({ dialogDefinition: { fields: [field] }, values: { name: renamed?.name ?? '' }, okButtonText });
    return answer && String(answer['name']).trim();
}

/** Lets the user choose one of the notebooks. */
export async function askNotebook(): Promise<string | undefined> {
    const enumItems = listNotebooks().map(({ id, name }) => ({ id, label: name }));
    const field: DialogField = { name: 'id', displayName: 'Notebook', type: 'enum', enumItems };
    const answer = await ask({ dialogDefinition: { fields: [field] }, values: { id: enumItems[0]?.id }, okButtonText: 'Export' });
    return answer?.['id'];
}

const ask = (question: Parameters<typeof showGenericDialog>[0]): Promise<Record<string, any> | undefined> =>
    showGenericDialog(question).then(
        ({ values }) => values,
        reason => {
            // Whoever cancels gives no reason.
            if (reason !== undefined) throw reason;
            return undefined;
        }
    );
