import { existsSync } from 'node:fs';
import { readFile, realpath, stat, unlink, utimes } from 'node:fs/promises';
import { basename, dirname, join, relative, resolve, sep } from 'node:path';
import * as v from 'valibot';
import { sourceRootDir } from '../../base/node/application-folder.ts';
import { takeExclusively } from '../../base/node/exclusive.ts';
import { fileExists, makeFolder, writeBinaryData, writeTextFile } from '../../base/node/files.ts';
import { findRealPath, isGitsOwn, pathInside } from '../../base/node/paths-inside.ts';
import { nodeProjectFiles } from '../../project/node/project-files.ts';
import type { BuildFolder, FlowEngineFile, Orphans, PlannedFile } from '../common/build-folder.ts';

/** Lists what builds have written. */
const MANIFEST = '.qel-project-build';

const FILES = v.pipe(
    v.array(v.unknown()),
    v.transform(files => files.filter(file => typeof file === 'string'))
);

/** What the last build of a project has written, and when, in milliseconds. */
const BUILT_FILES = v.object({ files: FILES, time: v.number() });
type BuiltFiles = v.InferOutput<typeof BUILT_FILES>;

/**
 * What builds have written into each file. The list may come from anybody, like the project: that a file stands in it proves nothing, but
 * who names its content knew it. There are several while a build is under way.
 */
const DIGESTS = v.pipe(
    v.record(v.string(), v.array(v.string())),
    v.transform(digests => new Map(Object.entries(digests)))
);
type Digests = v.InferOutput<typeof DIGESTS>;

/** The files of the last build, whose project that was, and what other projects have built into the same folder. */
const MANIFEST_FORM = v.object({
    files: FILES,
    project: v.optional(v.string()),
    others: v.optional(v.record(v.string(), BUILT_FILES)),
    digests: v.optional(v.fallback(DIGESTS, () => new Map()))
});
type Manifest = v.InferOutput<typeof MANIFEST_FORM>;

/** Projects are named by their paths from the folder. Older lists name none. */
const UNNAMED = '';

/** Some disks take other spellings for the same name. */
const IS_MANIFEST = /^\.qel-project-build[. ]*$/i;

/** What builds have listed, but may not have written, is only replaced unasked when its content is kept elsewhere. */
export async function openBuildFolder(path: string, projectPath: string, isKeptElsewhere = async (_path: string) => false): Promise<BuildFolder> {
    await makeFolder(path);
    const folder = await realpath(path);
    const release = await takeExclusively(`build ${folder}`);
    return new LocalBuildFolder(folder, toSlashes(relative(folder, findRealPath(projectPath))), isKeptElsewhere, release);
}

/** Reads a source that comes with the application. */
export function readFlowEngine(name: FlowEngineFile): Promise<string> {
    const folder = name.startsWith('qel-gui-lite') ? 'qel-gui-lite' : 'qel-framework-amalgamation';
    return readFile(join(dirname(sourceRootDir()), 'resources', folder, name), 'utf8');
}

class LocalBuildFolder implements BuildFolder {
    /** Paths from the folder, in the form of the manifest. */
    private readonly written = new Set<string>();
    /** What this build is going to write, with the digests. */
    private planned = new Map<string, string>();
    /** The project that was the last to build a file, where that is another one. */
    private rivals: Map<string, string> | undefined;
    private work: Promise<unknown> = Promise.resolve();

    constructor(
        private readonly folder: string,
        private readonly project: string,
        private readonly isKeptElsewhere: (path: string) => Promise<boolean>,
        private readonly giveBack: () => Promise<void>
    ) {}

    /** Whoever builds can go at any time. What it has begun comes to its end before the next build begins. */
    async release(): Promise<void> {
        await this.work.catch(() => {});
        await this.giveBack();
    }

