/** What a widget gives to the instrument history: the type of the row, and its message. */
export interface HistoryItemData {
    itemType: 'instrument/plotly' | 'instrument/tabulator';
    message: Record<string, unknown>;
}
