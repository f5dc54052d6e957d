/*
 * Collects from a project's settings, store, groups and fonts the plain values that a simulator
 * build takes. Nothing is kept between calls: each call reads the project afresh.
 */
import type { Project } from '../../../project/common/project/project.ts';
import { getWholeFilePath } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { collectProjects } from '../assets/asset-lists.ts';
import { LvglNames } from '../lvgl/lvgl-names.ts';
import { getFonts } from '../lvgl/resources.ts';
import type { SimulatorProject } from './full-simulator-service.ts';

/** What the simulator must know of a project whose code has been built. */
export function getSimulatorProject(project: Project): SimulatorProject {
    // Version and sizes are required in the result, so a missing one becomes '' or 0. An empty
    // destination folder counts as '.', which ?? would let through.
    const { general, build } = project.settings;
    const store = getProjectStore(project);
    const names = new LvglNames(project);
    // Without groups both are undefined, and spreading undefined below adds no key at all.
    const { defaultGroupForEncoderInSimulator: encoder, defaultGroupForKeyboardInSimulator: keyboard } = project.lvglGroups ?? {};
    return {
        lvglVersion: general.lvglVersion ?? '',
        flowSupport: store.projectTypeTraits.hasFlowSupport,
        displayWidth: general.displayWidth ?? 0,
        displayHeight: general.displayHeight ?? 0,
        uiDir: store.getAbsoluteFilePath(build.destinationFolder || '.'),
        fonts: getFonts(collectProjects(project)).flatMap(font => {
            const { lvglUseFreeType, lvglFreeTypeFilePath: targetPath, source } = font;
            // One entry or none: a font lacking the FreeType flag, a target path or a source file
            // drops out of the list.
            return lvglUseFreeType && targetPath && source?.filePath ? [{ localPath: getWholeFilePath(font, source.filePath), targetPath }] : [];
        }),
        ...(encoder && { encoderGroup: names.getGroup(encoder) }),
        ...(keyboard && { keyboardGroup: names.getGroup(keyboard) })
    };
}
