/*
 * Turns the state of a run into the tree of rows that the debugger shows: watched expressions,
 * global and local variables, and the inputs of the selected component. The contents of sections
 * and of values are given as functions, so they are worked out when a row is opened. A member of a
 * value usually becomes a row by the same steps as the value itself, which lets the tree go as
 * deep as the data does.
 */
import { stringCompare } from '../../base/common/text.ts';
import { evalExpressionGetValueType } from '../../flow/common/expression/expression.ts';
import { getProjectScope } from '../../flow/common/expression/project-scope.ts';
import type { ValueFieldDescription } from '../../flow/common/types/object-variable-types.ts';
import { getObjectVariableTypeFromType, getStructureFromType } from '../../flow/common/types/project-value-types.ts';
import { getValueLabel } from '../../flow/common/types/value-checks.ts';
import { getArrayElementTypeFromType, isArrayType } from '../../flow/common/types/value-type-names.ts';
import type { Component } from '../../pages/common/components/component.ts';
import { getInputDisplayName, SEQUENCE_INPUT } from '../../pages/common/components/connectors.ts';
import type { Project } from '../../project/common/project/project.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import type { FlowState } from './flow-state.ts';

/** One value as the debugger shows it. What is inside is worked out when it is asked for. */
export interface WatchRow {
    id: string;
    name: string;
    value?: string;
    type?: string;
    isError?: boolean;
    isSection?: boolean;
    /** Its place in the list of expressions. */
    expressionIndex?: number;
    /**
     * Absent for a row that has nothing to open.
     */
    children?: () => WatchRow[];
}

/** Further elements of a value aren't shown. */
const MAX_ELEMENTS = 1000;

export interface WatchSubject {
    project: Project;
    flowState: FlowState | undefined;
    /** What is selected in the flow. */
    component: Component | undefined;
    expressions: readonly string[];
    /** Global variables are read here while no flow is selected. */
    globals: { get(name: string): unknown };
    searchText: string;
}

/**
 * The search text is trimmed and lower-cased and may match anywhere in a name: ' Temp ' finds
 * `roomTemp`. Empty text lets every name pass, since each string includes ''.
 */
export function makeWatchRows(subject: WatchSubject): WatchRow[] {
    const { project, flowState, component, expressions, searchText } = subject;
    const pattern = searchText.trim().toLowerCase();
    const passes = (name: string) => name.toLowerCase().includes(pattern);
    const section = (id: string, name: string, children: () => WatchRow[]): WatchRow => ({ id, name, isSection: true, children });

    // Returns a function, so sorting, filtering and reading wait until the section is opened. The
    // list is copied first because `sort` works in place and would reorder the caller's own list.
    const variables = (id: string, list: readonly { name: string; fullName: string; type: string }[]) => () =>
        [...list]
            .sort((a, b) => stringCompare(a.fullName, b.fullName))
            .filter(({ fullName }) => passes(fullName))
            .map(variable => {
                const { fullName } = variable;
                const value = (flowState?.dataContext ?? subject.globals).get(fullName);
                return valueRow(project, id + fullName, fullName, value, getProjectScope(project).typeOf(variable));
            });

    const rows: WatchRow[] = [];
    if (expressions.length > 0) {
        // Indexes are taken before filtering, so `expressionIndex` points into the full list: with
        // ['a', 'speed'] and the search 'sp', the one row left has index 1.
        const shown = () => expressions.map((text, index) => ({ text, index })).filter(({ text }) => passes(text));
        rows.push(section('expressions', 'Expressions', () => shown().map(({ text, index }) => ({ ...expressionRow(subject, text), expressionIndex: index }))));
    }
    rows.push(section('global-variables', 'Global variables', variables('global-variables', project.allGlobalVariables)));
    const locals = flowState?.flow.userPropertiesAndLocalVariables ?? [];
    if (locals.length > 0) rows.push(section('local-variables', 'Local variables', variables('local-variables', locals)));
    const inputs = (flowState && component?.inputs.filter(({ name }) => name !== SEQUENCE_INPUT)) ?? [];
    if (inputs.some(({ name }) => passes(name))) {
        // There are inputs only when both flow state and component are set, which is what the two
        // `!` rest on.
        const state = flowState!.getComponentState(component!);
        const inputRow = ({ name, type }: { name: string; type: string }) => {
            const row = valueRow(project, `component-inputs${name}`, getInputDisplayName(component, name), state.getInputValue(name));
            return { ...row, type };
        };
        rows.push(section('component-inputs', 'Component inputs', () => inputs.map(inputRow)));
    }
    return rows;
}

