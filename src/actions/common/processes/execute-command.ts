/*
 * Runs a program for a flow and joins its input and outputs to streams. The properties are checked
 * first, then the streams are opened, and the outputs that the flow uses are handed on before the
 * program is asked for. The sequence goes on at once, while the wait for the exit code continues
 * in the background and ends with the value of finished.
 */
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { optionalOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { programsService } from './programs-service.ts';

function readArguments(context: ComponentExecution): string[] {
    const value: unknown = context.evalProperty('arguments');
    if (!Array.isArray(value)) throw new Error('arguments is not an array');
    // findIndex gives -1 if all are strings. The message counts from 1, so a wrong first argument
    // is at position 1.
    const wrong = value.findIndex(argument => typeof argument !== 'string');
    if (wrong >= 0) throw new Error(`argument at position ${wrong + 1} is not a string`);
    return value;
}

/** The program runs on while the flow does, and ends with the run. */
function executeCommand(context: ComponentExecution): void {
    const command = readText(context, 'command', 'command is not a string');
    const args = readArguments(context);
    const input = mainProcess().openStream();
    // Gives the id of a new stream, or undefined for an output that the flow doesn't use, whose
    // content is then thrown away.
    const openOutput = (name: string) => {
        if (!context.isOutputUsed(name)) return undefined;
        const stream = mainProcess().openStream();
        context.propagateValue(name, new FlowStream(stream));
        return stream.id;
    };
    const streams = { input: input.id, output: openOutput('stdout'), errors: openOutput('stderr') };
    runLater(context, async later => {
        // Ending the input is what asks the program to end, so the run owns just this one stream.
        const release = later.own(() => input.end());
        try {
            // The value is null if the program was made to end.
            later.propagateValue('finished', await mainProcess().client(programsService).run(command, args, streams));
        } finally {
            release();
        }
    });
    // Doesn't wait for the program; a flow that needs its end uses finished.
    context.propagateValueThroughSeqout();
}

registerActionComponents('Dashboard Specific', [
    {
        name: 'ExecuteCommand',
        icon: 'material:terminal',
        componentHeaderColor: '#FFDFD3',
        properties: [
            { name: 'command', type: 'expression', valueType: 'string' },
            { name: 'arguments', type: 'expression', valueType: 'array:string' }
        ],
        outputs: [optionalOutput('stdout', 'stream'), optionalOutput('stderr', 'stream'), optionalOutput('finished', 'integer')],
        bodyPropertyCallback: ([command, args]) => `${command ?? ''}\n${args ?? ''}`,
        execute: executeCommand
    }
]);