    async findOthersFiles(files: readonly PlannedFile[]): Promise<string[]> {
        const { digests, ...listed } = await this.readManifest();
        const built = new Set([listed.files, ...Object.values(listed.others ?? {}).map(other => other.files)].flat());
        const found: string[] = [];
        this.planned = new Map(files.map(({ path, digest }) => [this.toEntry(this.findTarget(path)), digest]));
        for (const { path, digest } of files) {
            const target = this.findTarget(path);
            const entry = this.toEntry(target);
            if (!(await fileExists(target)) || (await holdsOneOf(target, [digest, ...(digests?.get(entry) ?? [])]))) continue;
            if (!built.has(entry) || !(await this.isKeptElsewhere(target))) found.push(path);
        }
        return found;
    }

    write(path: string, content: string | Uint8Array): Promise<string | undefined> {
        const work = this.writeFile(path, content);
        this.work = work;
        return work;
    }

    finish(): Promise<Orphans> {
        const work = this.deleteOrphans();
        this.work = work;
        return work;
    }

    private async writeFile(path: string, content: string | Uint8Array): Promise<string | undefined> {
        const target = this.findTarget(path);
        if (this.written.size === 0) await this.listPlanned();
        const entry = this.toEntry(target);
        const hasChanged = await writeIfChanged(target, content);
        this.written.add(entry);
        const rival = this.rivals?.get(entry);
        return hasChanged && rival !== undefined ? resolve(this.folder, rival) : undefined;
    }

    /** The names of files stand in the project, which may come from anybody: none leads out of the folder, or says what builds may delete. */
    private findTarget(path: string): string {
        const target = pathInside(this.folder, path);
        if (dirname(target) === this.folder && IS_MANIFEST.test(basename(target))) throw new Error(`"${path}" can't be built: builds keep their own notes there`);
        return target;
    }

    private toEntry(target: string): string {
        return toSlashes(relative(this.folder, target));
    }

    /** A build can fail on its way, or end with the application: what it leaves is known as the work of builds all the same. */
    private async listPlanned(): Promise<void> {
        const manifest = await this.readManifest();
        const { own, others } = this.findOwn(manifest, await this.getLastTime(), new Set(this.planned.keys()));
        this.rivals ??= findRivals(own, others);
        const digests: Digests = new Map(manifest.digests);
        for (const [entry, digest] of this.planned) digests.set(entry, [...new Set([...(digests.get(entry) ?? []), digest])]);
        const hasChanged = await this.writeManifest([...new Set([...own.files, ...this.planned.keys()])], others, digests);
        if (hasChanged && own.files.length > 0) await utimes(this.manifest, own.time / 1000, own.time / 1000).catch(() => {});
    }

    private async deleteOrphans(): Promise<Orphans> {
        const manifest = await this.readManifest();
        const { own, others } = this.findOwn(manifest, await this.getLastTime(), this.written);
        const othersFiles = new Set(Object.values(others).flatMap(({ files }) => files));
        const orphans: Orphans = { deleted: [], changed: [], shared: [] };
        for (const entry of own.files) {
            if (this.written.has(entry) || !(await this.isOrphan(entry))) continue;
            const path = join(this.folder, entry);
            if (othersFiles.has(entry)) orphans.shared.push(entry);
            else if (!(await holdsOneOf(path, manifest.digests?.get(entry) ?? []))) orphans.changed.push(entry);
            else if (await unlink(path).then(() => true, () => false)) orphans.deleted.push(entry);
        }
        const digests: Digests = new Map([...(manifest.digests ?? [])].filter(([entry]) => othersFiles.has(entry)));
        for (const entry of this.written) if (this.planned.has(entry)) digests.set(entry, [this.planned.get(entry)!]);
        await this.writeManifest([...this.written], others, digests);
        return orphans;
    }

