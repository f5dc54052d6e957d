import { type BuildFolders, buildFoldersService } from '../../../build/common/build-folder.ts';
import { buildExtensions, buildProject, checkBuild } from '../../../build/common/project-build.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { provideProjectBuilder } from './build-commands.ts';

const service = mainProcess.client(buildFoldersService);

const buildFolders: BuildFolders = {
    async open(path) {
        const id = await service.open(path);
        return {
            write: (name, content) => service.write(id, name, content),
            finish: () => service.finish(id),
            release: () => service.release(id)
        };
    }
};

provideProjectBuilder({ check: checkBuild, build: store => buildProject(store, buildFolders), buildExtensions });
