import { transaction } from '../../platform/common/database/transaction.ts';
import { instrumentStore } from '../common/instrument-store.ts';

/** Moves instruments to the trash, in one step of undo. */
export function deleteInstruments(
    instruments: readonly { readonly id: string }[],
    label = instruments.length > 1 ? 'Delete workbench items' : 'Delete workbench item'
): Promise<void> {
    return transaction(label, writer => instruments.forEach(({ id }) => writer.delete(instrumentStore, { id })));
}
