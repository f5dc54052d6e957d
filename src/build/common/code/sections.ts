/*
 * Maps the section names that templates use to functions that make the text from the collected
 * assets. An entry does its work only when it is called, and it answers the text instead of
 * writing it anywhere. Builders with other parameters are wrapped in arrow functions, so that
 * callers can treat all entries alike.
 */
import type { Assets } from '../assets/asset-collector.ts';
import {
    buildActionsArrayDecl,
    buildActionsArrayDef,
    buildActionsEnum,
    buildActionsFuncsDecl,
    buildActionsFuncsDef
} from './action-tables.ts';
import { buildFlowDefs } from './flow-definitions.ts';
import { buildFlowEnums, buildFlowStructs, buildFlowStructValues } from './flow-structures.ts';
import {
    buildGuiBitmapsEnum,
    buildGuiColorsEnum,
    buildGuiFontsEnum,
    buildGuiPagesEnum,
    buildGuiStylesEnum,
    buildGuiThemesEnum
} from './resource-enums.ts';
import { buildScpiCommandsDecl } from './scpi-commands.ts';
import { buildDataArrayDecl, buildDataArrayDef, buildDataEnum, buildDataFuncsDecl, buildFlowGlobalVariablesEnum } from './variable-tables.ts';

/** The pieces of code that templates can name, apart from the image itself. */
export const CODE_SECTIONS: Record<string, (assets: Assets) => string> = {
    GUI_PAGES_ENUM: buildGuiPagesEnum,
    GUI_STYLES_ENUM: buildGuiStylesEnum,
    GUI_FONTS_ENUM: buildGuiFontsEnum,
    GUI_BITMAPS_ENUM: buildGuiBitmapsEnum,
    GUI_THEMES_ENUM: buildGuiThemesEnum,
    GUI_COLORS_ENUM: buildGuiColorsEnum,
    FLOW_GLOBAL_VARIABLES_ENUM: buildFlowGlobalVariablesEnum,
    FLOW_STRUCTS: buildFlowStructs,
    FLOW_STRUCT_VALUES: buildFlowStructValues,
    FLOW_ENUMS: buildFlowEnums,
    FLOW_DEFS: buildFlowDefs,
    // Projects of other types get empty text, so a template can name this section for any project.
    LVGL_INCLUDE: ({ project }) => (project.projectTypeTraits.isLVGL ? `#include <${project.settings.build.lvglInclude}>` : ''),
    DATA_ENUM: buildDataEnum,
    // The cursor parameter is passed in as text; its type has to agree with the one in
    // DATA_ARRAY_DECL, or the functions don't fit the table.
    DATA_FUNCS_DECL: assets => buildDataFuncsDecl(assets, 'const WidgetCursor &cursor'),
    DATA_ARRAY_DECL: () => buildDataArrayDecl('const WidgetCursor &widgetCursor'),
    DATA_ARRAY_DEF: buildDataArrayDef,
    ACTIONS_ENUM: buildActionsEnum,
    ACTIONS_FUNCS_DECL: buildActionsFuncsDecl,
    ACTIONS_FUNCS_DEF: buildActionsFuncsDef,
    ACTIONS_ARRAY_DECL: buildActionsArrayDecl,
    ACTIONS_ARRAY_DEF: buildActionsArrayDef,
    // Without this check a project that has no SCPI part would still get the macro, with an empty
    // list.
    SCPI_COMMANDS_DECL: ({ project }) => (project.scpi ? buildScpiCommandsDecl(project) : '')
};
