/*
 * Writes the C text for what the screens share with the device's code: images, fonts, actions and
 * global variables, along with the check for flow support and the loading of the first screen.
 * Declarations and definitions are built apart but walk the same lists. The tables of actions and
 * variables are read by position, so they keep repeated entries, while the declarations leave
 * repeats out. Without flow support these two tables and the check come out as empty text.
 */
import { escapeCString } from '../../../lvgl-widgets/common/properties/c-strings.ts';
import { getEnumTypeNameFromType, isEnumType } from '../../../flow/common/types/value-type-names.ts';
import { C_TYPES } from '../../../flow/common/variables/native-variable-code.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import type { Bitmap } from '../../../assets/common/bitmaps/bitmap.ts';
import type { Font } from '../../../assets/common/fonts/font.ts';
import type { Action } from '../../../pages/common/pages/action.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getEnumNames } from '../code/flow-structures.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { toConstants } from './unique-names.ts';

/** Those that have an image, of a project and its imports. */
export const getBitmaps = (projects: readonly Project[]): readonly Bitmap[] => projects.flatMap(({ bitmaps }) => (bitmaps ?? []) as Bitmap[]).filter(({ image }) => image);
export const getFonts = (projects: readonly Project[]): readonly Font[] => projects.flatMap(({ fonts }) => (fonts ?? []) as Font[]);

/**
 * The guard lets several headers carry the same struct: the first one that a C file includes
 * defines it, and the later ones are skipped.
 */
const describe = (build: LVGLBuild, name: string, guard: string, member: string) => {
    build.line();
    build.line(`#ifndef ${guard}`);
    build.line(`#define ${guard}`);
    build.block(`typedef struct _${name} {`, () => {
        build.line('const char *name;');
        build.line(member);
    }, `} ${name};`);
    build.line('#endif');
    build.line();
};

export function buildImagesDecl(build: LVGLBuild): string {
    const bitmaps = getBitmaps(build.assets.lists.projects);
    return build.capture(() => {
        if (!build.isImageBinary) for (const bitmap of bitmaps) build.line(`extern const lv_img_dsc_t ${build.names.getImageVariable(bitmap)};`);
        describe(build, 'ext_img_desc_t', 'EXT_IMG_DESC_T', build.isImageBinary ? 'const void *img_dsc;' : 'const lv_img_dsc_t *img_dsc;');
        // Standard C has no array of length 0, so a project without images declares one element.
        // buildImagesDef must use the same count, and fills that element with zeros.
        build.line(`extern const ext_img_desc_t images[${bitmaps.length || 1}];`);
    });
}

export function buildImagesDef(build: LVGLBuild): string {
    const bitmaps = getBitmaps(build.assets.lists.projects);
    return build.capture(() =>
        build.block(`const ext_img_desc_t images[${bitmaps.length || 1}] = {`, () => {
            for (const bitmap of bitmaps) build.line(`{ ${escapeCString(bitmap.name)}, ${build.getImageAccessor(bitmap, bitmap.name)} },`);
            if (bitmaps.length === 0) build.line('{ 0, 0 }');
        }, '};')
    );
}

export function buildFontsDecl(build: LVGLBuild): string {
    return build.capture(() => {
        for (const font of getFonts(build.assets.lists.projects)) build.line(`extern ${build.isFontPointer(font) ? 'lv_font_t *' : 'const lv_font_t '}${build.names.getFontVariable(font)};`);
        describe(build, 'ext_font_desc_t', 'EXT_FONT_DESC_T', 'const void *font_ptr;');
        // The length stays open in the header, so code that includes it can't use sizeof to count
        // the fonts.
        build.line('extern ext_font_desc_t fonts[];');
    });
}

// Actions and variables that the device's own code has: by their places there, the image names them too

const getNativeActions = ({ assets, hasFlowSupport }: LVGLBuild): readonly Action[] => (hasFlowSupport ? assets.deviceActions : assets.lists.actions);

export function buildActionsDecl(build: LVGLBuild): string {
    return build.capture(() => {
        // The Set drops an action that is listed twice, because its enum would then be defined
        // twice, which C refuses. buildActionsArrayDef keeps the repeats, as each place counts
        // there.
        for (const action of new Set(getNativeActions(build))) {
            const name = build.names.getActionFunction(action);
            const { userProperties = [] } = action;
            if (userProperties.length > 0) {
                build.line();
                build.block('enum {', () => toConstants(`${name.toUpperCase()}_PROPERTY_`, userProperties).forEach(constant => build.line(`${constant},`)), '};');
            }
            build.line(`extern void ${name}(lv_event_t * e);`);
            if (userProperties.length > 0) build.line();
        }
    });
}

