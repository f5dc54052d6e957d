import { objectEqual } from '../../../base/common/objects.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { loadTabulator, type TableCell, type TableRow, type Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { success } from '../../../ui/browser/toast/toast.tsx';
import type { TabulatorExecutionState, TabulatorWidget } from '../../common/table/tabulator.ts';
import { takeClipboardEvents } from './clipboard-events.ts';
import { printTable } from './print-table.ts';
import { rememberIn } from './remember-arrangement.ts';
import { RowWriter } from './row-writer.ts';
import { getSheetOptions, isSpreadsheet, keepSheets, makeWritable } from './spreadsheet.ts';
import { getTableData } from './table-data.ts';

type Options = Record<string, unknown>;
type Rows = ReturnType<typeof getTableData>;

/** How long an edit stands before the table shows the flow's rows again, in milliseconds: mostly they have taken it over by then. */
const TIME_TO_ANSWER = 100;

interface ShownTableOptions {
    widget: TabulatorWidget;
    flowContext: FlowContext;
    /** All but the data. */
    options: Options;
    /** Where it is kept how the user has arranged the table. */
    settings: Options;
    /** Stands where there are no rows. */
    placeholder: string;
    /** The newest rows of the flow. */
    latest: { current: Rows };
}

/** The library's table in an element, until it is stopped. Other options need another one. */
export class ShownTable {
    private table: Tabulator | undefined;
    private writer: RowWriter | undefined;
    private isWanted = true;
    private releaseClipboard: (() => void) | undefined;
    /** A scroll bar that comes or goes changes the room for columns, which the library doesn't notice. */
    private readonly observer = new ResizeObserver(() => this.table!.redraw(false));
    private readonly isSheet: boolean;
    private readonly widgetState;

    constructor(
        private readonly element: HTMLElement,
        private readonly given: ShownTableOptions
    ) {
        const { widget, flowContext, options } = given;
        this.isSheet = isSpreadsheet(options);
        this.widgetState = flowContext.flowState?.getComponentState(widget);
        this.make().catch(showFailure);
    }

    show(rows: Rows): void {
        this.writer?.show(rows);
    }

    stop(): void {
        this.isWanted = false;
        this.observer.disconnect();
        this.releaseClipboard?.();
        if (this.table) this.keepSheets(this.table);
        this.writer?.stop();
        this.writer = undefined;
        this.table?.destroy();
    }

    private async make(): Promise<void> {
        const Tabulator = await loadTabulator();
        if (!this.isWanted) return;
        const { flowContext, options, settings, placeholder, latest } = this.given;
        const first = latest.current;
        const memory = flowContext.flowState && rememberIn(settings);
        const defaults = { height: '100%', printRowRange: 'active', placeholder, ...memory?.defaults };
        const content = this.getContent();
        const table = (this.table = new Tabulator(this.element, { ...defaults, ...(this.isSheet ? makeWritable(content) : content), ...memory?.options }));
        memory?.follow(table);
        table.on('tableBuilt', () => {
            if (!this.isWanted) return;
            measureInPage(table);
            if (flowContext.flowState) this.observer.observe(table.rowManager.element);
            if (this.isSheet) return;
            this.writer = new RowWriter(table, first, () => memory?.sort(table));
            this.writer.show(latest.current);
        });
        if (!flowContext.flowState) return;
        if (options['clipboard']) this.releaseClipboard = takeClipboardEvents(this.element);
        this.forwardEvents(table);
        table.on('cellEdited', cell => this.followEdit(cell));
        this.offerToActions(table);
    }

    /** The options and the rows. The library keeps what it is given, and writes into it. */
    private getContent(): Options {
        const { options, latest } = this.given;
        return this.isSheet ? getSheetOptions(this.widgetState, options) : { data: structuredClone(latest.current), ...structuredClone(options) };
    }

    private keepSheets(table: Tabulator): void {
        if (this.isSheet && this.widgetState) keepSheets(this.widgetState, table, this.given.options);
    }

    /** The flow may have set other rows since the table was drawn. */
    private readRows(): Rows {
        return getTableData(this.given.widget, this.given.flowContext);
    }

    private followEdit(cell: TableCell): void {
        const { latest } = this.given;
        const rows = this.readRows();
        if (!objectEqual(rows, latest.current)) this.writer?.show((latest.current = rows));
        this.writer?.followEdit(cell);
        // A flow that is told of an edit may refuse it by doing nothing.
        if (this.isToldOf('ON_DATA_CHANGED')) setTimeout(() => this.writer?.show(latest.current), TIME_TO_ANSWER);
    }

    /** What actions of the flow do with the table. */
    private offerToActions(table: Tabulator): void {
        const state = this.widgetState?.executionState as TabulatorExecutionState | undefined;
        if (!state) return;
        state.printWidget = printOptions => printTable(table, printOptions);
        state.getSheetData = lookup => table.getSheetData(lookup);
        state.download = (type, fileName, ...rest) => {
            table.download(type, fileName, ...rest);
            success(`${fileName ? `"${fileName}"` : 'The table'} is in your folder for downloads`, { matter: 'table-download' });
        };
        state.getInstrumentItemData = () => {
            this.keepSheets(table);
            this.given.latest.current = this.readRows();
            return { itemType: 'instrument/tabulator', message: { options: this.getContent() } };
        };
    }

    private isToldOf(event: string): boolean {
        return this.given.widget.eventHandlers.some(({ eventName }) => eventName === event);
    }

    private forwardEvents(table: Tabulator): void {
        const { widget, flowContext } = this.given;
        const forward = (source: string, event: string, makeValue: (told: any) => unknown) => {
            // The library prepares much for whoever listens.
            if (!this.isToldOf(event)) return;
            table.on(source, told => {
                if (!this.writer?.isWriting && flowContext.flowState?.isRunning) flowContext.flowState.executeWidgetAction(flowContext, widget, event, makeValue(told), 'json');
            });
        };
        const placeOf = (row: TableRow) => ({ index: table.getRows().indexOf(row), position: row.getPosition() });
        forward('dataChanged', 'ON_DATA_CHANGED', data => structuredClone(this.writer?.rows ?? data));
        forward('rowSelected', 'ON_ROW_SELECTED', placeOf);
        forward('rowDeselected', 'ON_ROW_DESELECTED', placeOf);
    }
}

/** The library takes the width of rows and the height of titles from the screen, where a canvas may be smaller or larger than the page. */
function measureInPage(table: Tabulator): void {
    for (const { element } of [table.columnManager, table.rowManager])
        element.getBoundingClientRect = () => {
            const { x, y } = Element.prototype.getBoundingClientRect.call(element);
            return new DOMRect(x, y, element.offsetWidth, element.scrollHeight);
        };
    table.redraw(true);
}
