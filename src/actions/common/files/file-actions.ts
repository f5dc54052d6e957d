/*
 * Registers actions that read, write and extend files through a service in the main process. Each
 * checks its properties first, so that wrong ones fail before a stream is opened. The content
 * travels through a stream whose id is given to the service, not in the call itself. The sequence
 * goes on only when both the call and the stream are done, so the next step can count on the file.
 */
import type { ActionComponentDefinition, PropertyDefinition } from '../../../pages/common/actions/action-definition.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { dataOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readWhole } from '../outside/whole-content.ts';
import { readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { type Encoding, ENCODINGS, flowFilesService } from './flow-files-service.ts';

/**
 * Asked for at each use, so that loading this module doesn't need the main process yet.
 */
const files = () => mainProcess().client(flowFilesService);

const expression = (name: string, valueType = 'string'): PropertyDefinition => ({ name, type: 'expression', valueType });
/**
 * For a, b and c this gives `"a", "b" or "c"`.
 */
const listed = (names: readonly string[]) => `${names.slice(0, -1).map(name => `"${name}"`).join(', ')} or "${names.at(-1)}"`;
const WITH_MARK = 'utf8-bom';
/**
 * The encoding with a mark is offered for writing only. `writeFile` turns it into "utf8" before
 * the service sees it.
 */
const ENCODINGS_TO_WRITE = [...ENCODINGS.slice(0, 9), WITH_MARK, ...ENCODINGS.slice(9)];
const encodingProperty = (names: readonly string[]): PropertyDefinition => ({ ...expression('encoding'), formText: listed(names) });

const look = { icon: 'material:description', componentHeaderColor: '#f1ffc4' };
const contentStep = { ...look, bodyPropertyName: 'filePath', defaults: { encoding: '"utf8"' } };

/**
 * Compares the exact spelling, so "UTF8" isn't taken for "utf8".
 */
function checkEncoding(encoding: string): Encoding {
    const known = ENCODINGS.find(name => name === encoding);
    if (!known) throw new Error(`Unsupported encoding value ${encoding}, supported: ${ENCODINGS.join(', ')}`);
    return known;
}

function readFile(context: ComponentExecution): void {
    const path = readText(context, 'filePath', 'filePath is not a string');
    const encoding = checkEncoding(readText(context, 'encoding', 'encoding is not a string'));
    runLater(context, async later => {
        const stream = mainProcess().openStream();
        const release = later.own(() => stream.end());
        // The reading side is set up before the service is asked to send. Both are awaited
        // together, since the bytes come while the call is still running, and a failure of either
        // ends the wait.
        const [bytes] = await Promise.all([readWhole(stream), files().read(path, encoding, stream.id)]).finally(release);
        // Whatever encoding was chosen, a text is expected here as UTF-8: the service is told the
        // encoding of the file, and only "binary" gives the bytes as they are. `ignoreBOM` keeps a
        // mark at the start in the text.
        later.propagateValue('content', encoding === 'binary' ? bytes : new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes));
        later.propagateValueThroughSeqout();
    });
}

/** Without a content nothing is opened: a value that is missing must not empty a file. */
function writeFile(context: ComponentExecution, how: 'write' | 'append'): void {
    const path = readText(context, 'filePath', 'filePath is not a string');
    const name = readText(context, 'encoding', 'encoding is not a string');
    // Only a file that is written anew can begin with the mark; in an append it would land amid
    // the content.
    const hasMark = how === 'write' && name === WITH_MARK;
    const encoding = checkEncoding(hasMark ? 'utf8' : name);
    const value: unknown = context.evalProperty('content');
    if (typeof value !== 'string' && !(value instanceof Uint8Array)) throw new Error('content is not a string');
    const isText = typeof value === 'string';
    // The mark is the character U+FEFF, which becomes three bytes in front of the text. Texts are
    // sent as UTF-8, bytes unchanged.
    const content = isText ? new TextEncoder().encode(hasMark ? `\uFEFF${value}` : value) : value;
    runLater(context, async later => {
        // `life` carries no content. It stays open while the writing goes on, so its end can be
        // told apart from that of `stream`, which comes when the whole content has been sent.
        const [stream, life] = [mainProcess().openStream(), mainProcess().openStream()];
        const release = later.own(() => life.end());
        // The bytes of a text in the encoding "binary" are its characters.
        const written = files()[how](path, isText && encoding === 'binary' ? 'latin1' : isText ? encoding : 'binary', stream.id, life.id);
        // The call and the sending run side by side, as the service takes the content while its
        // call is open. `life` is ended after a failure too.
        await Promise.all([written, stream.write(content).then(() => stream.end())]).finally(() => {
            release();
            life.end();
        });
        later.propagateValueThroughSeqout();
    });
}

const fileActions: ActionComponentDefinition[] = [
    {
        ...contentStep,
        name: 'FileRead',
        properties: [expression('filePath'), encodingProperty(ENCODINGS)],
        outputs: [dataOutput('content', 'any')],
        execute: readFile
    },
    {
        ...contentStep,
        name: 'FileWrite',
        icon: 'material:save',
        properties: [expression('filePath'), expression('content'), encodingProperty(ENCODINGS_TO_WRITE)],
        execute: context => writeFile(context, 'write')
    },
    {
        ...contentStep,
        name: 'FileAppend',
        icon: 'material:note_add',
        properties: [expression('filePath'), expression('content'), encodingProperty(ENCODINGS)],
        execute: context => writeFile(context, 'append')
    }
];
registerActionComponents('File', fileActions);
