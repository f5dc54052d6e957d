import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { makeEnum, NamingConvention, TAB } from './code-text.ts';
import { Identifiers } from './identifiers.ts';
import { makeListEnum, withoutRepetitions } from './resource-enums.ts';

/*
 * Variables that the flow engine keeps are known to the device's code by numbers. The others live in that code: it offers a function
 * for each, which is found by its place in a table.
 */

export function buildFlowGlobalVariablesEnum(assets: Assets): string {
    const identifiers = new Identifiers(assets);
    const entries = assets.lists.globalVariables
        .filter(({ native }) => !native)
        .map((variable, position) => `${identifiers.make('FLOW_GLOBAL_VARIABLE_', variable, NamingConvention.UnderscoreUpperCase)} = ${position}`);
    return makeEnum('FlowGlobalVariables', entries.length > 0 ? entries : ['FLOW_GLOBAL_VARIABLE_NONE']);
}

function findNativeVariables({ project, lists, option }: Assets): readonly Variable[] {
    if (!project.projectTypeTraits.hasFlowSupport) return lists.globalVariables;
    return lists.globalVariables.filter(({ native, id }) => native && (option === 'buildFiles' || id));
}

const nameFunctions = (assets: Assets, variables: readonly (Variable | undefined)[]): string[] => {
    const identifiers = new Identifiers(assets, ['data_none']);
    return variables.flatMap(variable => (variable ? identifiers.make('data_', variable, NamingConvention.UnderscoreLowerCase) : []));
};

export const buildDataEnum = (assets: Assets): string =>
    makeListEnum('DataEnum', 'DATA_ID_', findNativeVariables(assets), new Identifiers(assets, ['DATA_ID_NONE']));

export const buildDataFuncsDecl = (assets: Assets): string =>
    ['data_none', ...nameFunctions(assets, withoutRepetitions(findNativeVariables(assets)))]
        .map(name => `void ${name}(DataOperationEnum operation, const WidgetCursor &cursor, Value &value);`)
        .join('\n');

export const buildDataArrayDecl = (): string =>
    'typedef void (*DataOperationsFunction)(DataOperationEnum operation, const WidgetCursor &widgetCursor, Value &value);\n\n' +
    'extern DataOperationsFunction g_dataOperationsFunctions[];';

export function buildDataArrayDef(assets: Assets): string {
    const functions = nameFunctions(assets, findNativeVariables(assets)).map(name => TAB + name);
    return `DataOperationsFunction g_dataOperationsFunctions[] = {\n${TAB}data_none,\n${functions.join(',\n')}\n};`;
}
