import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import { isRecord } from '../../base/common/is-record.ts';
import type { TemplateDetails, TemplateRepository } from '../common/new-projects-service.ts';
import { encodePath } from '../common/sources.ts';
import { isTemplateRepository, readTemplateDetails } from './online-entries.ts';

/** Where a template server has a file of a repository. */
const fileAddress = ({ html_url }: Pick<TemplateRepository, 'html_url'>, path: string) => `${html_url}/raw/branch/master/${encodePath(path)}`;

/** Asks a template server for the repositories that call themselves templates. */
export async function findTemplateRepositories(server: string): Promise<TemplateRepository[]> {
    if (!server) return [];
    const address = new URL('api/v1/repos/search?q=qel-flow-template&topic=true', `${server.replace(/\/$/, '')}/`);
    const answer = await fetchUrlOrReadFromCache(address.href, 'json');
    const list = isRecord(answer) && Array.isArray(answer.data) ? answer.data : [];
    return list
        .filter(isTemplateRepository)
        .map(({ name, html_url, clone_url }) => ({ name, html_url, clone_url }));
}

/** Reads what the project of a template says about itself. */
export async function describeTemplateRepository(repository: TemplateRepository): Promise<TemplateDetails> {
    const manifest = (await fetchUrlOrReadFromCache(fileAddress(repository, 'template/manifest.json'), 'json')) as Record<string, string>;
    const path = manifest['qel-project-path']!.replace('{{projectName}}', () => repository.name);
    const project = (await fetchUrlOrReadFromCache(fileAddress(repository, path), 'json')) as { settings?: { general?: unknown } };
    return readTemplateDetails(project.settings?.general);
}

/** The picture of a template, as its server has it. */
export const templatePictureAddress = (repository: Pick<TemplateRepository, 'html_url'>): string => fileAddress(repository, 'template/image.png');