export function buildActionsArrayDef(build: LVGLBuild): string {
    if (!build.hasFlowSupport) return '';
    const actions = getNativeActions(build);
    return build.capture(() =>
        build.block('ActionExecFunc actions[] = {', () => {
            for (const action of actions) build.line(`${build.names.getActionFunction(action)},`);
            // An empty initializer list isn't standard C before C23, so a single zero fills the
            // array.
            if (actions.length === 0) build.line('0');
        }, '};')
    );
}

/** The variables of C code, with their types there. What has no form in C keeps its place, so that the others have theirs. */
function getNativeVariables({ assets }: LVGLBuild): { variable: Variable; cType: string | undefined }[] {
    const enums = getEnumNames(assets);
    const toCType = (type: string) => {
        if (!isEnumType(type)) return C_TYPES[type];
        const name = enums.get(getEnumTypeNameFromType(type));
        // An enum that has no name in the map is passed as a plain integer. The space after the
        // name is needed, since callers append the function's name directly to the type.
        return name === undefined ? C_TYPES.integer : `${name} `;
    };
    return assets.lists.nativeGlobalVariables.map(variable => ({ variable, cType: toCType(variable.type) }));
}

export function buildVariablesDecl(build: LVGLBuild): string {
    const { getVariableGetter, getVariableSetter } = build.names;
    const declared = new Set<Variable>();
    return build.capture(() => {
        for (const { variable, cType } of getNativeVariables(build)) {
            // The test comes before the one for the type, so that a variable listed twice has its
            // error reported once, too.
            if (declared.has(variable)) continue;
            declared.add(variable);
            if (!cType) {
                build.assets.reportError(variable, `"${variable.name}" can't live in the device's own code: C has no form for the type "${variable.type}"`);
                continue;
            }
            build.line(`extern ${cType}${getVariableGetter(variable)}(void);`);
            build.line(`extern void ${getVariableSetter(variable)}(${cType}value);`);
        }
    });
}

export function buildNativeVarsTableDef(build: LVGLBuild): string {
    if (!build.hasFlowSupport) return '';
    const { getVariableGetter, getVariableSetter } = build.names;
    return build.capture(() =>
        build.block('native_var_t native_vars[] = {', () => {
            // Row 0 is a filler, so the first variable has index 1.
            build.line('{ NATIVE_VAR_TYPE_NONE, 0, 0 },');
            for (const { variable, cType } of getNativeVariables(build)) {
                const kind = isEnumType(variable.type) ? 'INTEGER' : variable.type.toUpperCase();
                // Getters and setters have different signatures, so both are cast to one function
                // type to fit the table. Whoever calls them must cast them back first.
                const functions = [getVariableGetter, getVariableSetter].map(nameOf => `(void (*)(void))${nameOf(variable)}`);
                // With three variables of which the second has no form in C, rows 1 and 3 hold
                // functions and row 2 is a filler.
                build.line(cType ? `{ NATIVE_VAR_TYPE_${kind}, ${functions.join(', ')} },` : '{ NATIVE_VAR_TYPE_NONE, 0, 0 },');
            }
        }, '};')
    );
}

export function buildQelForLvglCheck({ project, hasFlowSupport }: LVGLBuild): string {
    if (!hasFlowSupport) return '';
    if (project.settings.build.generateSourceCodeForQelFramework) return '#include "qel-flow.h"';
    // Where the define is missing, the compiler warns, and the define is then set for the rest of
    // that C file.
    return '#if !defined(QEL_FOR_LVGL)\n#warning "QEL_FOR_LVGL is not enabled"\n#define QEL_FOR_LVGL\n#endif';
}

/** Shows the first screen. */
export function buildLoadFirstScreen({ pages, names, table }: LVGLBuild): string {
    const hasScreen = pages.some(({ isUsedAsUserWidget }) => !isUsedAsUserWidget);
    // Relies on the first member of the objects struct being a screen. A project with nothing but
    // user widgets loads none.
    return hasScreen ? `lv_scr_load(objects.${names.getMembers(table)[0]});` : '';
}
