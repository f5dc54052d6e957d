import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { readCommandSet } from '../common/extension/instrument-extensions-service.ts';
import { buildInWorker } from '../common/extension/instrument-package.ts';
import { convertBmpToPng, detectTableType } from '../common/files/file-services.ts';

/**
 * What would hold up the instruments if the main process did it itself. Their code is loaded with the first use: the
 * thread that reads what the first view shows has to start fast.
 */
export const instrumentWorkerServices: WorkerService[] = [
    implement(readCommandSet, async ({ folder, docsUrl }) => {
        const { loadCommandsFromExtensionFolder } = await import('./extension/load-commands.ts');
        return new TextEncoder().encode(JSON.stringify(await loadCommandsFromExtensionFolder(folder, docsUrl)));
    }),
    implement(buildInWorker, async file => (await import('./extension/build-instrument-extension.ts')).buildInstrumentExtension(file)),
    implement(convertBmpToPng, async bytes => (await import('./files/bmp-to-png.ts')).bmpToPng(bytes)),
    implement(detectTableType, async bytes => (await import('../common/files/file-type.ts')).detectFileType(bytes))
];
