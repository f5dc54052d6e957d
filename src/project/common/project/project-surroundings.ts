import type { ObjectStore } from '../model/object-store.ts';
import type { Project } from './project.ts';
import type { ImportDirective } from './settings/directives.ts';

/** What a project asks of the store in which it is open: where its files are, and which projects belong together there. */
export interface ProjectSurroundings extends ObjectStore {
    /** The one that was opened itself; others are its master and its imports. */
    readonly project: Project | undefined;
    readonly filePath: string | undefined;
    readonly masterProjectEnabled: boolean;
    readonly isScpiInstrument: boolean;
    readonly openProjectsManager: JoinedProjects;
    getAbsoluteFilePath(path: string, folder?: string): string;
    fileExists(path: string): boolean;
}

interface JoinedProjects {
    /** The main project, then every import, depth first. Masters are not among them. */
    readonly projects: Project[];
    /** A project and every import behind it. */
    getReached(from: Project | undefined): Project[];
    getMasterProject(project: Project): Project | undefined;
    getImportDirectiveProject(directive: ImportDirective): Project | undefined;
}
