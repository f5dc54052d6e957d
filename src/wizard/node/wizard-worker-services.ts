/*
 * Ties the import of a definition to its worker service; the module that does the work is loaded
 * only when the service is called.
 */
import { implement, type WorkerService } from '../../platform/node/workers/worker-services.ts';
import { importDefinitionAsProject } from '../common/import-definition.ts';

export const wizardWorkerServices: WorkerService[] = [
    implement(importDefinitionAsProject, async ({ zipPath, projectPath }) => (await import('./import-definition.ts')).importDefinition(zipPath, projectPath))
];
