import { implement, type WorkerService } from '../../../platform/node/workers/worker-services.ts';
import { readCommandsDocumentation, readScpiDocumentation } from '../../common/documentation/documentation.ts';

/** Manuals can be long, and come from anybody. */
export const documentationWorkerServices: WorkerService[] = [
    implement(readScpiDocumentation, async ({ folder, enums }) => (await import('./scpi-manual.ts')).readScpiManual(folder, enums)),
    implement(readCommandsDocumentation, async ({ folder }) => (await import('./commands-manual.ts')).readCommandsManual(folder))
];
