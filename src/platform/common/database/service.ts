import type * as v from 'valibot';
import { databaseBackend } from './database-backend.ts';

/** Work that a worker thread does: long reads of the database, compaction. Call it like a function, in any process. */
export interface Service<Input = any, Result = any> {
    (input: Input): Promise<Result>;
    readonly serviceName: string;
    readonly input: v.GenericSchema<any, Input>;
}

/**
 * Declares a service in a `common/` module: `service<Result>()(name, schema of the input)`. The work itself stands in a
 * `node/` module (`implement` in workers/worker-services.ts) that the worker's program lists.
 */
export function service<Result>() {
    return <Schema extends v.GenericSchema<any, any>>(name: string, input: Schema): Service<v.InferOutput<Schema>, Result> =>
        Object.assign((value: v.InferOutput<Schema>) => databaseBackend().runService(name, value) as Promise<Result>, {
            serviceName: name,
            input
        });
}
