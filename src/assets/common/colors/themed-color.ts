import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

export interface ThemedColor {
    colorValue: string;
    isFromTheme: boolean;
}

/** The project whose colours and themes apply: those of a master or an imported project may. */
export const getProjectWithThemes = (store: ProjectStore): Project => store.project!.projectWithThemes;

/** What a colour's text stands for: for the name of a project colour its value in the current theme, else the text itself. */
export function getThemedColor(store: ProjectStore, color: string): ThemedColor {
    const unchanged = { colorValue: color, isFromTheme: false };
    if (typeof color !== 'string' || color.startsWith('#') || !store.project) return unchanged;
    if (color === 'transparent' && !store.projectTypeTraits.isLVGL) return { colorValue: 'rgba(0, 0, 0, 0)', isFromTheme: false };
    const project = getProjectWithThemes(store);
    const current = getProjectStore(project).currentTheme ?? store.currentTheme;
    const theme = current && project.themes?.includes(current) ? current : project.themes?.[0];
    const value = theme && project.getNamedColor(theme.objID, color);
    return value ? { colorValue: value, isFromTheme: true } : unchanged;
}
