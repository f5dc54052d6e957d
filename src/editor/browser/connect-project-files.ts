import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { projectFilesService } from '../../project/common/store/project-files-service.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';

provideProjectFiles(mainProcess.client(projectFilesService));
