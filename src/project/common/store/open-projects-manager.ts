import { makeObservable, observableRef, reaction, runInAction } from 'mobx';
import { getFolderName } from '../../../base/common/file-names.ts';
import { reportError, settle } from '../dialogs/project-dialogs.ts';
import type { Project } from '../project/project.ts';
import type { ImportDirective } from '../project/settings/directives.ts';
import { isValidUrl, normalizeFilePath, resolvePath } from './file-paths.ts';
import { readProjectFile } from './project-file.ts';
import { ProjectClosed, projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

interface OpenProject {
    filePath: string;
    project: Project;
    /** The projects that name this one as their master, and the directives that import it. */
    masterOf: Project[];
    importedBy: ImportDirective[];
}

/** What is told of a project that can't be read goes when it can. */
const matterOf = (filePath: string): string => `import ${filePath}`;

/** The project files that a store's project reaches, each loaded once: its master, its imports and theirs. */
export class OpenProjectsManager {
    openProjects: readonly OpenProject[] = [];
    /** The master and imported projects by their paths, from the first request on until nothing names them any more. */
    private readonly loaded = new Map<string, { project: Promise<Project>; stopWatching?: () => void }>();
    private lastRequest = 0;
    private stopFollowing: (() => void) | undefined;

    constructor(private readonly store: ProjectStore) {
        makeObservable(this, { openProjects: observableRef });
    }

    /** From now on the other projects follow their files, and what the main one names. */
    mount(): void {
        const pathsOf = (project: Project) => {
            const { masterProject, imports } = project.settings.general;
            return [masterProject, ...imports.map(({ projectFilePath }) => projectFilePath)];
        };
        for (const filePath of this.loaded.keys()) this.watch(filePath);
        this.stopFollowing = reaction(
            () => this.store.project && JSON.stringify([this.store.getAbsoluteProjectFolderPath(), pathsOf(this.store.project)]),
            () => void this.refresh()
        );
    }

    unmount(): void {
        this.stopFollowing?.();
        this.lastRequest++;
        for (const { stopWatching } of this.loaded.values()) stopWatching?.();
        this.loaded.clear();
    }

    /** The main project, then every import, depth first. Masters are not among them. */
    get projects(): Project[] {
        return this.getReached(this.store.project);
    }

    /** A project and every import behind it. */
    getReached(from: Project | undefined): Project[] {
        const found = new Set<Project>();
        const add = (project: Project | undefined) => {
            if (!project || found.has(project)) return;
            found.add(project);
            for (const directive of project.settings.general.imports) add(directive.project);
        };
        add(from);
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
        return this.openWith(await readProjectFile(this.store, filePath, { withDigest: this.store.isOnlyRun }), filePath);
    }

    /** The same for a project that was read already. */
    async openWith(project: Project, filePath: string): Promise<Project> {
        await this.openAll(project, filePath);
        return project;
    }

    /** Of several that are under way, the one that was asked for last counts. */
    private async refresh(): Promise<void> {
        const { project, filePath } = this.store;
        if (project) await this.openAll(project, filePath ?? '');
    }

    private async openAll(project: Project, path: string): Promise<void> {
        const request = ++this.lastRequest;
        const filePath = normalizeFilePath(path);
        const opened = new Map<string, OpenProject>([[filePath, { filePath, project, masterOf: [], importedBy: [] }]]);
        await this.openReached(project, filePath, opened);
        if (request !== this.lastRequest) return;
        for (const [unused, { stopWatching }] of this.loaded) {
            if (opened.has(unused)) continue;
            stopWatching?.();
            this.loaded.delete(unused);
        }
        runInAction(() => (this.openProjects = [...opened.values()]));
    }

    private async open(path: string, opened: Map<string, OpenProject>): Promise<OpenProject> {
        const filePath = normalizeFilePath(path);
        let open = opened.get(filePath);
        if (!open) {
            open = { filePath, project: await this.load(filePath), masterOf: [], importedBy: [] };
            opened.set(filePath, open);
        }
        return open;
    }

    private load(filePath: string): Promise<Project> {
        const known = this.loaded.get(filePath);
        if (known) return known.project;
        const project = this.read(filePath);
        this.loaded.set(filePath, { project });
        // The next request tries again.
        project.catch(() => this.loaded.delete(filePath));
        if (this.stopFollowing) this.watch(filePath);
        return project;
    }

    private async read(filePath: string): Promise<Project> {
        const project = await readProjectFile(this.store, filePath, { folder: isValidUrl(filePath) ? undefined : getFolderName(filePath), withDigest: true });
        project._isReadOnly = true;
        settle(matterOf(filePath));
        return project;
    }

    /** A changed file that can't be read leaves the project as it was. */
    private watch(filePath: string): void {
        const entry = this.loaded.get(filePath)!;
        if (isValidUrl(filePath) || entry.stopWatching) return;
        entry.stopWatching = projectFiles().watch?.(filePath, () => {
            const before = entry.project;
            entry.project = this.read(filePath).catch(error => {
                this.reportFailure(filePath, error);
                return before;
            });
            void this.refresh();
        });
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
            this.reportFailure(filePath, error);
            return undefined;
        }
    }

    /** An earlier state of a project can't be mended. */
    private reportFailure(filePath: string, error: unknown): void {
        console.warn(error instanceof Error ? error.message : error);
        const isClosed = error instanceof Error && error.cause instanceof ProjectClosed;
        if (!isClosed && this.store.context.type !== 'revision') reportError(`Failed to load project ${filePath}`, matterOf(filePath));
    }
}
