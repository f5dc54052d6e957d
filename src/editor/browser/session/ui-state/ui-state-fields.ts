/*
 * Describes the plain UI state values twice: as a type, and as a table that pairs each name with a
 * first value and a check. The table's mapped type ties the two together, so a field that is
 * missing from the table doesn't compile. The store sets its fields from the table, makes them
 * observable by the list of names, and runs the checks on stored values when it loads.
 */
import type { LogItemType } from '../../../../runtime/common/logs/log-items.ts';
import { type Check, isFlag, isNumber, isText } from '../../../../ui/browser/view-state.ts';

/** The plain values of the UI state, with what they are at first. Their names are the keys of the file. */
export interface UIStateFields {
    selectedBuildConfiguration: string;
    activeOutputSection: number;
    searchPattern: string;
    searchMatchCase: boolean;
    searchMatchWholeWord: boolean;
    replaceEnabled: boolean;
    replaceText: string;
    pageEditorFrontFace: boolean;
    pageRuntimeFrontFace: boolean;
    showComponentDescriptions: boolean;
    selectedLanguageID: string | undefined;
    selectedRevisionHash: string | undefined;
    logsPanelFilter: 'all' | LogItemType;
    selectedStylePropertyName: string;
    lvglPart: string;
    lvglState: string;
    lvglExpandedPropertiesGroup: readonly string[];
    expressionBuilderInstrumentId: string | undefined;
    showInactiveFlowsInDebugger: boolean;
    globalFlowZoom: boolean;
    flowZoom: number;
    implementationLanguage: 'C' | 'C++';
    /** The last path that was chosen for a property: where the next choice starts. */
    openDialogDefaultPath: string | undefined;
}

const isName: Check<string> = (value): value is string => isText(value) && value !== '';
/**
 * Both bounds are exclusive, so 0, negative numbers and NaN fail the comparisons.
 */
const isZoom: Check<number> = (value): value is number => isNumber(value) && value > 0.001 && value < 1000;
/**
 * The const type parameter keeps the literal texts: `isOneOf('C', 'C++')` checks for 'C' | 'C++'
 * and not for any string.
 */
const isOneOf =
    <const Text extends string>(...texts: Text[]): Check<Text> =>
    (value): value is Text =>
        texts.includes(value as Text);
/**
 * An empty list passes; one item that is no text fails the whole list.
 */
const areTexts: Check<string[]> = (value): value is string[] => Array.isArray(value) && value.every(isText);

/**
 * The check speaks only for values that are there. A field that is undefined at first gets
 * undefined back when the check fails.
 */
type Field<Value> = readonly [initial: Value, check: Check<NonNullable<Value>>];

export const UI_STATE_FIELDS: { readonly [Name in keyof UIStateFields]: Field<UIStateFields[Name]> } = {
    selectedBuildConfiguration: ['Default', isName],
    activeOutputSection: [0, isNumber],
    searchPattern: ['', isText],
    searchMatchCase: [false, isFlag],
    searchMatchWholeWord: [false, isFlag],
    replaceEnabled: [false, isFlag],
    replaceText: ['', isText],
    pageEditorFrontFace: [false, isFlag],
    pageRuntimeFrontFace: [false, isFlag],
    showComponentDescriptions: [true, isFlag],
    selectedLanguageID: [undefined, isName],
    selectedRevisionHash: [undefined, isName],
    logsPanelFilter: ['all', isOneOf('all', 'fatal', 'error', 'warning', 'info', 'debug', 'scpi')],
    selectedStylePropertyName: ['', isText],
    lvglPart: ['MAIN', isName],
    lvglState: ['DEFAULT', isName],
    lvglExpandedPropertiesGroup: [[], areTexts],
    expressionBuilderInstrumentId: [undefined, isName],
    showInactiveFlowsInDebugger: [true, isFlag],
    globalFlowZoom: [true, isFlag],
    flowZoom: [1, isZoom],
    implementationLanguage: ['C', isOneOf('C', 'C++')],
    openDialogDefaultPath: [undefined, isName]
};

export const uiStateFieldNames = Object.keys(UI_STATE_FIELDS) as (keyof UIStateFields)[];
