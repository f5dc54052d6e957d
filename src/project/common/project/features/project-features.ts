/*
 * Holds the one table of parts that a project can have, which loading, checking, adding and
 * removing go by. An entry ties a key of the project file to a class, which it names by a string,
 * so the table imports none of the classes. `type` tells whether that class is the part's own or
 * that of its elements. The entries are shared by all projects and hold no project's data; what
 * goes into a project comes from `create`.
 */
import { PropertyType } from '../../model/property-type.ts';
import type { ProjectFeature } from './project-feature.ts';

/** In the order in which projects load and check them. */
const FEATURES: readonly ProjectFeature[] = [
    {
        name: 'brivon-project-feature-page',
        key: 'userPages',
        type: PropertyType.Array,
        typeClass: 'Page',
        displayName: 'Pages',
        description: 'Pages support for your project',
        icon: 'svg:pages',
        mandatory: true,
        // Makes a new array on each call. The table is shared, so with one constant array all
        // projects that add the part would write into the same list.
        create: () => []
    },
    {
        name: 'brivon-project-feature-user-widget',
        key: 'userWidgets',
        type: PropertyType.Array,
        typeClass: 'Page',
        displayName: 'User Widgets',
        description: 'User widgets support for your project',
        icon: 'svg:user_widgets',
        mandatory: true,
        // The elements have the same class as those of `userPages`; only the key tells the two
        // lists apart. Older files hold both in one `pages` list, which is split when they are
        // converted.
        create: () => []
    },
    {
        name: 'brivon-project-feature-action',
        key: 'actions',
        type: PropertyType.Array,
        typeClass: 'Action',
        displayName: 'User Actions',
        description: 'User actions support for your project',
        icon: 'material:code',
        mandatory: true,
        create: () => []
    },
    {
        name: 'brivon-project-feature-variables',
        key: 'variables',
        type: PropertyType.Object,
        typeClass: 'ProjectVariables',
        displayName: 'Variables',
        description: 'Variables, Structures and Enums',
        icon: 'svg:variable',
        mandatory: true,
        // `enums` is there from the start, as in converted projects, where it is filled in if it
        // is absent.
        create: () => ({ globalVariables: [], structures: [], enums: [] })
    },
    {
        name: 'brivon-project-feature-style',
        key: 'styles',
        type: PropertyType.Array,
        typeClass: 'Style',
        displayName: 'Styles',
        description: 'Styles support for your project',
        icon: 'material:format_color_fill',
        mandatory: true,
        // Shares its display name and icon with the next entry, so tell the two by key. The
        // conversion deletes `styles` from the JSON of LVGL projects, which use `lvglStyles`.
        create: () => []
    },
    {
        name: 'brivon-project-feature-lvgl-style',
        key: 'lvglStyles',
        type: PropertyType.Object,
        typeClass: 'LVGLStyles',
        displayName: 'Styles',
        description: 'Styles support for your project',
        icon: 'material:format_color_fill',
        mandatory: true,
        // An object and not an array like `styles`: the list of styles lies one level deeper, and
        // readers must expect it to be absent.
        create: () => ({})
    },
    {
        name: 'brivon-project-feature-font',
        key: 'fonts',
        type: PropertyType.Array,
        typeClass: 'Font',
        displayName: 'Fonts',
        description: 'Fonts support for your project',
        icon: 'material:font_download',
        mandatory: false,
        // A dashboard is offered fonts only when its file already has them, while in an LVGL
        // project they can't be removed.
        create: () => []
    },
    {
        name: 'brivon-project-feature-bitmap',
        key: 'bitmaps',
        type: PropertyType.Array,
        typeClass: 'Bitmap',
        displayName: 'Bitmaps',
        description: 'Bitmaps support for your project',
        icon: 'material:image',
        mandatory: false,
        // `mandatory` is false, yet an LVGL project can't lose its bitmaps: the flag alone doesn't
        // decide whether a part can be removed.
        create: () => []
    },
    {
        name: 'brivon-project-feature-texts',
        key: 'texts',
        type: PropertyType.Object,
        typeClass: 'Texts',
        displayName: 'Texts',
        description: 'Localized texts support for your project',
        icon: 'svg:language',
        mandatory: false,
        // The conversion deletes this part from the JSON of LVGL projects, as it does `styles`.
        create: () => ({ languages: [], resources: [] })
    },
    {
        name: 'brivon-project-feature-extension-definitions',
        key: 'extensionDefinitions',
        type: PropertyType.Array,
        typeClass: 'ExtensionDefinition',
        displayName: 'ZIDI defs',
        description: 'This feature adds support for ZIDI definitions into your project',
        icon: 'material:extension',
        mandatory: false,
        // When this part is removed from a firmware project, `scpi` and `shortcuts` go with it,
        // and a single undo brings all three back.
        create: () => []
    },
    {
        name: 'brivon-project-feature-scpi',
        key: 'scpi',
        type: PropertyType.Object,
        typeClass: 'Scpi',
        displayName: 'SCPI',
        description: 'This feature adds SCPI support for your project',
        icon: 'material:navigate_next',
        mandatory: false,
        // These enums belong to the part itself and are apart from those in `variables`.
        create: () => ({ subsystems: [], enums: [] })
    },
    {
        name: 'brivon-project-feature-instrument-commands',
        key: 'instrumentCommands',
        type: PropertyType.Object,
        typeClass: 'InstrumentCommands',
        displayName: 'Instrument Commands',
        description: 'This feature adds support for instrument commands definition',
        icon: 'material:navigate_next',
        mandatory: false,
        create: () => ({ commands: [] })
    },
    {
        name: 'brivon-project-feature-shortcuts',
        key: 'shortcuts',
        type: PropertyType.Object,
        typeClass: 'Shortcuts',
        displayName: 'Shortcuts',
        description: 'This feature adds support for shortcut definitions into your project',
        icon: 'material:playlist_play',
        mandatory: false,
        // The list bears the name of its part, so an element lies under `shortcuts/shortcuts`.
        create: () => ({ shortcuts: [] })
    },
    {
        name: 'brivon-project-feature-micropython',
        key: 'micropython',
        type: PropertyType.Object,
        typeClass: 'MicroPython',
        displayName: 'MicroPython',
        description: 'MicroPython',
        icon: 'svg:micropython',
        mandatory: false,
        create: () => ({ code: '' })
    },
    {
        name: 'brivon-project-feature-changes',
        key: 'changes',
        type: PropertyType.Object,
        typeClass: 'Changes',
        displayName: 'Changes',
        description: 'Compare project with previous versions',
        icon: 'svg:changes',
        mandatory: false,
        create: () => ({})
    },
    {
        name: 'brivon-project-feature-readme',
        key: 'readme',
        type: PropertyType.Object,
        typeClass: 'Readme',
        displayName: 'Readme',
        description: 'Readme file',
        icon: 'svg:readme',
        mandatory: false,
        create: () => ({})
    },
    {
        name: 'brivon-project-feature-lvgl-groups',
        key: 'lvglGroups',
        type: PropertyType.Object,
        typeClass: 'LVGLGroups',
        displayName: 'LVGL Groups',
        description: 'LVGL Groups',
        icon: 'material:view_compact',
        mandatory: true,
        // The same shape that the conversion gives to LVGL projects whose file has no groups yet.
        create: () => ({ groups: [] })
    }
];

/** The same list on every call. */
export function getProjectFeatures(): readonly ProjectFeature[] {
    // Hands out the table itself, not a copy. `readonly` is checked by the compiler only and
    // covers the array, not the fields of its entries: a changed entry would be changed for all
    // projects.
    return FEATURES;
}
