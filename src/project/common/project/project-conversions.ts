import { pascalCase } from '../../../base/common/text.ts';
import { isJsonObject } from '../file/object-loader.ts';
import { takeKey } from '../file/take-key.ts';
import type { JsonObject } from '../model/class-info.ts';
import { convertStyleSheet } from './style-sheet-conversion.ts';

/**
 * Brings the JSON of older projects up to date before any part of it is read. Files name no version, so each step knows the old
 * shape by its keys; the steps build on each other. What has another shape than it should is left for the loader to refuse.
 */
export function convertOldProject(json: JsonObject): void {
    addLvglThemes(json);
    moveDataToVariables(json);
    turnEnumItemsIntoEnums(json);
    unwrapGui(json);
    splitPages(json);
    nestInheritingStyles(json);
    convertStyleSheet(json);
}

function addLvglThemes(json: JsonObject): void {
    if (json.settings?.general?.projectType !== 'lvgl') return;
    if (json.themesVersion === undefined) {
        json.themesVersion = 1;
        json.themes = [{ name: 'Default' }];
        json.colors = [];
    }
    delete json.styles;
    delete json.texts;
    json.lvglGroups ??= {};
    if (isJsonObject(json.lvglGroups)) json.lvglGroups.groups ??= [];
}

const recordsOf = (list: unknown): JsonObject[] => (Array.isArray(list) ? list.filter(isJsonObject) : []);

function moveDataToVariables(json: JsonObject): void {
    const oldest = takeKey(json, 'data');
    const globalVariables = takeKey(json, 'globalVariables');
    if (oldest || globalVariables) json.variables = { globalVariables: oldest || globalVariables, structures: [] };
}

function turnEnumItemsIntoEnums({ variables }: JsonObject): void {
    if (!isJsonObject(variables)) return;
    const enums: JsonObject[] = (variables.enums ??= []);
    for (const variable of recordsOf(variables.globalVariables)) {
        const text = takeKey(variable, 'enumItems');
        if (!text) continue;
        const items = parseItems(text);
        if (items) {
            const name = freeName(pascalCase(String(variable.name)), enums);
            enums.push({ name, members: items.map((item, value) => ({ name: item, value })) });
            variable.enum = name;
        } else variable.enum = text;
    }
}

function parseItems(text: string): unknown[] | undefined {
    try {
        const items: unknown = JSON.parse(text);
        return Array.isArray(items) ? items : undefined;
    } catch {
        return undefined;
    }
}

function freeName(wanted: string, taken: JsonObject[]): string {
    let name = wanted;
    for (let i = 0; taken.some(other => other.name === name); i++) name = wanted + i;
    return name;
}

function unwrapGui(json: JsonObject): void {
    if (!isJsonObject(json.gui)) return;
    // The project has an id of its own.
    const { objID: _objID, ...parts } = takeKey(json, 'gui');
    Object.assign(json, parts);
}

function splitPages(json: JsonObject): void {
    if (!Array.isArray(json.pages)) return;
    const pages: JsonObject[] = takeKey(json, 'pages');
    const isUserWidget = (page?: JsonObject) => page?.isUsedAsCustomWidget === true || page?.isUsedAsUserWidget === true;
    json.userPages = pages.filter(page => !isUserWidget(page));
    json.userWidgets = pages.filter(isUserWidget);
}

/** A style that names another as its origin becomes a child of that style. */
function nestInheritingStyles(json: JsonObject): void {
    if (!Array.isArray(json.styles) || !json.styles.every(isJsonObject)) return;
    const styles: JsonObject[] = json.styles;
    for (const style of styles) style.childStyles ||= [];
    json.styles = styles.filter(style => {
        const inheritFrom = takeKey(style, 'inheritFrom');
        if (!inheritFrom) return true;
        const origin = styles.find(({ name }) => name === inheritFrom);
        if (!origin || leadsTo(style, origin)) {
            style.useStyle = inheritFrom;
            return true;
        }
        origin.childStyles.push(style);
        return false;
    });
}

/** Whether the origin already stands inside the style: styles that name each other would vanish together. */
function leadsTo(style: JsonObject, origin: JsonObject): boolean {
    return style === origin || recordsOf(style.childStyles).some(child => leadsTo(child, origin));
}
