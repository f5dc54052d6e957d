import type { Assets } from '../assets/asset-collector.ts';
import { buildPage } from './build-page.ts';
import { buildFlowProjectDecl, buildFlowProjectDef } from './flow-project.ts';
import { LVGLBuild } from './lvgl-build.ts';
import {
    buildActionsArrayDef,
    buildActionsDecl,
    buildFontsDecl,
    buildImagesDecl,
    buildImagesDef,
    buildLoadFirstScreen,
    buildNativeVarsTableDef,
    buildQelForLvglCheck,
    buildVariablesDecl
} from './resources.ts';
import { buildScreensDecl, buildScreensDef } from './screens.ts';
import { buildStylesDecl, buildStylesDef } from './styles.ts';

/** In the order in which they are written: styles and screens tell which colours the theme changes. */
const SECTIONS: Record<string, (build: LVGLBuild, wanted: ReadonlySet<string>) => string> = {
    LVGL_STYLES_DECL: buildStylesDecl,
    LVGL_STYLES_DEF: buildStylesDef,
    LVGL_SCREENS_DEF: buildScreensDef,
    LVGL_SCREENS_DEF_EXT: buildFlowProjectDef,
    LVGL_SCREENS_DECL: buildScreensDecl,
    LVGL_SCREENS_DECL_EXT: buildFlowProjectDecl,
    LVGL_IMAGES_DECL: buildImagesDecl,
    LVGL_IMAGES_DEF: buildImagesDef,
    LVGL_FONTS_DECL: buildFontsDecl,
    LVGL_ACTIONS_DECL: buildActionsDecl,
    LVGL_ACTIONS_ARRAY_DEF: buildActionsArrayDef,
    LVGL_VARS_DECL: buildVariablesDecl,
    LVGL_NATIVE_VARS_TABLE_DEF: buildNativeVarsTableDef,
    QEL_FOR_LVGL_CHECK: buildQelForLvglCheck,
    LVGL_LOAD_FIRST_SCREEN: buildLoadFirstScreen
};

/** Learns which objects the code for the screens reaches, on which the numbers in the image depend. */
export function* beginLvglBuild(assets: Assets): Generator<void, LVGLBuild> {
    const build = new LVGLBuild(assets);
    yield* build.findReachedObjects(buildPage);
    return build;
}

export function* buildLvglSections(build: LVGLBuild, names: ReadonlySet<string>): Generator<void, [name: string, text: string][]> {
    const wanted = Object.entries(SECTIONS).filter(([name]) => names.has(name));
    if (wanted.length === 0) return [];
    yield* build.writePages(buildPage);
    const sections: [string, string][] = [];
    for (const [name, write] of wanted) {
        sections.push([name, write(build, names)]);
        yield;
    }
    return sections;
}
