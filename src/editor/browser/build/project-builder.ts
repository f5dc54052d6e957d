/*
 * Provides the editor with a project builder whose file work is done by the main process. The
 * build itself runs here and gets an object that passes its calls on as messages. An opened folder
 * is known by its id, which goes along with each later call for it.
 */
import { partsOfText } from '../../../base/common/text-parts.ts';
import { type BuildFolders, buildFoldersService, type FileContent } from '../../../build/common/build-folder.ts';
import { buildExtensions } from '../../../build/common/extension-build.ts';
import { buildProject, checkBuild } from '../../../build/common/project-build.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { provideProjectBuilder } from './build-commands.ts';

const service = mainProcess.client(buildFoldersService);

const PART = 1 << 20;

/**
 * An array of 2,500,000 bytes gives parts of 1,048,576, 1,048,576 and 402,848. The test for a
 * start of 0 lets an empty array still yield one empty part.
 */
function* partsOf(content: FileContent): Generator<Uint8Array<ArrayBuffer>> {
    if (typeof content === 'string') for (const text of partsOfText(content, PART)) yield new TextEncoder().encode(text);
    else for (let start = 0; start === 0 || start < content.length; start += PART) yield content.subarray(start, start + PART);
}

async function send(id: number, path: string, content: FileContent): Promise<string | undefined> {
    // Each part waits for the one before, which keeps them in order.
    for (const part of partsOf(content)) await service.write(id, { path, part });
    // The call without a part follows them all, and its answer is the result of the whole write.
    return service.write(id, { path });
}

const buildFolders: BuildFolders = {
    findUnexpected: service.findUnexpected,
    expect: service.expect,
    async open(path, projectPath) {
        const id = await service.open(path, projectPath);
        return {
            findOthersFiles: files => service.findOthersFiles(id, [...files]),
            write: (name, content) => send(id, name, content),
            finish: () => service.finish(id),
            release: () => service.release(id)
        };
    },
    readFlowEngine: name => service.readFlowEngine(name)
};

provideProjectBuilder({ check: checkBuild, build: store => buildProject(store, buildFolders), buildExtensions: store => buildExtensions(store, buildFolders) });
