import * as v from 'valibot';
import { defineService, method } from '../../platform/common/messages/contract.ts';

/** A commit that has changed the project's file, as git logs it. */
export interface Commit {
    hash: string;
    /** The first line. */
    message: string;
    author_name: string;
    /** In the form of ISO 8601. */
    date: string;
    /** The file's name in that commit, from the top folder of the repository on. */
    path: string;
}

export interface ProjectHistory {
    /** The newest first. */
    commits: readonly Commit[];
    /** The file holds something else than git's index, or isn't in there. */
    isModified: boolean;
    /** The index holds something else than the last commit. */
    isStaged: boolean;
}

/** What git knows of the files of projects. */
export const projectHistoryService = defineService('project-history', { read: method<ProjectHistory>()(v.string()) });

/**
 * Where a page reads a project as it was. It gives the path of the "file" today, and the "hash" of a commit with the file's "path" there;
 * without these the staged file comes.
 */
export const REVISION_ADDRESS = '/project-revision';
