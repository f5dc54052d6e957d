import type { JsonObject } from '../../../project/common/model/class-info.ts';

const TYPES_OF_VALUES = new Map([
    ['number', 'float'],
    ['boolean', 'boolean'],
    ['string', 'string']
]);

/** Brings the JSON of an older page or user action up to date. */
export function convertOldFlow(json: JsonObject): void {
    json.localVariables ??= [];
    json.userProperties ??= [];
    json.componentGroups ??= [];
    for (const component of json.components ?? []) if (component?.type === 'DeclareVariableActionComponent') turnIntoSetVariable(component, json);
    reportDuplicateLines(json.connectionLines ?? []);
}

/** Variables of flows were once declared by a component. */
function turnIntoSetVariable(component: JsonObject, { localVariables }: JsonObject): void {
    component.type = 'SetVariableActionComponent';
    const { variable: name, value } = component;
    if (!localVariables.some((variable: JsonObject) => variable.name === name)) localVariables.push({ name, type: typeOfJson(value) });
}

function typeOfJson(text: unknown): string | undefined {
    try {
        return TYPES_OF_VALUES.get(typeof JSON.parse(String(text)));
    } catch {
        return undefined;
    }
}

/** Most components have one line at most, whose ends need no text to be compared. */
function reportDuplicateLines(lines: JsonObject[]): void {
    const firstLines = new Map<unknown, JsonObject>();
    const seen = new Set<string>();
    for (const line of lines) {
        const first = firstLines.get(line.source);
        if (!first) firstLines.set(line.source, line);
        else if (seen.add(endsOf(first)).has(endsOf(line))) console.log('duplicate', line);
        else seen.add(endsOf(line));
    }
}

const endsOf = ({ source, output, target, input }: JsonObject) => `${source}\n${output}\n${target}\n${input}`;
