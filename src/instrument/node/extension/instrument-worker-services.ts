import { implement, type WorkerService } from '../../../platform/node/workers/worker-services.ts';
import { readCommandSet } from '../../common/extension/instrument-extensions-service.ts';
import { loadCommandsFromExtensionFolder } from './load-commands.ts';

/** What would hold up the instruments if the main process did it itself. */
export const instrumentWorkerServices: WorkerService[] = [
    implement(readCommandSet, ({ folder, docsUrl }) => loadCommandsFromExtensionFolder(folder, docsUrl))
];
