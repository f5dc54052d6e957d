/*
 * Defines the colours and themes of a project and registers their classes, with the checks of
 * their names, their copying and the dialogs for new ones. A theme holds no values itself: its
 * colors property reads and writes values in the project, keyed by the ids of theme and colour,
 * and presents them as a list in the order of the project's colours. Loading passes the list from
 * the file through the same setter, so the project's colours must be there by then, or the values
 * are dropped.
 */
import { type ImmediateValidator, validators } from '../../../base/common/validators.ts';
import { getSerializationProject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { getName, NamingConvention } from '../../../project/common/project/asset-names.ts';
import { newItemWithName } from '../../../project/common/project/new-item.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { uniqueValue } from '../../../project/common/project/unique-value.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { copyColors, copyThemes } from './theme-clipboard.ts';

declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        colors: Color;
        themes: Theme;
    }
}

const colorId = (name: string): string => getName('COLOR_ID_', name, NamingConvention.UnderscoreUpperCase);

/**
 * Compares identifiers, not raw names, so other spellings that give the same identifier are
 * refused too. Outside LVGL projects getThemedColor answers 'transparent' with a fixed value
 * before it looks at project colours.
 */
const isNotReserved: ImmediateValidator = ({ name }) => (colorId(name) === colorId('transparent') ? 'Name "transparent" is reserved.' : null);

/** A colour that a project names. Each theme gives it a value. */
export class Color extends QelObject {
    declare colorId?: string;
    declare id?: number;
    declare name: string;

    static override classInfo: ClassInfo<Color> = makeClassInfo({
        icon: 'svg:palette',
        properties: [
            { name: 'colorId', type: PropertyType.String, unique: true, hideInPropertyGrid: true },
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, hideInPropertyGrid: true },
            {
                name: 'name',
                type: PropertyType.String,
                unique: true,
                displayName: 'Color name',
                // The reserved name is tested first; the search for duplicates runs only when that
                // test gives null.
                uniqueValidator: (color, list, propertyInfo) => (values, fieldName) => isNotReserved(values, fieldName) ?? uniqueValue(color, list, propertyInfo)(values, fieldName)
            }
        ],
        label: ({ name }) => name,
        check: (color, messages) => checkAssetId(getProjectStore(color), 'colors', color, messages, 0, 1000),
        objectsToClipboardData: copyColors,
        extendContextMenu: (color, _context, _objects, menuItems, isEditable) => {
            if (!isEditable) return;
            // Both calls put their item in front, so the separator goes in first and ends up below
            // the new entry. An empty menu gets none.
            if (menuItems.length) menuItems.unshift('separator');
            menuItems.unshift({ text: 'Copy to other themes', onClick: () => copyToOtherThemes(color) });
        },
        newItem: list =>
            newItemWithName(list, Color, {
                title: 'New Color',
                backdrop: 'static',
                field: 'name',
                validators: [validators.invalidCharacters('.'), isNotReserved]
            })
    });
}
registerClass('Color', Color);

/** Gives the colour the value that it has in the theme which is shown. */
function copyToOtherThemes(color: Color): void {
    const store = getProjectStore(color);
    const { themes, colors } = getProject(color);
    const index = colors.indexOf(color);
    // A current theme that isn't among this project's themes, or none at all, gives way to the
    // first one.
    const source = themes.find(theme => theme === store.currentTheme) ?? themes[0];
    store.undoManager.inGroup(() => {
        // The whole list is written, but only one place differs: with index 1, a source of [a, b,
        // c] and a theme of [p, q, r], the theme gets [p, b, r].
        for (const theme of themes)
            if (theme !== source) store.updateObject<Theme>(theme, { colors: theme.colors.with(index, source!.colors[index]!) });
    });
}

/** A set of values for the project's colours. */
export class Theme extends QelObject {
    declare name: string;

    /** In the order of the project's colours. The project keeps them by colour and theme, so that they follow either. */
    get colors(): string[] {
        const project = projectOf(this);
        return (project.colors ?? []).map(color => project.getThemeColor(this.objID, color.objID));
    }

    /**
     * Values past the last colour are dropped, and undefined leaves the stored value as it is, so
     * a shorter list changes only the first colours.
     */
    set colors(values: readonly string[]) {
        const project = projectOf(this);
        (project.colors ?? []).forEach((color, index) => {
            if (values[index] !== undefined) project.setThemeColor(this.objID, color.objID, values[index]);
        });
    }

    static override classInfo: ClassInfo<Theme> = makeClassInfo({
        properties: [
            { name: 'name', type: PropertyType.String, unique: true, displayName: 'Theme name' },
            { name: 'colors', type: PropertyType.StringArray, hideInPropertyGrid: true, computedIfNotLoadProject: true, valueFrom: colorsFrom }
        ],
        label: ({ name }) => name,
        objectsToClipboardData: copyThemes,
        afterLoadHook: theme => {
            // The loaded list lies among the theme's raw values. It is taken out there before the
            // setter hands it to the project, so that the theme keeps no second copy.
            const { colors } = theme._qel_values;
            delete theme._qel_values.colors;
            if (colors) theme.colors = colors;
        },
        newItem: list => newItemWithName(list, Theme, { title: 'New Theme', field: 'name', backdrop: 'static' })
    });
}
registerClass('Theme', Theme);

/** Colours that the other project doesn't have keep their values. */
function colorsFrom(theme: Theme, other: Theme): string[] {
    const otherProject = getProject(other);
    const { colors } = theme;
    // Walks the colours of the theme's own project, so the result fits its order and length.
    // Colours are matched by objID, not by place: if the other project has only the second of two
    // colours, the result is this theme's first value and the other theme's second.
    return getProject(theme).colors.map(({ objID }, index) => (otherProject._objectsMap.has(objID) ? otherProject.getThemeColor(other.objID, objID) : colors[index]!));
}

/** While a project is read, its themes stand nowhere yet. */
const projectOf = (theme: Theme): Project => (getSerializationProject() as Project | undefined) ?? getProject(theme);
