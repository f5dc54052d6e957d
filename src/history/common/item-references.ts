import type { ActivityLogRow } from './activity-log-store.ts';
import { readRecord } from './history-conditions.ts';

// A chart is made of other items of its history, which it names by their ids.

type ReferringRow = Pick<ActivityLogRow, 'type' | 'message'>;

interface Link {
    id: string;
}

/** The ids of the items that a row refers to, in their order. */
export function getReferencedItemIds(row: ReferringRow): string[] {
    return row.type === 'instrument/chart' ? readChart(row).waveformLinks.map(({ id }) => id) : [];
}

/** The message for a copy of the row, when the items that it refers to were copied before. Those that weren't drop out. */
export function remapReferencedItemIds(row: ReferringRow, newIds: ReadonlyMap<string, string>): string {
    if (row.type !== 'instrument/chart') return row.message;
    const chart = readChart(row);
    const waveformLinks = chart.waveformLinks.flatMap(link => (newIds.has(link.id) ? { ...link, id: newIds.get(link.id) } : []));
    return JSON.stringify({ ...chart, waveformLinks });
}

/** Old messages are the bare list of links. What isn't a chart's message refers to nothing. */
function readChart({ message }: ReferringRow): { waveformLinks: Link[] } {
    const chart = message.startsWith('[') ? readRecord(`{"waveformLinks":${message}}`) : readRecord(message);
    const links = Array.isArray(chart['waveformLinks']) ? chart['waveformLinks'] : [];
    return { ...chart, waveformLinks: links.filter(link => typeof link?.id === 'string') };
}
