import { type BuildFolders, buildFoldersService } from '../../../build/common/build-folder.ts';
import { buildExtensions, buildProject, checkBuild } from '../../../build/common/project-build.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { provideProjectBuilder } from './build-commands.ts';

const service = mainProcess.client(buildFoldersService);

const PART = 1 << 20;

async function send(id: number, path: string, content: Uint8Array<ArrayBuffer>): Promise<void> {
    let start = 0;
    do await service.write(id, { path, part: content.subarray(start, start + PART), isLast: start + PART >= content.length });
    while ((start += PART) < content.length);
}

const buildFolders: BuildFolders = {
    async open(path) {
        const id = await service.open(path);
        return {
            write: (name, content) => send(id, name, typeof content === 'string' ? new TextEncoder().encode(content) : content),
            finish: () => service.finish(id),
            release: () => service.release(id)
        };
    }
};

provideProjectBuilder({ check: checkBuild, build: store => buildProject(store, buildFolders), buildExtensions });