function expressionRow({ project, flowState, component }: WatchSubject, text: string): WatchRow {
    const id = `expressions-${text}`;
    if (!flowState || !component) return { id, name: text, value: 'undefined', type: 'undefined' };
    try {
        const { value, valueType } = evalExpressionGetValueType(flowState, component, text);
        return valueRow(project, id, text, value, valueType);
    } catch (error) {
        // A failing expression becomes a row with its message, so that the other expressions are
        // still shown.
        return { id, name: text, value: (error as Error).message, type: '', isError: true };
    }
}

/**
 * Without a type the row shows that of the JavaScript value; null is handled apart because `typeof
 * null` is 'object'. An array of exactly 1000 elements is labelled '1000 or more elements', while
 * one of 999 gets its usual label.
 */
function valueRow(project: Project, id: string, name: string, value: unknown, type?: string): WatchRow {
    const children = findChildren(project, id, value, type);
    const shownType = type ?? (value === null ? 'null' : typeof value);
    // Engines tell of no more elements, so there may be others.
    const label = Array.isArray(value) && value.length === MAX_ELEMENTS ? `${MAX_ELEMENTS} or more elements` : getValueLabel(project, value, type ?? '');
    return { id, name, value: label, type: shownType, ...(children && { children }) };
}

/**
 * Undefined marks a leaf: a primitive, null or a date. Arrays are tested first, then object types,
 * then structures and plain objects. The recursion sits inside the returned functions, so an
 * object that refers to itself doesn't loop. Ids grow along the path: element 2 of a row with id
 * `a` is `a[2]`.
 */
function findChildren(project: Project, id: string, value: unknown, type: string | undefined): (() => WatchRow[]) | undefined {
    if (typeof value !== 'object' || value === null || value instanceof Date) return undefined;
    if (Array.isArray(value) || value instanceof Uint8Array) {
        const elementType = type && isArrayType(type) ? getArrayElementTypeFromType(type) : undefined;
        return () => Array.from(value.slice(0, MAX_ELEMENTS), (element, index) => valueRow(project, `${id}[${index}]`, `[${index}]`, element, elementType));
    }
    const objectType = type ? getObjectVariableTypeFromType(getProjectStore(project), type) : undefined;
    if (objectType) {
        // An object type may supply the object through `getValue`. If that gives nothing, the row
        // has no children.
        const object = objectType.getValue ? objectType.getValue(value) : value;
        return object ? () => describedRows(project, id, object, objectType.valueFieldDescriptions) : undefined;
    }
    const fields = type ? getStructureFromType(project, type)?.fieldsMap : undefined;
    const members = () => Object.entries(value).slice(0, MAX_ELEMENTS);
    // A member that the structure doesn't declare has no type here, and `valueRow` falls back to
    // the JavaScript one.
    const typeOf = (name: string) => {
        const field = fields?.get(name);
        return field && getProjectScope(project).typeOf(field);
    };
    return () => members().map(([name, member]) => valueRow(project, id + name, name, member, typeOf(name)));
}

/** The fields of an object of the application. */
function describedRows(project: Project, id: string, object: unknown, descriptions: readonly ValueFieldDescription[]): WatchRow[] {
    // A field's type is either a name, which makes a leaf, or a list of further descriptions,
    // which makes a row of type 'object' that opens by the same function on the field's value.
    return descriptions.map(({ name, valueType, getFieldValue }) => {
        const value = getFieldValue(object);
        if (typeof valueType === 'string') return { id: id + name, name, value: getValueLabel(project, value, valueType), type: valueType };
        return { id: id + name, name, value: getValueLabel(project, value, ''), type: 'object', children: () => describedRows(project, id + name, value, valueType) };
    });
}
