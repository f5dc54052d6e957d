import { sampleServices } from '../../charts/node/sample-services.ts';
import { historyWorkerServices } from '../../history/node/history-worker-services.ts';
import { transferServices } from '../../home/node/transfer/transfer-services.ts';
import { instrumentWorkerServices } from '../../instrument/node/instrument-worker-services.ts';
import { notebookWorkerServices } from '../../notebooks/node/notebook-worker-services.ts';
import { documentationWorkerServices } from '../../assets/node/documentation/documentation-worker-services.ts';
import { fontWorkerServices } from '../../assets/node/fonts/font-worker-services.ts';
import { databaseServices } from '../../platform/node/workers/database-services.ts';
import { scrapbookWorkerServices } from '../../scrapbook/node/scrapbook-worker-services.ts';
import { serveWorker } from '../../platform/node/workers/worker-services.ts';
import { wizardWorkerServices } from '../../wizard/node/wizard-worker-services.ts';

// All work that worker threads can be asked for. A feature adds its services here.
serveWorker([
    ...databaseServices,
    ...sampleServices,
    ...historyWorkerServices,
    ...notebookWorkerServices,
    ...instrumentWorkerServices,
    ...transferServices,
    ...documentationWorkerServices,
    ...fontWorkerServices,
    ...scrapbookWorkerServices,
    ...wizardWorkerServices
]);
