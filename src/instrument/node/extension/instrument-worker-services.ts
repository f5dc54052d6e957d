import { implement, type WorkerService } from '../../../platform/node/workers/worker-services.ts';
import { convertBmpToPng } from '../../common/files/convert-bmp.ts';
import { readCommandSet } from '../../common/extension/instrument-extensions-service.ts';
import { bmpToPng } from '../files/bmp-to-png.ts';
import { loadCommandsFromExtensionFolder } from './load-commands.ts';

/** What would hold up the instruments if the main process did it itself. */
export const instrumentWorkerServices: WorkerService[] = [
    implement(readCommandSet, async ({ folder, docsUrl }) =>
        new TextEncoder().encode(JSON.stringify(await loadCommandsFromExtensionFolder(folder, docsUrl)))
    ),
    implement(convertBmpToPng, bmpToPng)
];
