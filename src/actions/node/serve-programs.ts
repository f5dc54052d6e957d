/*
 * Runs programs and Python scripts for a page, with their input and outputs joined to its streams,
 * and completes with what runProgram returns. A script is either a file of the user or a text,
 * which is written to a temporary folder that lasts as long as the run.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { getFileName } from '../../base/common/file-names.ts';
import { getTempDirPath } from '../../base/node/files.ts';
import { findProgram } from '../../base/node/programs/find-program.ts';
import type { PageConnection, Pages } from '../../platform/node/messages/pages.ts';
import { PYTHON_SETTINGS, PYTHONS } from '../../platform/node/system/python.ts';
import { type ProgramStreams, programsService } from '../common/processes/programs-service.ts';
import { type ProgramEnds, runProgram } from './run-program.ts';

/** Scripts are asked to end, and made to after this time in milliseconds. */
const TIME_TO_END = 2000;

/**
 * When none is found, the first name is tried all the same.
 */
const pythonOfTheSystem = (): string => PYTHONS.find(name => findProgram(name)) ?? PYTHONS[0]!;

export function servePrograms(pages: Pages): void {
    pages.serve(programsService, {
        // With no time to end, the program is ended as soon as its input is over.
        run: (page, program, args, streams) => runProgram(program, args, openEnds(page, streams), 0),
        runPython: async (page, { text, path, name }, interpreter, streams) => {
            const ends = openEnds(page, streams);
            // Only the user can read or replace what stands in such a folder.
            const folder = text === undefined ? undefined : await getTempDirPath();
            try {
                // An empty text still counts as a script, because only undefined selects the path.
                const script = folder ? join(folder.path, getFileName(name)) : path!;
                if (folder) await writeFile(script, text!);
                return await runProgram(interpreter || pythonOfTheSystem(), [script], ends, TIME_TO_END, { environment: PYTHON_SETTINGS, folder: folder?.path });
            } finally {
                // If writing the script fails, runProgram never starts and can't end the input
                // itself.
                ends.input.end();
                await folder?.remove();
            }
        }
    });
}

/**
 * Compared with undefined because 0 would be a number too; an output left out is ignored by
 * runProgram.
 */
const openEnds = (page: PageConnection, { input, output, errors }: ProgramStreams): ProgramEnds => ({
    input: page.stream(input),
    output: output === undefined ? undefined : page.stream(output),
    errors: errors === undefined ? undefined : page.stream(errors)
});
