import { transaction } from '../../platform/common/database/transaction.ts';
import { closeTabOf } from '../../ui/browser/tabs/window-tabs.ts';
import { instrumentStore } from '../common/instrument-store.ts';

/** Moves instruments to the trash, in one step of undo, unless one of their tabs has changes that the user wants to keep. */
export async function deleteInstruments(
    instruments: readonly { readonly id: string }[],
    label = instruments.length > 1 ? 'Delete workbench items' : 'Delete workbench item'
): Promise<void> {
    for (const { id } of instruments) if (!(await closeTabOf(id))) return;
    await transaction(label, writer => instruments.forEach(({ id }) => writer.delete(instrumentStore, { id })));
}
