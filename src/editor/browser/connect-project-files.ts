/*
 * Gives the project code of this window its files, agreements and clipboard, with the main process
 * doing the work behind them. Short data travels in messages, while reading and long writes take
 * other ways. Fetching from an address may bring back a host in place of bytes, which leads to a
 * question to the user and a new try. The providers are set while the module loads, so it has to
 * be imported before anything relies on them.
 */
import { observable, runInAction } from 'mobx';
import { getFileName } from '../../base/common/file-names.ts';
import { rememberAnswers } from '../../base/common/remember-answers.ts';
import { saveFile } from '../../platform/browser/files/file-path.ts';
import { LONGEST_IN_MESSAGE, mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { agreementsService } from '../../platform/common/agreements-service.ts';
import { projectClipboardMirror, projectClipboardService } from '../../project/common/clipboard/clipboard-service.ts';
import { DASHBOARD, OWN_PROJECT, provideAgreements } from '../../project/common/store/agreements.ts';
import { ownChangesFollowed } from '../../project/common/store/own-projects.ts';
import { provideProjectClipboard } from '../../project/common/clipboard/project-clipboard.ts';
import { PROJECT_FILE_ADDRESS, projectFileChanged, projectFilesService } from '../../project/common/store/project-files-service.ts';
import { guardShares } from '../../project/common/store/guard-shares.ts';
import { ProjectClosed, type ProjectFiles, provideProjectFiles } from '../../project/common/store/project-files.ts';
import { confirmWithCare } from '../../ui/browser/dialog/message-box.tsx';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { noteSaving } from './project-tab/unsaved-changes.ts';

const files = mainProcess.client(projectFilesService);
/**
 * The callbacks stay in this window, and only their ids go to the main process. A message for an
 * id that is no longer here does nothing.
 */
const watches = new Map<number, () => void>();
let lastWatch = 0;
mainProcess.on(projectFileChanged, watchId => watches.get(watchId)?.());

async function open(path: string, options = {}): Promise<Response> {
    const response = await mainProcess.fetch(`${PROJECT_FILE_ADDRESS}?${new URLSearchParams({ path, ...options })}`);
    // When it fails, the body of the answer is the message of the error.
    if (!response.ok) throw new Error(await response.text());
    return response;
}

const agreements = mainProcess.client(agreementsService);

/** Many pictures of a project can come from one device. "No" holds for this page. "Yes" is kept with the project: another one may take its place. */
const agreeToHost = rememberAnswers(async (question: string): Promise<boolean> => {
    const [projectPath, host] = JSON.parse(question) as [string, string];
    const detail = `${describeProject(projectPath)} names an address there. It is in your own network, where instruments and other devices may do what an address says. Agree only when you expect that.`;
    const isExpected = await confirmWithCare(`Load something from "${host}"?`, detail);
    // Awaited before the answer is given, because `fetchContent` tries again right after it and
    // the main process must know of the agreement by then.
    if (isExpected) await files.agreeToHost(projectPath, host);
    return isExpected;
}, isExpected => isExpected);

/** The kind of agreement. */
const SHARES = 'shared folders';

/**
 * Looks for a kept agreement before it asks. Only a "yes" is written there, under the pair of kind
 * and server.
 */
const agreeToShares = rememberAnswers(async (server: string): Promise<boolean> => {
    if (await agreements.isAgreed([SHARES, server])) return true;
    const detail = 'A project names a file there. Windows logs in with your name to look for it. Agree only when you know that computer.';
    const isExpected = await confirmWithCare(`Look into the shared folders of "${server}"?`, detail);
    if (isExpected) await agreements.remember([SHARES, server]);
    return isExpected;
});

const describeProject = (path: string): string => (path ? `The project "${getFileName(path)}"` : 'A project');

/**
 * Relies on the ids of project tabs ending with an underscore and the path.
 */
const isInTab = (projectPath: string) => getTabs().tabs.some(({ id }) => id.endsWith(`_${projectPath}`));

/** One address can lead to several devices. */
async function fetchContent(url: string, projectPath: string, agreed: readonly string[] = []): Promise<Uint8Array> {
    // Waited for again at each try, since the function calls itself.
    await ownChangesFollowed();
    // Noted before the fetch, so that a project that never had a tab isn't taken for a closed one.
    const wasInTab = isInTab(projectPath);
    const content = await files.fetch(url, projectPath);
    if (content instanceof Uint8Array) return content;
    // An answer can take long: who has closed the project meanwhile is asked nothing.
    if (wasInTab && !isInTab(projectPath)) throw new ProjectClosed();
    const { host } = content;
    // Each host is asked about once per call. If the first try names A and the second names B,
    // both are asked about; if the third names A again, it fails here without a question, so the
    // tries come to an end.
    if (agreed.includes(host) || !(await agreeToHost(JSON.stringify([projectPath, host])))) throw new Error(`Nobody has agreed to load something from "${host}"`);
    return fetchContent(url, projectPath, [...agreed, host]);
}

const read = async (path: string, options = {}) => new Uint8Array(await (await open(path, options)).arrayBuffer());

/**
 * Starts with the methods of the client and replaces those that need a question, another way for
 * the data, or a callback in this window.
 */
const reachedFiles: ProjectFiles = {
    ...files,
    fetch: (url, projectPath) => fetchContent(url, projectPath),
    read: path => read(path),
    // The option is the text 'true' because it becomes a part of the query.
    readBeside: path => read(path, { refusesLink: 'true' }),
    readPieces: async function* (path) {
        // Hands on the pieces as they arrive, where `read` waits for the whole file.
        yield* (await open(path)).body!;
    },
    // The limit itself still goes as a message. The length counts UTF-16 units for a string and
    // bytes for an array.
    write: (path, data: string | Uint8Array<ArrayBuffer>) => (data.length > LONGEST_IN_MESSAGE ? saveFile(new Blob([data]), path) : files.write(path, data)),
    writeBeside: (path, data: string | Uint8Array<ArrayBuffer>) => (data.length > LONGEST_IN_MESSAGE ? saveFile(new Blob([data]), path, { replacesLink: true }) : files.writeBeside(path, data)),
    noteSaving,
    watch(path, onChange) {
        const watchId = ++lastWatch;
        // Set before the main process is asked to watch, so that an early change finds its
        // callback.
        watches.set(watchId, onChange);
        void files.watch(watchId, path);
        return () => {
            watches.delete(watchId);
            void files.unwatch(watchId);
        };
    }
};

// On Windows a path alone can lead to another computer, so there the files are wrapped with the
// question about shared folders.
provideProjectFiles(mirror(applicationInfo).platform === 'win32' ? guardShares(reachedFiles, agreeToShares) : reachedFiles);

provideAgreements({
    // The first entry of the pair keeps the kinds of agreement apart, so the same digest can stand
    // for a dashboard and for an own project without mixing them up.
    has: digest => agreements.isAgreed([DASHBOARD, digest]),
    add: digest => agreements.remember([DASHBOARD, digest]),
    follow: agreements.follow,
    // The digest is looked up only when the file service doesn't already count the path as an own
    // project.
    isOwn: async (digest, path) => (await files.isOwnProject(path)) || agreements.isAgreed([OWN_PROJECT, digest]),
    keepOwn: digest => agreements.remember([OWN_PROJECT, digest]),
    getSecret: () => agreements.getSecret()
});

const copied = mirror(projectClipboardMirror);
const clipboard = mainProcess.client(projectClipboardService);
/** On its way to the other windows. In this one a paste may follow at once. */
const justCopied = observable.box<string | undefined>(undefined);

provideProjectClipboard({
    get text() {
        // Only undefined gives way to the mirror, so an empty text that was just copied still
        // counts.
        return justCopied.get() ?? copied.text;
    },
    write(text) {
        const keep = (kept: string | undefined) => runInAction(() => justCopied.set(kept));
        keep(text);
        // Gives way to the mirror once the write has ended, well or not, but only if nothing newer
        // was copied. After "a" and then "b", the end of the first write finds "b" in the box and
        // leaves it.
        void clipboard.write(text).finally(() => justCopied.get() === text && keep(undefined));
        // Other programs get the text. A window that isn't in front may not write there, and needn't.
        void navigator.clipboard.writeText(text).catch(() => {});
    }
});
