/*
 * Describes the table widget to the editor and prepares it for running flows. The class info holds
 * the properties, the defaults of a new table, its events, a hook that brings older JSON into the
 * present shape, and a check that warns about a table without a source of rows. Loading the module
 * registers both the class and an execution function. When a flow runs the widget, that function
 * makes sure that a state object hangs on the component; its members are optional, so code that
 * uses them has to cope with their absence.
 */
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type HostState, registerExecution } from '../../../pages/common/running/component-execution.ts';
import { executeWidget } from '../../../pages/common/widgets/widget-execution.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { forDashboards, VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import type { HistoryItemData } from '../figures/history-item-data.ts';
import { TabulatorOptions } from './table-options.ts';

/**
 * Keys that beforeLoadHook looks for at the top level of a table's JSON and puts under options.
 * The hook keeps each name as it is, so a name belongs here only if options uses the same one.
 */
const OLD_OPTIONS = ['layout', 'autoColumns', 'columns', 'pagination', 'headerVisible'];

/** A list of records, which the user can sort, filter and edit. */
export class TabulatorWidget extends Widget {
    /**
     * A declared field emits no code, so constructing the widget can't put undefined over a value
     * that the base class has assigned.
     */
    declare options: TabulatorOptions;
    declare configuration?: string;
    declare persistance?: string;

    static override classInfo: ClassInfo<TabulatorWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [
            makeDataPropertyInfo('data', {}, 'json'),
            {
                name: 'options',
                displayName: 'Basic options',
                type: PropertyType.Object,
                typeClass: TabulatorOptions,
                propertyGridGroup: 'specific',
                enumerable: false
            },
            makeExpressionProperty(
                {
                    name: 'configuration',
                    displayName: 'Advanced options',
                    propertyGridGroup: 'specific',
                    formText: 'A JSON value. [What it can hold](https://tabulator.info/docs/6.2/options)'
                },
                'json'
            ),
            makeExpressionProperty({ name: 'persistance', displayName: 'Persistent configuration', propertyGridGroup: 'specific' }, 'json')
        ],
        defaultValue: {
            left: 0,
            top: 0,
            width: 320,
            height: 320,
            options: {
                layout: 'fitColumns',
                headerVisible: true,
                movableColumns: true,
                pagination: false,
                selectableRows: 'false',
                dataTree: false,
                dataTreeStartExpanded: false,
                autoColumns: true,
                syncColumns: false,
                syncStructure: '',
                columns: []
            }
        } as object,
        icon: 'material:table_chart',
        showTreeCollapseIcon: 'never',
        widgetEvents: {
            ON_DATA_CHANGED: { code: 1, paramExpressionType: 'json' },
            ON_ROW_SELECTED: { code: 2, paramExpressionType: 'json' },
            ON_ROW_DESELECTED: { code: 3, paramExpressionType: 'json' }
        },
        // The options object has to exist before the loop writes into it. The loop comes second,
        // so an old value beats these defaults: { autoColumns: false } without options first gets
        // autoColumns true, then false. The test asks whether the key is there, not whether its
        // value is truthy, so an old false is carried over too. A table without options gets just
        // these three, not the longer list in defaultValue.
        beforeLoadHook: (_table, json) => {
            json.options ??= { headerVisible: true, movableColumns: true, autoColumns: true };
            for (const name of OLD_OPTIONS) if (name in json) json.options[name] = takeKey(json, name);
        },
        check: (table, messages) => {
            // The advanced options may bring rows too.
            if (!table.data && !table.configuration) messages.push(propertyNotSetMessage(table, 'data', MessageType.WARNING));
        }
    });
}
registerClass('TabulatorWidget', TabulatorWidget);

/** What flows can do with a table. Everything is absent until the table is shown. */
export class TabulatorExecutionState implements HostState {
    printWidget?: (options: Record<string, unknown>) => Promise<void>;
    getSheetData?: (lookup: string) => unknown;
    getInstrumentItemData?: () => HistoryItemData;
    download?: (type: string, fileName: string, options?: object, range?: string) => void;
    declare onDestroy?: () => void;
}

// The widget is executed on each run, but the state is made only when there is none. A new one
// each time would lose whatever had been put on the old one.
registerExecution(TabulatorWidget, context => {
    executeWidget(context);
    if (!context.getComponentExecutionState()) context.setComponentExecutionState(new TabulatorExecutionState());
});
