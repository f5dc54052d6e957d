/*
 * Writes the C++ declarations that connect generated code with a project's global variables.
 * Variables that aren't native get an enum of numbers for the flow engine. The rest get an enum,
 * function declarations and a table of function pointers, which all start from findNativeVariables
 * so that they speak of the same variables.
 */
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { ListedAssets } from '../assets/listed-assets.ts';
import { makeEnum, NamingConvention, TAB } from './code-text.ts';
import { Identifiers } from './identifiers.ts';
import { makeListEnum, withoutRepetitions } from './resource-enums.ts';

/*
 * Variables that the flow engine keeps are known to the device's code by numbers. The others live in that code: it offers a function
 * for each, which is found by its place in a table.
 */

export function buildFlowGlobalVariablesEnum(assets: ListedAssets): string {
    const identifiers = new Identifiers(assets);
    // The native ones are filtered out before positions are counted, so the numbers run from 0
    // without gaps.
    const entries = assets.lists.globalVariables
        .filter(({ native }) => !native)
        .map((variable, position) => `${identifiers.make('FLOW_GLOBAL_VARIABLE_', variable, NamingConvention.UnderscoreUpperCase)} = ${position}`);
    return makeEnum('FlowGlobalVariables', entries.length > 0 ? entries : ['FLOW_GLOBAL_VARIABLE_NONE']);
}

/**
 * Without flow support all global variables count as native. With it, a native variable without an
 * id is included only when files are built.
 */
function findNativeVariables({ project, lists, option }: ListedAssets): readonly Variable[] {
    if (!project.projectTypeTraits.hasFlowSupport) return lists.globalVariables;
    return lists.globalVariables.filter(({ native, id }) => native && (option === 'buildFiles' || id));
}

const nameFunctions = (assets: ListedAssets, variables: readonly (Variable | undefined)[]): string[] => {
    const identifiers = new Identifiers(assets, ['data_none']);
    // An object that occurs twice gets the same function name both times, because Identifiers
    // remembers it.
    return variables.flatMap(variable => (variable ? identifiers.make('data_', variable, NamingConvention.UnderscoreLowerCase) : []));
};

export const buildDataEnum = (assets: ListedAssets): string =>
    makeListEnum('DataEnum', 'DATA_ID_', findNativeVariables(assets), new Identifiers(assets, ['DATA_ID_NONE']));

/**
 * Repetitions are removed here so that no function is declared twice; the table below keeps them,
 * and such places point to the same function.
 */
export const buildDataFuncsDecl = (assets: ListedAssets, cursor: string): string =>
    ['data_none', ...nameFunctions(assets, withoutRepetitions(findNativeVariables(assets)))]
        .map(name => `void ${name}(DataOperationEnum operation, ${cursor}, Value &value);`)
        .join('\n');

export const buildDataArrayDecl = (cursor: string): string =>
    `typedef void (*DataOperationsFunction)(DataOperationEnum operation, ${cursor}, Value &value);\n\n` +
    'extern DataOperationsFunction g_dataOperationsFunctions[];';

/**
 * data_none comes first because DATA_ID_NONE is 0, which puts the first variable, number 1, at
 * index 1.
 */
export function buildDataArrayDef(assets: ListedAssets): string {
    const functions = nameFunctions(assets, findNativeVariables(assets)).map(name => TAB + name);
    return `DataOperationsFunction g_dataOperationsFunctions[] = {\n${TAB}data_none,\n${functions.join(',\n')}\n};`;
}
