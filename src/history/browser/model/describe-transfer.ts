/*
 * Builds the progress line of an instrument transfer from the item's type and message, or answers
 * undefined.
 */
import { formatTransferSpeed } from '../../../base/common/sizes.ts';
import type { HistoryItem } from './history-item.ts';

/** How far a file is that is just being transferred; nothing for any other item. */
export function describeTransfer({ type, messageObject }: HistoryItem): string | undefined {
    // Only the start is matched, so "instrument/file-upload" passes too.
    if (!/^instrument\/(file|plotter)/.test(type)) return undefined;
    const { dataLength = 0, expectedDataLength, transferSpeed = 0, state } = messageObject;
    // An expected length of 0 also ends here, which keeps the division below from dividing by
    // zero.
    if (!expectedDataLength || state !== 'progress') return undefined;
    // Rounded down: 999 of 1000 gives 99%, not 100%.
    const percent = Math.floor((100 * dataLength) / expectedDataLength);
    return `${describeDirection(type)} ${percent}% (${dataLength} of ${expectedDataLength}) ${formatTransferSpeed(transferSpeed)}`;
}

function describeDirection(type: string): string {
    if (type === 'instrument/file-upload') return 'Sending file ...';
    if (type === 'instrument/file-download') return 'Receiving file ...';
    return type === 'instrument/plotter' ? 'Waiting for data ...' : 'Attaching file ...';
}
