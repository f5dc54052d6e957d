/*
 * Turns themes or colours into clipboard text and adds them to a project when they are pasted.
 * Both copy functions build one plain record, in which each theme's values line up by position
 * with colorNames, and write() wraps it in an object whose class carries the paste hook. Values
 * are matched by name and position, not by object id. paste() first creates what is lacking, then
 * the pasted items, and only then writes values, because a theme takes values only for colours
 * that the project already has.
 */
import { objectToClipboardData } from '../../../project/common/clipboard/clipboard-data.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { findClass, registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject, type QelObjectClass } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Color, Theme } from './theme.ts';

/* Themes and colours lie on the clipboard with their values: a theme with those of all colours, a colour with those in all themes. */

interface CopiedColors {
    kind: 'themes' | 'colors';
    themes: { name: string; colors: string[] }[];
    /** In the order of each theme's values. */
    colorNames: string[];
}

export class ThemeColorsClipboardData extends QelObject {
    declare data: CopiedColors;

    static override classInfo: ClassInfo<ThemeColorsClipboardData> = makeClassInfo({
        properties: [{ name: 'data', type: PropertyType.Any }],
        isEnvelope: true,
        isPastedInto: target => target instanceof Project,
        pasteItemHook: (target, { serializedData }) => paste(getProject(target), (serializedData.object as ThemeColorsClipboardData).data)
    });
}
registerClass('ThemeColorsClipboardData', ThemeColorsClipboardData);

function write(object: QelObject, data: CopiedColors): string {
    const store = getProjectStore(object);
    return objectToClipboardData(store, newObject(store, ThemeColorsClipboardData, { data }));
}

/**
 * Needs at least one theme, as the first one leads to the project and its store. The names are
 * those of all project colours in their order, which the colors getter of Theme uses too, so names
 * and values match by index.
 */
export function copyThemes(themes: readonly Theme[]): string {
    const colorNames = getProject(themes[0]!).colors.map(({ name }) => name);
    return write(themes[0]!, { kind: 'themes', themes: themes.map(({ name, colors }) => ({ name, colors })), colorNames });
}

export function copyColors(colors: readonly Color[]): string {
    const project = getProject(colors[0]!);
    const valuesIn = (theme: Theme) => colors.map(color => project.getThemeColor(theme.objID, color.objID));
    const themes = project.themes.map(theme => ({ name: theme.name, colors: valuesIn(theme) }));
    return write(colors[0]!, { kind: 'colors', themes, colorNames: colors.map(({ name }) => name) });
}

/** In one undo step. What the project lacks of the other kind is added too. */
function paste(project: Project, { kind, themes, colorNames }: CopiedColors): QelObject[] {
    const store = getProjectStore(project);
    const addNew = <T extends QelObject & { name: string }>(list: T[], className: string, names: readonly string[]) =>
        store.addObjects(list, names.map(name => newObject(store, findClass(className) as QelObjectClass<QelObject & { name: string }>, { name }) as T));
    const addMissing = <T extends QelObject & { name: string }>(list: T[], className: string, names: readonly string[]) => {
        const present = new Set(list.map(({ name }) => name));
        addNew(list, className, names.filter(name => !present.has(name)));
    };
    // Writes a value for each project colour, so valueOf has to answer for those that aren't
    // pasted too; where it answers undefined, the colour becomes black.
    const setColors = (theme: Theme, valueOf: (color: Color, index: number) => string | undefined) =>
        store.updateObject<Theme>(theme, { colors: project.colors.map((color, index) => valueOf(color, index) ?? '#000000') });
    return store.undoManager.inGroup(() => {
        if (kind === 'themes') {
            addMissing(project.colors, 'Color', colorNames);
            // With project colours A and B and pasted names B and C, C has been added by now. B
            // maps to 0 and C to 1; A has no place, reads index -1, which is undefined, and turns
            // black in the new theme.
            const places = new Map(colorNames.map((name, place) => [name, place]));
            const added = addNew(project.themes, 'Theme', themes.map(({ name }) => name));
            added.forEach((theme, index) => setColors(theme, ({ name }) => themes[index]!.colors[places.get(name) ?? -1]));
            return added;
        }
        addMissing(project.themes, 'Theme', themes.map(({ name }) => name));
        const added = addNew(project.colors, 'Color', colorNames);
        // The key is the new object, not its name, so an existing colour of the same name keeps
        // its value.
        const places = new Map(added.map((color, place) => [color, place]));
        for (const { name, colors } of themes) {
            const theme = project.themes.find(theme => theme.name === name)!;
            // Read after the new colours were added, so its indexes are those that setColors
            // counts. Themes that the clipboard doesn't name get no values here.
            const before = theme.colors;
            setColors(theme, (color, index) => (places.has(color) ? colors[places.get(color)!] : before[index]));
        }
        return added;
    });
}
