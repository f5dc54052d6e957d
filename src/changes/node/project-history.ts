import { realpath } from 'node:fs/promises';
import { dirname, relative, sep } from 'node:path';
import type { Readable } from 'node:stream';
import { readFromGit, runGit } from '../../platform/node/git.ts';
import type { Commit, ProjectHistory } from '../common/project-history-service.ts';
import { hasContent } from './file-content.ts';
import { LOG_FORMAT, parseLog } from './git-log.ts';

interface TrackedFile {
    /** Where it is in truth: git doesn't know the links that lead there. */
    filePath: string;
    topFolder: string;
    /** From the top folder on, with "/" on every system. */
    path: string;
}

async function findInRepository(projectFilePath: string): Promise<TrackedFile> {
    const filePath = await realpath(projectFilePath);
    const topFolder = await getProjectTopLevelDirPath(filePath);
    return { filePath, topFolder, path: relative(topFolder, filePath).replaceAll(sep, '/') };
}

/** The top folder of the git working tree that holds the file. */
async function getProjectTopLevelDirPath(projectFilePath: string): Promise<string> {
    const answer = await runGit(['rev-parse', '--show-toplevel'], { folder: dirname(projectFilePath), patience: 30_000 });
    return answer.replace(/\n$/, '');
}

/** The words that a command with `-z` gives for files, whose names are taken as they stand. */
async function ask({ topFolder }: TrackedFile, paths: readonly string[], ...args: string[]): Promise<string[]> {
    const output = await runGit(['--literal-pathspecs', ...args, '-z', '--', ...paths], { folder: topFolder });
    return output.split('\0').slice(0, -1);
}

/** What has happened to a project's file. Fails where git can't tell, such as outside of repositories. */
export async function readProjectHistory(projectFilePath: string): Promise<ProjectHistory> {
    const file = await findInRepository(projectFilePath);
    const [commits, isModified, staged] = await Promise.all([
        readCommits(file),
        isFileModified(file),
        // While a merge waits to be settled, the index holds several.
        ask(file, [file.path], 'diff-index', '--cached', '--name-only', '--diff-filter=u', 'HEAD')
    ]);
    return { commits, isModified, isStaged: staged.length > 0 };
}

/**
 * Going back along a file, git takes up its older names, and from there on sees nothing else: what branches did under an old name after
 * the renaming is missed, and so are merges. So git is asked for the names first, and then for all that was done under any of them.
 */
async function readCommits(file: TrackedFile): Promise<Commit[]> {
    const log = ['log', '--name-status', '--root', '--encoding=UTF-8', `--format=${LOG_FORMAT}`];
    const followed = parseLog(await ask(file, [file.path], ...log, '--follow'));
    /** The names from the newest on, with the commits in which each stood for another file. */
    const names = new Map<string, ReadonlySet<string>>([[file.path, new Set()]]);
    for (const { hash, files } of followed)
        for (const { from } of files) if (from !== undefined && !names.has(from)) names.set(from, await findCommitsAfter(file, hash, from));
    const all = parseLog(await ask(file, [...names.keys()], ...log, '--no-renames', '-c'));
    return all.flatMap(({ files, ...commit }) => {
        const path = [...names.keys()].find(name => files.some(({ path }) => path === name) && !names.get(name)!.has(commit.hash));
        return path === undefined ? [] : { ...commit, path };
    });
}

/** What was done under a name that the project's file had given up by then. */
const findCommitsAfter = async (file: TrackedFile, hash: string, path: string): Promise<ReadonlySet<string>> =>
    new Set(await ask(file, [path], 'log', '--format=%H', '--ancestry-path', `${hash}..HEAD`));

/** Git itself would run the filters that the repository names. */
async function isFileModified(file: TrackedFile): Promise<boolean> {
    const [entry] = await ask(file, [file.path], 'ls-files', '--stage');
    const hash = entry?.split(' ')[1];
    return !hash || !(await hasContent(file.filePath, hash));
}

/** The text of the project's file in a commit, where it had this path; without a commit the one that is staged. */
export async function openRevision(projectFilePath: string, commit?: Pick<Commit, 'hash' | 'path'>): Promise<Readable> {
    if (commit && !/^[0-9a-f]{40,}$/.test(commit.hash)) throw new Error(`"${commit.hash}" is no commit`);
    const { topFolder, path } = await findInRepository(projectFilePath);
    return readFromGit(['cat-file', 'blob', commit ? `${commit.hash}:${commit.path}` : `:0:${path}`], { folder: topFolder });
}
