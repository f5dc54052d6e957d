/*
 * Lets a flow turn a stream into text or close it. Collecting passes on each piece of text as it
 * comes and continues the sequence when the stream has finished; closing destroys the stream and
 * continues at once.
 */
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import { FlowStream } from '../../../pages/common/running/flow-stream.ts';
import { runLater } from '../outside/run-later.ts';

const look = { icon: 'material:waves', componentHeaderColor: '#F6F6EB', properties: [{ name: 'stream', type: 'expression', valueType: 'any' }] } as const;

/* What isn't a stream is left alone. */
registerActionComponents('Dashboard Specific', [
    {
        ...look,
        name: 'CollectStream',
        outputs: [dataOutput('data', 'string')],
        execute: context => {
            const stream: unknown = context.evalProperty('stream');
            // Without a stream neither data nor the sequence output gets anything.
            if (!(stream instanceof FlowStream)) return;
            runLater(context, async later => {
                const { stop, finished } = stream.pipeText(text => later.passOn('data', text));
                // Ties the reading to the run, so that it doesn't outlast it; released once the
                // stream has finished by itself.
                const release = later.own(stop);
                await finished;
                release();
                later.propagateValueThroughSeqout();
            });
        }
    },
    {
        ...look,
        name: 'CloseStream',
        execute: context => {
            const stream: unknown = context.evalProperty('stream');
            // Here too the sequence stops if the value is no stream.
            if (!(stream instanceof FlowStream)) return;
            stream.destroy();
            context.propagateValueThroughSeqout();
        }
    }
]);
