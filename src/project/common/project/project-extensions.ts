import { provided } from '../../../base/common/provided.ts';
import type { Project } from './project.ts';

/** The extensions of the application, as far as projects use them. */
export interface ProjectExtensions {
    /**
     * To be awaited before a project is read: what its extensions bring must be there at once. For a project that is read again, those on
     * which somebody works are, too.
     */
    load(options?: { isAgain: boolean }): Promise<void>;
    isInstalled(name: string): boolean;
    /** Adds the classes that the project's extensions bring. Runs when the settings are read, before anything else is. */
    buildImportedExtensions(project: Project): void;
}

export const [projectExtensions, provideProjectExtensions] = provided<ProjectExtensions>({
    load: async () => {},
    isInstalled: () => false,
    buildImportedExtensions: () => {}
});
