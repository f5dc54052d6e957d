import { findAsset, findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getArrayElementTypeFromType, getStructTypeNameFromType, isArrayType } from '../../../flow/common/types/value-type-names.ts';
import type { Structure } from '../../../flow/common/variables/structure.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalPropertyWithType } from '../../../pages/common/drawing/property-values.ts';
import type { TabulatorWidget } from '../../common/table/tabulator.ts';

/** The records as the table component takes them: plain, so that it may change them, with dates as texts. Nothing for what is no list. */
export function getTableData(table: TabulatorWidget, flowContext: FlowContext): Record<string, unknown>[] | undefined {
    const value = evalPropertyWithType(flowContext, table, 'data')?.value;
    return Array.isArray(value) ? value.map(record => toPlain(record) as Record<string, unknown>) : undefined;
}

function toPlain(value: unknown): unknown {
    if (value instanceof Date) return Number.isNaN(value.getTime()) ? '' : value.toISOString();
    if (Array.isArray(value)) return value.map(toPlain);
    if (typeof value !== 'object' || value === null || ArrayBuffer.isView(value)) return value;
    return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, toPlain(field)]));
}

/** The structure of the records, where their list declares one. */
export function getRecordStructure(table: TabulatorWidget, flowContext: FlowContext): Structure | undefined {
    const project = getProject(table);
    const declared = findVariable(project, table.data)?.type;
    const type = [declared, evalPropertyWithType(flowContext, table, 'data')?.valueType].find(type => type && isArrayType(type));
    return type ? findAsset(project, 'variables/structures', getStructTypeNameFromType(getArrayElementTypeFromType(type))) : undefined;
}
