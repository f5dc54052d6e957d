import { implement, type WorkerService } from '../../../platform/node/workers/worker-services.ts';
import { convertInWorker } from '../../common/fonts/lvgl/convert.ts';

/** The converter is large, and comes with the first font. */
export const fontWorkerServices: WorkerService[] = [implement(convertInWorker, async conversion => (await import('./convert-lvgl-font.ts')).convertHere(conversion))];
