import type { Project } from '../project/project.ts';

/** The extensions of the application, as far as projects use them. */
export interface ProjectExtensions {
    isInstalled(name: string): boolean;
    /** Adds the classes that the project's extensions bring. Runs when the settings are read, before anything else is. */
    buildImportedExtensions(project: Project): void;
}

let extensions: ProjectExtensions = { isInstalled: () => false, buildImportedExtensions: () => {} };

export const projectExtensions: ProjectExtensions = {
    isInstalled: name => extensions.isInstalled(name),
    buildImportedExtensions: project => extensions.buildImportedExtensions(project)
};

export function provideProjectExtensions(provided: ProjectExtensions): void {
    extensions = provided;
}
