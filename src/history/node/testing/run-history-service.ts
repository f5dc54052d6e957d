import type { ServiceContext } from '../../../platform/node/workers/worker-services.ts';
import { historyWorkerServices } from '../history-worker-services.ts';

/** Does the work of a worker thread in this one. */
export function runHistoryService(name: string, input: unknown, context: ServiceContext): unknown {
    const { run } = historyWorkerServices.find(({ service }) => service.serviceName === name)!;
    return run(input, context);
}
