/*
 * Writes the C text for a project's actions: an enumeration of their numbers, the declarations and
 * definitions of their functions, and the table that holds these functions. All but the fixed
 * declaration of the table start from the list that findActions picks, so a change to its filter
 * reaches them together. Declarations and definitions name a function once, while the table keeps
 * an entry for each action, since an action is found there by its place.
 */
import type { Action } from '../../../pages/common/pages/action.ts';
import type { ListedAssets } from '../assets/listed-assets.ts';
import { indent, NamingConvention, TAB } from './code-text.ts';
import { Identifiers } from './identifiers.ts';
import { makeListEnum } from './resource-enums.ts';

/*
 * Actions that live in the device's own code: a function for each, which is found by its place in a table.
 */

function findActions({ project, lists, option }: ListedAssets): readonly Action[] {
    // With flows, the built files get a function just for native actions. Any other combination
    // takes the whole list.
    if (option !== 'buildFiles' || !project.projectTypeTraits.hasFlowSupport) return lists.actions;
    return lists.actions.filter(({ implementationType }) => implementationType === 'native');
}

function nameFunctions(assets: ListedAssets): { action: Action; name: string }[] {
    const identifiers = new Identifiers(assets);
    return findActions(assets).map(action => ({ action, name: identifiers.make('action_', action, NamingConvention.UnderscoreLowerCase) }));
}

/** Each function once, also when it stands in for a missing one. */
const listFunctions = (assets: ListedAssets) => {
    const functions = nameFunctions(assets);
    // The first of several equal names stays. For the names a, b, a this gives a and b, while the
    // table still lists all three.
    return functions.filter(({ name }, position) => functions.findIndex(other => other.name === name) === position);
};

export const buildActionsEnum = (assets: ListedAssets): string =>
    makeListEnum('ActionsEnum', 'ACTION_ID_', findActions(assets), new Identifiers(assets, ['ACTION_ID_NONE']));

export function buildActionsFuncsDecl(assets: ListedAssets): string {
    const parameters = assets.project.projectTypeTraits.isLVGL ? 'lv_event_t * e' : '';
    return listFunctions(assets)
        .map(({ name }) => `void ${name}(${parameters});`)
        .join('\n');
}

export const buildActionsFuncsDef = (assets: ListedAssets): string =>
    listFunctions(assets)
        .map(({ action, name }) => `void ${name}() {\n${action.implementation ? indent(TAB, action.implementation.trim()) : ''}\n}\n`)
        .join('\n');

export const buildActionsArrayDecl = (): string => 'extern ActionExecFunc g_actionExecFunctions[];';

/**
 * The leading 0 fills place 0, so the first action stands at 1: two actions a and b give { 0, a, b
 * }.
 */
export const buildActionsArrayDef = (assets: ListedAssets): string =>
    `ActionExecFunc g_actionExecFunctions[] = {\n${['0', ...nameFunctions(assets).map(({ name }) => name)].map(entry => TAB + entry).join(',\n')}\n};`;
