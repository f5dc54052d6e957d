/*
 * Connects the chart features to pages: samples and CSV export through the page services,
 * measurements through an HTTP route. A measurement request is read and checked, its waveforms are
 * loaded, and a worker service calculates the binary answer.
 */
import * as v from 'valibot';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { HttpError, type HttpRoutes, readBody } from '../../platform/node/server/routes.ts';
import { MEASURE, type MeasurementRequest, measurementRequestSchema } from '../common/measurements/measurement-request.ts';
import { measure } from './measure.ts';
import { serveCsvExport } from './serve-csv-export.ts';
import { serveSamples } from './serve-samples.ts';
import { loadWaveform } from './waveforms.ts';

/**
 * In bytes: 1,048,576.
 */
const MAX_REQUEST = 1 << 20;

/** Lets pages draw and measure samples that stay here. */
export function serveCharts(pages: Pages, routes: HttpRoutes): void {
    serveSamples(pages);
    serveCsvExport(pages);
    routes.post(MEASURE, async ({ body }) => {
        const request = readRequest((await readBody(body, MAX_REQUEST)).toString());
        // The place of each input gives way to the shared bytes and description found there.
        // Inputs load side by side but keep their order, which matters because the first one
        // becomes the main input of the task.
        const inputs = await Promise.all(request.inputs.map(async ({ place, ...input }) => ({ ...input, ...(await loadWaveform(place)).shared })));
        return { type: 'application/octet-stream', body: await measure({ ...request, inputs }) };
    });
}

/**
 * Broken JSON and JSON that doesn't fit the schema both end as status 400.
 */
function readRequest(json: string): MeasurementRequest {
    try {
        return v.parse(measurementRequestSchema, JSON.parse(json));
    } catch (error) {
        throw new HttpError(400, `The request is malformed: ${(error as Error).message}`);
    }
}
