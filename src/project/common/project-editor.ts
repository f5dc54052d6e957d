import type { ProjectFeature } from './project/features/project-feature.ts';
import type { QelObjectClass } from './model/qel-object.ts';

/**
 * What the parts of the project editor reach without importing each other. An area adds what it offers:
 *     declare module '../../project/common/project-editor.ts' { interface ProjectEditorMembers { … } }
 * Classes are found by name: `findClass('Page')`.
 */
export interface ProjectEditorMembers {
    /** Absent when the editor runs without a window. */
    homeTabs?: unknown;
    ProjectEditorTabClass?: unknown;
    extensions?: readonly ProjectFeature[];
    ProjectClass?: QelObjectClass;
}

/** Empty until `initProjectEditor` has completed. */
export const ProjectEditor: ProjectEditorMembers = {};

type Loader = () => Promise<Partial<ProjectEditorMembers> | void>;

const loaders: Loader[] = [
    async () => {
        const [{ Project }, { getProjectFeatures }] = await Promise.all([
            import('./project/project.ts'),
            import('./project/features/project-features.ts')
        ]);
        return { extensions: getProjectFeatures(), ProjectClass: Project };
    }
];

/** Adds modules that register classes. They are loaded, in the order given, before the first project is. */
export function addProjectEditorPart(load: Loader): void {
    loaders.push(load);
}

let filling: Promise<void> | undefined;

/** To be awaited before a project is touched. All callers share one fill; later ones may add the window's tabs. */
export async function initProjectEditor(homeTabs?: unknown, ProjectEditorTabClass?: unknown): Promise<void> {
    ProjectEditor.homeTabs ??= homeTabs;
    ProjectEditor.ProjectEditorTabClass ??= ProjectEditorTabClass;
    filling ??= fill();
    try {
        await filling;
    } catch (error) {
        // The next call tries again.
        filling = undefined;
        throw error;
    }
}

async function fill(): Promise<void> {
    for (const load of loaders) Object.assign(ProjectEditor, await load());
}
