/*
 * Lets one page at a time drive a Docker build through a service registered on `pages`, and offers
 * previews of finished builds beside it. `begin` makes the current job, or answers with the
 * project that is in the way; the other job calls find it again by page and id. Steps are chained
 * on the job's `work`, and their log lines and phases go back to the page as events. When a job
 * ends, its container is removed in the background, and the first step of the next job waits for
 * that. Previews need no job and are kept by address.
 */
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { PageConnection, Pages } from '../../../platform/node/messages/pages.ts';
import type { ContentHost } from '../../../platform/node/server/content-host.ts';
import { fullSimulatorService, type SimulatorNews, simulatorNewsEvent, type SimulatorProject } from '../../common/full-simulator/full-simulator-service.ts';
import { getBuildOutputPath } from './build-output.ts';
import { buildProject, extractBuild, hasBuildOutput } from './build-steps.ts';
import { checkDocker } from './docker-command.ts';
import { ABORTED, DockerJob, type DockerJobOptions } from './docker-job.ts';
import { LogSender } from './log-sender.ts';
import { answerPreview } from './preview.ts';
import { buildProjectInfo } from './project-info.ts';
import { cleanAll, cleanBuild, rememberBuild, setupProject, takeUpVolume } from './setup-volume.ts';

/**
 * Belongs to the page that began it. `work` is the tail of a chain, so awaiting it awaits the
 * steps queued before it too.
 */
interface Job {
    id: number;
    page: PageConnection;
    projectPath: string;
    docker: DockerJob;
    sender: LogSender;
    /** The step that is at work. */
    work: Promise<void>;
    disown(): void;
}

interface Options extends Omit<DockerJobOptions, 'log'> {
    /** The address of the simulator's sources; "" for none. */
    getRepository(): string;
}

/** Lets pages build projects for the simulator, one at a time, and show them. */
export function serveFullSimulator(pages: Pages, contentHost: ContentHost, options: Options): void {
    const { getRepository, ...dockerOptions } = options;
    // Counts up from 1 and never goes back, so a late call with the id of an ended job can't reach
    // its successor.
    let lastId = 0;
    let current: Job | undefined;
    /** A job that was stopped may still be leaving Docker. */
    let ended: Promise<unknown> = Promise.resolve();

    // Throws for a job that has ended and for one of another page, before anything is queued.
    const find = (page: PageConnection, id: number): Job => {
        if (current?.id !== id || current.page !== page) throw new Error(ABORTED);
        return current;
    };
    // Can be reached twice for a job, through the page and through the service, so a job that
    // isn't current is ignored. The container goes only after the aborted step has settled,
    // whether it failed or not.
    const end = (job: Job) => {
        if (current !== job) return;
        current = undefined;
        job.disown();
        job.docker.abort();
        ended = job.work.catch(() => {}).then(() => job.docker.removeContainer());
    };
    const tell = ({ id, page }: Job, news: { phase: string }) => page.emit(simulatorNewsEvent, { job: id, ...news } as SimulatorNews);
    /** The next job waits for all steps of this one, also if the page doesn't. */
    const perform = (page: PageConnection, id: number, step: (job: Job) => Promise<void>): Promise<void> => {
        const job = find(page, id);
        // A failed step leaves `work` rejected: if `checkDocker` fails, a `build` queued behind it
        // fails with the same error without starting.
        const before = job.work;
        // Whoever waits for a step has heard all that it said.
        return (job.work = before.then(() => step(job)).finally(() => job.sender.flush()));
    };

    const build = async (job: Job, project: SimulatorProject) => {
        const { docker, projectPath } = job;
        const repository = getRepository();
        if (!repository) throw new Error('The address of the simulator repository is not set.');
        const info = await buildProjectInfo(project, projectPath, repository, docker.log);
        // After this cleaning no last build is known, so `setupProject` does a full setup instead
        // of an incremental one.
        if (!(await takeUpVolume(info, docker))) {
            tell(job, { phase: 'Cleaning build cache...' });
            docker.log('Another project has built since last build - performing clean build first...');
            await cleanBuild(projectPath, docker);
        }
        tell(job, { phase: 'Setting up Docker environment...' });
        const setup = await setupProject(info, docker);
        tell(job, { phase: 'Building with Emscripten...' });
        // Tells a mistake in the code from an interruption: after a failure, `true` is run in the
        // container, and if that works the build is still remembered. A first build with a mistake
        // has `skipEmcmakeCmake` false, so it is remembered as not configured and the next one
        // configures again.
        let isCompiled = false;
        try {
            await buildProject(info, setup, docker);
            isCompiled = true;
        } finally {
            // A compiler that finds a mistake leaves everything in order. One that was stopped, by the user or with Docker, may not.
            if (isCompiled || (await docker.runInside(['true'], 'silent')).success) rememberBuild({ info, isCompiled, isConfigured: isCompiled || setup.skipEmcmakeCmake });
        }
        // Comes after the build is remembered, so a failure here doesn't cost the next build its
        // compiled files.
        tell(job, { phase: 'Extracting build files...' });
        await extractBuild(projectPath, docker);
    };

    pages.serve(fullSimulatorService, {
        begin: (page, projectPath) => {
            if (current) return { busyWith: current.projectPath };
            const id = ++lastId;
            const sender = new LogSender(lines => page.emit(simulatorNewsEvent, { job: id, lines }));
            const docker = new DockerJob({ ...dockerOptions, log: sender.log });
            const job: Job = { id, page, projectPath, docker, sender, work: ended.then(() => {}), disown: () => {} };
            // Set before the page gets its callback, because `end` does nothing for a job that
            // isn't current.
            current = job;
            job.disown = page.own(() => end(job));
            return { job: id };
        },
        checkDocker: (page, id) =>
            perform(page, id, async ({ docker }) => {
                const hasResources = ['Dockerfile', 'docker-compose.yml'].every(name => existsSync(join(dockerOptions.dockerBuildPath, name)));
                if (!hasResources) throw new Error('Docker build resources not found. Please ensure the docker-build folder is present.');
                if (!(await checkDocker(docker.log, docker.signal))) throw new Error('Docker is not available. Please install and start Docker Desktop.');
            }),
        build: (page, id, project) => perform(page, id, job => build(job, project)),
        clean: (page, id, what) => perform(page, id, ({ projectPath, docker }) => (what === 'all' ? cleanAll : cleanBuild)(projectPath, docker)),
        // Unlike the steps, this accepts an outdated id silently, and it returns without waiting
        // for the container to go.
        end: (page, id) => {
            if (current?.id === id && current.page === page) end(current);
        },
        ...makePreviews(contentHost)
    });
}

function makePreviews(contentHost: ContentHost) {
    /** By their addresses. */
    const previews = new Map<string, { close(): void; disown(): void }>();
    return {
        openPreview: async (page: PageConnection, projectPath: string) => {
            const folder = getBuildOutputPath(projectPath);
            if (!(await hasBuildOutput(folder, projectPath))) return undefined;
            const { url, close } = contentHost.serve(async path => {
                // Another project may have been built into the folder since.
                return (await hasBuildOutput(folder, projectPath)) ? answerPreview(folder, path) : undefined;
            });
            previews.set(url, { close, disown: page.own(close) });
            return url;
        },
        // An address that isn't in the map, such as one closed before, is ignored.
        closePreview: (_page: PageConnection, url: string) => {
            const preview = previews.get(url);
            previews.delete(url);
            preview?.close();
            preview?.disown();
        }
    };
}
