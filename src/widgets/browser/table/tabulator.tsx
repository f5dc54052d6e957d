import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { objectEqual } from '../../../base/common/objects.ts';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty, getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { getColumnDefinition, getColumnsFromStructure } from '../../common/table/table-columns.ts';
import { TabulatorWidget } from '../../common/table/tabulator.ts';
import { ShownTable } from './shown-table.ts';
import { isSpreadsheet } from './spreadsheet.ts';
import { getRecordStructure, getTableData } from './table-data.ts';
import './tabulator.css';

type Options = Record<string, unknown>;

/** All but the data. */
function getOptions(widget: TabulatorWidget, flowContext: FlowContext): Options {
    const options = widget.options.tabulatorOptions;
    const structure = options['autoColumns'] ? getRecordStructure(widget, flowContext) : undefined;
    const columns = structure && getColumnsFromStructure(getProject(widget), structure).map(getColumnDefinition);
    const configuration = getAnyValue(flowContext, widget, 'configuration', undefined);
    return { ...options, ...(columns && { autoColumns: false, columns }), ...(configuration as Options | undefined) };
}

const Table = observer(function Table({ component: widget, flowContext, width, height, children }: ComponentViewProps<TabulatorWidget>) {
    const element = useRef<HTMLDivElement>(null);
    const table = useRef<ShownTable | undefined>(undefined);
    const { flowState } = flowContext;
    const data = getTableData(widget, flowContext);
    const options = useSame(getOptions(widget, flowContext));
    const placeholder = widget.data ? 'No rows' : 'Set Data';
    const ownSettings = useRef<Options>({});
    const keptSettings = evalProperty(flowContext, widget, 'persistance') as Options | null | undefined;
    const settings = keptSettings ?? ownSettings.current;
    const widgetState = flowState?.getComponentState(widget);
    const state = widgetState?.executionState;
    const latest = useRef(data);
    latest.current = data;

    useEffect(() => {
        const shown = (table.current = new ShownTable(element.current!, { widget, flowContext, options, settings, placeholder, latest }));
        return () => shown.stop();
        // The states are read there.
    }, [widget, options, placeholder, settings, widgetState, state, flowState, flowContext]);

    useEffect(() => table.current?.show(data), [data]);

    // A new variable holds null, in which nothing could be remembered.
    const isNew = keptSettings === null;
    useEffect(() => {
        if (isNew) flowState?.assignProperty(flowContext, widget, 'persistance', ownSettings.current);
    }, [isNew, flowState, flowContext, widget]);

    const isInteractive = flowState !== undefined;
    return (
        <>
            <div
                className={classNames('Brivon_Tabulator', isInteractive && 'interactive', isSpreadsheet(options) && 'spreadsheet')}
                style={{ width, height }}
                data-takes-paste={isInteractive && options['clipboard'] ? '' : undefined}
            >
                <div ref={element} />
            </div>
            {children}
        </>
    );
});
registerView(TabulatorWidget, Table);

/** The same object for as long as it says the same. */
function useSame<T>(value: T): T {
    const kept = useRef(value);
    if (!objectEqual(kept.current, value)) kept.current = value;
    return kept.current;
}
