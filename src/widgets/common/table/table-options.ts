/*
 * Holds the settings of a table and turns them into the options object of the table component. The
 * columns come from one of three sources: the component finds them itself, the configured list is
 * used as it is, or a structure gives them and the list only adjusts them. The same two flags,
 * autoColumns and syncColumns, decide this in getColumns, in what the property grid disables and
 * in the check, so a change to one place concerns the others. Problems in the settings become
 * messages in the check, while the options object is built without what is wrong.
 */
import { propertyMessage, propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import type { Structure } from '../../../flow/common/variables/structure.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { findAsset } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getColumnDefinition, getColumnsFromStructure, mergeColumns, TabulatorColumn } from './table-columns.ts';

const LAYOUTS = ['fitData', 'fitColumns', 'fitDataFill', 'fitDataStretch', 'fitDataTable'];

const flag = <Name extends string>(name: Name) => ({ name, type: PropertyType.Boolean, checkboxStyleSwitch: true });

/** How a table looks and behaves, in the words of the table component. */
export class TabulatorOptions extends QelObject {
    declare layout: string;
    declare headerVisible?: boolean;
    declare movableColumns?: boolean;
    declare pagination?: boolean;
    /**
     * A text, because it can stand for a boolean, a number or the word highlight;
     * getSelectableRows tells them apart.
     */
    declare selectableRows?: string;
    declare dataTree?: boolean;
    declare dataTreeStartExpanded?: boolean;
    declare autoColumns?: boolean;
    declare syncColumns?: boolean;
    declare syncStructure?: string;
    declare columns: TabulatorColumn[];
    /**
     * Holds no data: the property is there to give the property grid a row with a component of its
     * own.
     */
    declare copyOptionsButton?: undefined;

    private get structure(): Structure | undefined {
        return findAsset(getProject(this), 'variables/structures', this.syncStructure);
    }

    /** Throws for a text that means nothing. */
    getSelectableRows(): boolean | number | 'highlight' | undefined {
        const text = this.selectableRows;
        if (!text) return undefined;
        if (text === 'true' || text === 'false') return text === 'true';
        if (text === 'highlight') return text;
        // Reads the number at the start of the text: '5' and '5 rows' both give 5, while 'many'
        // gives NaN and ends in the error.
        const count = parseInt(text, 10);
        if (Number.isNaN(count)) throw new Error('"Selectable rows" should be either empty, true, false, number or highlight');
        return count;
    }

    get tabulatorOptions(): Record<string, unknown> {
        const { layout, headerVisible, movableColumns, pagination, autoColumns, dataTree, dataTreeStartExpanded } = this;
        const columns = this.getColumns();
        const options = { layout, headerVisible, movableColumns, pagination, autoColumns, dataTree, dataTreeStartExpanded };
        // What isn't set is left to the component, which takes even "undefined" for a choice.
        const chosen = Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined));
        // An empty list of columns is still passed on; the key is left out only when getColumns
        // gives undefined.
        return { ...chosen, ...this.selectableRowsOption, ...(columns && { columns }) };
    }

    /**
     * A wrong text must not keep the table from being shown, so it counts as not set here. The
     * check reports it.
     */
    private get selectableRowsOption(): { selectableRows?: boolean | number | 'highlight' } {
        try {
            // Compared with undefined, because false and 0 are choices that have to reach the
            // component.
            const selectableRows = this.getSelectableRows();
            return selectableRows === undefined ? {} : { selectableRows };
        } catch {
            return {};
        }
    }

    private getColumns(): Record<string, unknown>[] | undefined {
        // Automatic columns come first: with them neither the list nor the structure is looked at,
        // even if syncColumns is set.
        if (this.autoColumns) return undefined;
        if (!this.syncColumns) return this.columns.map(getColumnDefinition);
        const { structure } = this;
        // Undefined when the structure isn't found. The configured columns are then not used in
        // its place.
        return structure && mergeColumns(getColumnsFromStructure(getProject(this), structure), this.columns).map(getColumnDefinition);
    }

    /** Replaces all columns by those of the structure, in one undo step. */
    buildColumns(structure: Structure): void {
        const store = getProjectStore(this);
        store.undoManager.inGroup(() => {
            // A copy is handed over, as the list itself changes when its objects are deleted.
            if (this.columns.length) store.deleteObjects([...this.columns]);
            for (const column of getColumnsFromStructure(getProject(this), structure)) store.addObject(this.columns, newObject(store, TabulatorColumn, column));
        });
    }

    static override classInfo: ClassInfo<TabulatorOptions> = makeClassInfo({
        properties: [
            { name: 'layout', type: PropertyType.Enum, enumItems: LAYOUTS.map(id => ({ id })), enumDisallowUndefined: true },
            flag('headerVisible'),
            flag('movableColumns'),
            flag('pagination'),
            { name: 'selectableRows', type: PropertyType.String },
            flag('dataTree'),
            flag('dataTreeStartExpanded'),
            flag('autoColumns'),
            { ...flag('syncColumns'), displayName: 'Sync columns with structure', disabled: ({ autoColumns }) => Boolean(autoColumns) },
            {
                name: 'syncStructure',
                displayName: 'Structure',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'variables/structures',
                // The structure matters only under the condition that getColumns reads it: columns
                // are synced and not automatic.
                disabled: ({ autoColumns, syncColumns }) => Boolean(autoColumns) || !syncColumns
            },
            { name: 'columns', type: PropertyType.Array, typeClass: TabulatorColumn, defaultValue: [], partOfNavigation: false, disabled: ({ autoColumns }) => Boolean(autoColumns) },
            { name: 'copyOptionsButton', type: PropertyType.Any, computed: true, skipSearch: true, propertyGridRowComponent: 'table-options' }
        ],
        check: (options, messages) => {
            try {
                // Called just for its error; the result isn't needed.
                options.getSelectableRows();
            } catch (error) {
                messages.push(propertyMessage(options, 'selectableRows', (error as Error).message));
            }
            // Without syncing, the structure isn't used, so a missing or outdated reference is no
            // problem.
            if (options.autoColumns || !options.syncColumns) return;
            // From the general to the particular: no reference, then one that leads nowhere, then
            // columns whose field the structure lacks. The last kind is reported on the column
            // itself, and columns without a field are passed over.
            const { syncStructure, structure } = options;
            if (!syncStructure) messages.push(propertyNotSetMessage(options, 'syncStructure'));
            else if (!structure) messages.push(propertyNotFoundMessage(options, 'syncStructure'));
            else
                for (const column of options.columns)
                    if (column.field && !structure.fieldsMap.has(column.field))
                        messages.push(propertyMessage(column, 'field', `Field "${column.field}" not found in the structure "${syncStructure}"`));
        }
    });
}
registerClass('TabulatorOptions', TabulatorOptions);
