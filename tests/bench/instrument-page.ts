/*
 * Answers the bench service from inside a page. One handler opens a connection to an instrument
 * and times rounds of MEAS? queries over it, and the other hands the same number of queries to a
 * flow.
 */
import { queryByFlow } from './query-by-flow.ts';
import { mainProcess } from '../../src/platform/browser/messages/main-process.ts';
import { IpcConnection } from '../../src/instrument/browser/ipc-connection.ts';
import { instrumentBenchService, QUERIES_PER_ROUND } from './instrument-bench-service.ts';

mainProcess.serve(instrumentBenchService, {
    query: async (_, id, rounds) => {
        const connection = new IpcConnection({
            id,
            commandsProtocol: 'SCPI',
            lastConnection: undefined,
            getQueryResponseType: async () => undefined,
            isCommandSendsBackDataBlock: async () => false
        });
        await connection.acquire(true);
        const times: number[] = [];
        for (let round = 0; round < rounds; round++) {
            const start = performance.now();
            for (let index = 0; index < QUERIES_PER_ROUND; index++) await connection.query('MEAS?');
            // Each entry is the mean time of one query in milliseconds, so the caller gets as many
            // numbers as it asked for rounds.
            times.push((performance.now() - start) / QUERIES_PER_ROUND);
        }
        connection.release();
        return times;
    },
    queryByFlow: (_, id, rounds) => queryByFlow(id, rounds * QUERIES_PER_ROUND)
});