    /** What this project has built before, and what others have. */
    private findOwn({ files, project = UNNAMED, others }: Manifest, time: number, written: ReadonlySet<string>): { own: BuiltFiles; others: Record<string, BuiltFiles> } {
        const all = new Map(Object.entries(others ?? {})).set(project, { files, time });
        const isWritten = (file: string) => written.has(file);
        // A list without a project, or whose project has another name now, is that of the one which still writes some of its files.
        const isLost = (name: string) => name === UNNAMED || !existsSync(resolve(this.folder, name));
        const former = [...all].find(([name, built]) => isLost(name) && built.files.some(isWritten))?.[0];
        const name = all.has(this.project) ? this.project : (former ?? this.project);
        const own = all.get(name) ?? { files: [], time };
        all.delete(name);
        const remaining = Array.from(all, ([other, built]) => [other, isLost(other) ? { ...built, files: built.files.filter(file => !isWritten(file)) } : built] as const);
        return { own, others: Object.fromEntries(remaining.filter(([, built]) => built.files.length > 0)) };
    }

    private async getLastTime(): Promise<number> {
        return Math.round(await getTime(this.manifest));
    }

    private writeManifest(files: string[], others: Record<string, BuiltFiles>, digests: Digests): Promise<boolean> {
        const sorted = Object.fromEntries([...digests].sort(([a], [b]) => (a < b ? -1 : 1)));
        const manifest: v.InferInput<typeof MANIFEST_FORM> = { files: files.sort(), project: this.project, ...(Object.keys(others).length > 0 && { others }), digests: sorted };
        return writeIfChanged(this.manifest, JSON.stringify(manifest, undefined, 2));
    }

    /** A link in its place must not lead to a file of something else. */
    private get manifest(): string {
        return pathInside(this.folder, MANIFEST);
    }

    /** One that can't be read lists nothing: then nothing is deleted. */
    private async readManifest(): Promise<Manifest> {
        try {
            return v.parse(MANIFEST_FORM, JSON.parse(await readFile(this.manifest, 'utf8')));
        } catch {
            return { files: [] };
        }
    }

    /** Only a file of this folder, none of git's own, and none that was just written under another name, as where letter case doesn't count. */
    private async isOrphan(entry: string): Promise<boolean> {
        try {
            const path = pathInside(this.folder, entry);
            const place = relative(this.folder, await realpath(dirname(path)));
            if (place.split(sep).some(isGitsOwn) || !(await stat(path)).isFile()) return false;
            const identity = await identify(path);
            for (const other of this.written) if ((await identify(join(this.folder, other))) === identity) return false;
            return true;
        } catch {
            // It leads elsewhere, or it has gone already.
            return false;
        }
    }
}

function findRivals(own: BuiltFiles, others: Record<string, BuiltFiles>): Map<string, string> {
    const ownFiles = new Set(own.files);
    const byTime = Object.entries(others).sort(([, a], [, b]) => a.time - b.time);
    return new Map(byTime.flatMap(([project, { files, time }]) => files.filter(file => time > own.time || !ownFiles.has(file)).map(file => [file, project] as const)));
}

const toSlashes = (path: string): string => path.replaceAll(sep, '/');

/** 0 for what isn't there. */
const getTime = (path: string): Promise<number> =>
    stat(path).then(
        ({ mtimeMs }) => mtimeMs,
        () => 0
    );

async function holdsOneOf(path: string, digests: readonly string[]): Promise<boolean> {
    if (digests.length === 0) return false;
    const version = await nodeProjectFiles.findVersion(path, true).catch(() => undefined);
    return version?.digest !== undefined && digests.includes(version.digest);
}

async function identify(path: string): Promise<string> {
    const { dev, ino } = await stat(path, { bigint: true });
    return `${dev} ${ino}`;
}

/** What depends on a file is not to be built again for nothing. Answers whether it was written. */
async function writeIfChanged(path: string, content: string | Uint8Array): Promise<boolean> {
    const bytes = typeof content === 'string' ? Buffer.from(content) : content;
    const existing = await readOfSize(path, bytes.length);
    if (existing?.equals(bytes)) return false;
    await (typeof content === 'string' ? writeTextFile(path, content) : writeBinaryData(path, content));
    return true;
}

/** The content of a file that has this size. */
async function readOfSize(path: string, size: number): Promise<Buffer | undefined> {
    try {
        return (await stat(path)).size === size ? await readFile(path) : undefined;
    } catch {
        return undefined;
    }
}
