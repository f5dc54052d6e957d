import * as v from 'valibot';
import { catalogMethods } from '../../platform/common/catalogs/online-catalog.ts';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';

/** Where pages get the pictures of template repositories, by their encoded web addresses. */
export const TEMPLATE_PICTURES = '/wizard/templates/pictures/';

/** A template that a template server offers. */
export interface TemplateRepository {
    name: string;
    /** Its web address. */
    html_url: string;
    clone_url: string;
}

/** What the project in a template repository says about itself. */
export interface TemplateDetails {
    /** A key of `PROJECT_TYPE_NAMES`. */
    projectType?: string;
    description?: string;
    keywords?: string;
    displayWidth?: number;
    displayHeight?: number;
    targetPlatform?: string;
    targetPlatformLink?: string;
}

const projectOptions = v.object({
    projectVersion: v.string(),
    lvglVersion: v.string(),
    commandsProtocol: v.string(),
    /** "download", or a local file. */
    zarboProjectOption: v.string(),
    zarboProjectFile: v.optional(v.string())
});

export type ProjectOptions = v.InferOutput<typeof projectOptions>;

const target = {
    /** Names this creation in events. */
    creation: v.string(),
    /** The project's own folder. */
    folder: v.pipe(v.string(), v.nonEmpty()),
    name: v.pipe(v.string(), v.nonEmpty(), v.regex(/^[^\\/]*$/)),
    /** What the user has agreed to lose, as `exists` named it. */
    replace: v.array(v.string())
};

const fileCreation = v.object({
    ...target,
    source: v.union([
        v.object({
            /** The id of a built-in type, which decides what is adapted. */
            type: v.string(),
            template: v.string(),
            /** The user's own templates; "" for those that come with the application. */
            templatesFolder: v.string(),
            options: projectOptions
        }),
        /** An example by its download address. */
        v.object({ example: v.string() })
    ])
});

export type FileCreation = v.InferOutput<typeof fileCreation>;

const repositoryCreation = v.object({
    ...target,
    url: v.string(),
    /** The project file in the repository of an example. Absent for a template, whose manifest names it. */
    qelProjectPath: v.optional(v.string()),
    /** Of a template: the project gets a repository of its own. */
    gitInit: v.boolean()
});

export type RepositoryCreation = v.InferOutput<typeof repositoryCreation>;

/** Where the user is told what went wrong. */
export type ProblemPlace = 'project' | 'name' | 'location' | 'zarboProjectFileDownload';

export type CreationResult =
    | { filePath: string }
    /** Nothing was done: these files, or this folder, would be replaced. */
    | { exists: string[] }
    | { isGitMissing: true }
    | { problem: { place: ProblemPlace; text: string } };

/** Makes projects from templates and examples, and knows what there is. */
export const newProjectsService = defineService('new-projects', {
    ...catalogMethods,
    /** What the template server of the settings offers; nothing without one. */
    findTemplateRepositories: method<TemplateRepository[]>()(),
    /** Given the web address of a template repository. */
    describeTemplateRepository: method<TemplateDetails>()(v.string()),
    createFromFiles: method<CreationResult>()(fileCreation),
    createFromRepository: method<CreationResult>()(repositoryCreation)
});

export const creationProgress = defineEvent<{ creation: string; text: string }>('new-projects/progress');
