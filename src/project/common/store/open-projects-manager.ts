import { makeObservable, observableRef } from 'mobx';
import { getFolderName } from '../../../base/common/file-names.ts';
import { reportError } from '../dialogs/project-dialogs.ts';
import type { Project } from '../project/project.ts';
import type { ImportDirective } from '../project/settings/directives.ts';
import { isValidUrl, normalizeFilePath, resolvePath } from './file-paths.ts';
import { readProjectFile } from './project-file.ts';
import type { ProjectStore } from './project-store.ts';

interface OpenProject {
    filePath: string;
    project: Project;
    /** The projects that name this one as their master, and the directives that import it. */
    masterOf: Project[];
    importedBy: ImportDirective[];
}

/** The project files that a store's project reaches, each loaded once: its master, its imports and theirs. */
export class OpenProjectsManager {
    openProjects: readonly OpenProject[] = [];

    constructor(private readonly store: ProjectStore) {
        makeObservable(this, { openProjects: observableRef });
    }

    /** The main project, then every import, depth first. Masters are not among them. */
    get projects(): Project[] {
        const found = new Set<Project>();
        const add = (project: Project | undefined) => {
            if (!project || found.has(project)) return;
            found.add(project);
            for (const directive of project.settings.general.imports) add(directive.project);
        };
        add(this.store.project);
        return [...found];
    }

    getImportDirectiveProject(directive: ImportDirective): Project | undefined {
        return this.openProjects.find(({ importedBy }) => importedBy.includes(directive))?.project;
    }

    getMasterProject(project: Project): Project | undefined {
        return this.openProjects.find(({ masterOf }) => masterOf.includes(project))?.project;
    }

    /** Reads a project and all that it reaches. What it reaches and can't be read is reported and left out. */
    async openMainProject(filePath: string): Promise<Project> {
        const opened = new Map<string, OpenProject>();
        const { project } = await this.open(filePath, opened);
        await this.openReached(project, filePath, opened);
        this.openProjects = [...opened.values()];
        return project;
    }

    private async open(path: string, opened: Map<string, OpenProject>): Promise<OpenProject> {
        const filePath = normalizeFilePath(path);
        let open = opened.get(filePath);
        if (!open) {
            const project = await readProjectFile(this.store, filePath);
            project._isReadOnly = opened.size > 0;
            open = { filePath, project, masterOf: [], importedBy: [] };
            opened.set(filePath, open);
        }
        return open;
    }

    private async openReached(project: Project, basePath: string, opened: Map<string, OpenProject>): Promise<void> {
        const { masterProject, imports } = project.settings.general;
        if (masterProject) await this.openReferenced(basePath, masterProject, opened, ({ masterOf }) => masterOf.push(project));
        for (const directive of imports) {
            if (!directive.projectFilePath) continue;
            const known = opened.size;
            const open = await this.openReferenced(basePath, directive.projectFilePath, opened, ({ importedBy }) =>
                importedBy.push(directive)
            );
            if (open && opened.size > known) await this.openReached(open.project, open.filePath, opened);
        }
    }

    private async openReferenced(
        basePath: string,
        path: string,
        opened: Map<string, OpenProject>,
        refer: (open: OpenProject) => void
    ): Promise<OpenProject | undefined> {
        let filePath = path;
        try {
            if (!isValidUrl(path)) filePath = resolvePath(getFolderName(basePath), path);
            const open = await this.open(filePath, opened);
            refer(open);
            return open;
        } catch (error) {
            console.warn(error instanceof Error ? error.message : error);
            reportError(`Failed to load project ${filePath}`);
            return undefined;
        }
    }
}
