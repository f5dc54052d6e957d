import * as v from 'valibot';

const columns = <Schema extends v.GenericSchema>(schema: Schema) => v.object({ dwell: schema, voltage: schema, current: schema });
const listDataSchema = columns(v.array(v.number()));

/** The steps of an output: seconds, volts and amperes. A column that is shorter than others holds its last value. */
export type TableData = v.InferOutput<typeof listDataSchema>;

export type ListColumn = keyof TableData;

export const LIST_COLUMNS: readonly ListColumn[] = ['dwell', 'voltage', 'current'];

/** Which list goes where. Channels are counted from 0. */
export const listTransferSchema = v.variant('operation', [
    v.object({ operation: v.literal('get'), channelIndex: v.number() }),
    v.object({
        operation: v.literal('send'),
        channelIndex: v.number(),
        listName: v.string(),
        listData: listDataSchema,
        /** How many the instrument takes of each column. */
        digits: columns(v.number())
    })
]);

export type ListTransfer = v.InferOutput<typeof listTransferSchema>;

/** What was read or sent, and the row of the history that tells of it. */
export interface TransferredList {
    listData: TableData;
    logId: string;
}
