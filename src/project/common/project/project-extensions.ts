import { provided } from '../../../base/common/provided.ts';
import type { Project } from './project.ts';

/** The extensions of the application, as far as projects use them. */
export interface ProjectExtensions {
    /** Awaited before a project is read: what its extensions bring must be there at once. */
    load(): Promise<void>;
    isInstalled(name: string): boolean;
    /** Adds the classes that the project's extensions bring. Runs when the settings are read, before anything else is. */
    buildImportedExtensions(project: Project): void;
}

export const [projectExtensions, provideProjectExtensions] = provided<ProjectExtensions>({
    load: async () => {},
    isInstalled: () => false,
    buildImportedExtensions: () => {}
});
