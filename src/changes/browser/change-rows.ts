import { getLabel } from '../../project/common/model/labels.ts';
import { isObjectList } from '../../project/common/model/object-list.ts';
import { getObjectPropertyDisplayName } from '../../project/common/model/property-flags.ts';
import { QelObject } from '../../project/common/model/qel-object.ts';
import {
    type ArrayChanges,
    ArrayElementAdded,
    ArrayElementRemoved,
    ArrayElementUpdated,
    ArrayPropertyChange,
    ArrayPropertyValueUpdated,
    type ObjectChanges,
    type ObjectPropertyChange,
    ObjectPropertyValueUpdated,
    type ProjectChange
} from '../common/change-records.ts';

/** One line of the tree of changes. */
export interface ChangeRow {
    /** Names the same place in another comparison too. */
    key: string;
    /** 0 for the parts of the project. */
    level: number;
    change: ObjectPropertyChange | ArrayPropertyChange;
    hasChildren: boolean;
}

/** The rows of all changes, in the order in which they are read. */
export function findRows(changes: ObjectChanges): readonly ChangeRow[] {
    const rows: ChangeRow[] = [];
    addRows(rows, changes, '', 0);
    return rows;
}

function addRows(rows: ChangeRow[], { changes }: ObjectChanges, owner: string, level: number): void {
    for (const change of changes) {
        const key = `${owner}/${change.propertyInfo.name}`;
        const inner = change instanceof ObjectPropertyValueUpdated ? change.objectChanges : undefined;
        const elements = change instanceof ArrayPropertyValueUpdated ? change.arrayChanges : undefined;
        rows.push({ key, level, change, hasChildren: Boolean(inner ?? elements?.changes.length) });
        if (inner) addRows(rows, inner, key, level + 1);
        if (elements) addElementRows(rows, elements, key, level + 1);
    }
}

const ORDER = [ArrayElementAdded, ArrayElementRemoved, ArrayElementUpdated];

function addElementRows(rows: ChangeRow[], { changes }: ArrayChanges, owner: string, level: number): void {
    for (const kind of ORDER)
        for (const change of changes) {
            if (!(change instanceof kind)) continue;
            const key = `${owner}/${(change.elementAfter ?? change.elementBefore!).objID}`;
            const inner = change instanceof ArrayElementUpdated ? change.objectChanges : undefined;
            rows.push({ key, level, change, hasChildren: inner !== undefined });
            if (inner) addRows(rows, inner, key, level + 1);
        }
}

export interface RowText {
    name?: string;
    /** What has gone, and what has come. */
    before?: string;
    after?: string;
}

/** What a row says. */
export function getRowText(change: ProjectChange): RowText {
    if (change instanceof ArrayElementAdded) return { after: getLabel(change.elementAfter!) };
    if (change instanceof ArrayElementRemoved) return { before: getLabel(change.elementBefore!) };
    if (change instanceof ArrayPropertyChange) return { name: getLabel(change.elementAfter!) };
    const { objectAfter, propertyInfo, valueBefore, valueAfter } = change as ObjectPropertyChange;
    const describe = (value: unknown, other: unknown) => textOf(propertyInfo.valueFrom ? otherThan(other, value) : value);
    const [before, after] = [describe(valueBefore, valueAfter), describe(valueAfter, valueBefore)];
    const name = getObjectPropertyDisplayName(objectAfter, propertyInfo);
    const isReordered = change instanceof ArrayPropertyValueUpdated && change.arrayChanges.shuffled && !change.arrayChanges.changes.length;
    if (change instanceof ArrayPropertyValueUpdated || change instanceof ObjectPropertyValueUpdated) return { name: isReordered ? `${name} (reordered)` : name };
    return { name, ...(before !== undefined && { before }), ...(after !== undefined && { after }) };
}

/** Of two lists of one length only what differs: rows have no place for the colours of a theme, a value for each colour of the project. */
function otherThan(other: unknown, value: unknown): unknown {
    if (!Array.isArray(value) || !Array.isArray(other) || value.length !== other.length) return value;
    return value.filter((element, index) => JSON.stringify(element) !== JSON.stringify(other[index]));
}

/** Objects, and lists that hold any, have no text. */
function textOf(value: unknown): string | undefined {
    if (value instanceof QelObject || (isObjectList(value) && value.length > 0)) return undefined;
    return JSON.stringify(value);
}
