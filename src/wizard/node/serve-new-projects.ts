/*
 * Connects the pages of the application with the making of projects: it serves the lists and
 * pictures of examples and templates over HTTP and answers the calls of the service. Examples are
 * known by their download address and templates by their web address, and a request is matched
 * against these lists before a picture is fetched or a template described. Creations run through
 * one wrapper, which turns a failure that has a place into an ordinary answer.
 */
import { join } from 'node:path';
import type { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { CatalogFiles } from '../../platform/node/catalogs/catalog-files.ts';
import { catalogImplementation, fetchPicture } from '../../platform/node/catalogs/serve-online-catalog.ts';
import type { MirrorSource } from '../../platform/node/messages/mirrors.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { fileAnswer } from '../../platform/node/server/folder-files.ts';
import type { HttpRoutes } from '../../platform/node/server/routes.ts';
import { downloadAddress, EXAMPLES_ADDRESS } from '../common/examples.ts';
import { type CreationResult, creationProgress, newProjectsService, TEMPLATE_PICTURES, type TemplateRepository } from '../common/new-projects-service.ts';
import { rawFileAddress } from '../common/sources.ts';
import { createFromFiles } from './create-from-files.ts';
import { createFromRepository, runScriptInThread } from './create-from-repository.ts';
import { CreationProblem } from './creation-problem.ts';
import { isExample } from './online-entries.ts';
import { ProjectSources } from './project-sources.ts';
import { readShippedExamples } from './shipped-examples.ts';
import { describeTemplateRepository, findTemplateRepositories, templatePictureAddress } from './template-repositories.ts';

const PICTURES = `${EXAMPLES_ADDRESS}pictures/`;

interface Surroundings {
    settings: MirrorSource<(typeof settingsMirror)['initial']>;
    userDataFolder: string;
    /** What comes with the application. */
    projectsFolder: string;
    /** The bundled program that runs the scripts of templates. */
    scriptProgram: URL;
}

/** Lets pages see what new projects can begin with, and make them. */
export function serveNewProjects(pages: Pages, routes: HttpRoutes, { settings, userDataFolder, projectsFolder, scriptProgram }: Surroundings): void {
    const files = new CatalogFiles({
        folder: userDataFolder,
        name: 'examples-catalog',
        // Read from the settings at each call, so a changed repository counts without a restart;
        // an empty setting is passed on instead of an address.
        getUrl: () => settings.state.examplesRepository && rawFileAddress(settings.state.examplesRepository, 'build/'),
        toEntry: value => (isExample(value) ? value : undefined)
    });
    // What was kept came from the former repository, so it goes when a patch names this setting.
    settings.subscribe(patch => void ('examplesRepository' in patch && files.clear()));
    const examplesFolder = join(projectsFolder, 'examples');
    const sources = new ProjectSources(projectsFolder);
    // Shipped examples come first, so one of them wins the search below if an online entry has the
    // same download address.
    const readExamples = async () => [...(await readShippedExamples(examplesFolder)), ...(await files.readSound())];
    const findExample = async (id: string) => {
        const example = (await readExamples()).find(entry => downloadAddress(entry) === id);
        if (!example) throw new Error('This example is not there any more');
        return example;
    };

    routes.get(EXAMPLES_ADDRESS, async () => ({
        type: 'application/json; charset=utf-8',
        body: JSON.stringify((await readExamples()).map(entry => ({ ...entry, image: entry.image && PICTURES + encodeURIComponent(downloadAddress(entry)) })))
    }));
    routes.getForElements(PICTURES, async ({ rest }) => {
        const { repository, image = '' } = await findExample(rest);
        // An entry with a repository is an online one, whose picture is fetched; that of a shipped
        // one is read from the examples folder.
        return repository ? fetchPicture(image, settings.state.examplesRepository) : fileAnswer(examplesFolder, image);
    });

    // The result of the latest search, shared by all pages. Until a search has succeeded it is
    // empty, so no template picture or description can be had.
    let repositories: readonly TemplateRepository[] = [];
    const findRepository = (url: string) => repositories.find(({ html_url }) => html_url === url);
    routes.getForElements(TEMPLATE_PICTURES, async ({ rest }) => {
        const repository = findRepository(rest);
        return repository && fetchPicture(templatePictureAddress(repository), settings.state.templateServer);
    });

    pages.serve(newProjectsService, {
        ...catalogImplementation(files),
        // Keeps the list and answers with it in one step; when the search fails, the former list
        // stays.
        findTemplateRepositories: async () => (repositories = await findTemplateRepositories(settings.state.templateServer)),
        describeTemplateRepository: (_, url) => {
            const repository = findRepository(url);
            if (!repository) throw new Error('This template is not there any more');
            return describeTemplateRepository(repository);
        },
        createFromFiles: (_, request) => tellProblems(() => createFromFiles(request, sources, findExample)),
        createFromRepository: (page, request) => {
            // Carries the id from the request, so that the page can tell which creation the text
            // belongs to.
            const report = (text: string) => page.emit(creationProgress, { creation: request.creation, text });
            return tellProblems(() => createFromRepository(request, { report, runScript: task => runScriptInThread(scriptProgram, task) }));
        }
    });
}

async function tellProblems(create: () => Promise<CreationResult>): Promise<CreationResult> {
    try {
        // Without await, a rejected promise would leave this function before the catch could see
        // it.
        return await create();
    } catch (error) {
        // Other errors have no field to stand beside and reach the caller as failures.
        if (!(error instanceof CreationProblem)) throw error;
        // The answer holds just place and text, so the log is where the cause remains to be seen.
        console.error('A project could not be made:', error);
        return { problem: { place: error.place, text: error.message } };
    }
}
