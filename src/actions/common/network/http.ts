/*
 * Gives dashboards an HTTP action that sends a request and puts the status and the text of the
 * answer on its outputs. All properties are evaluated first, as the action executes; the request
 * itself then goes on in runLater, through httpService and a stream that carries the body of the
 * answer. The sequence goes on only once the whole body has been read. Any failure on the way is
 * thrown, and then the sequence output isn't used.
 */
import { textOfBytes } from '../../../base/common/text-of-bytes.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';
import { registerActionComponents } from '../../../pages/common/actions/define-actions.ts';
import { optionalOutput } from '../../../pages/common/components/connectors.ts';
import type { ComponentExecution } from '../../../pages/common/running/component-execution.ts';
import { mainProcess } from '../outside/main-process.ts';
import { readText } from '../outside/read-values.ts';
import { runLater } from '../outside/run-later.ts';
import { readWhole } from '../outside/whole-content.ts';
import { httpService } from './http-service.ts';

const METHODS = ['get', 'post', 'put', 'patch', 'delete', 'head', 'options', 'connect', 'trace'];
/**
 * Compared with the method as it is stored, in lower case, before it is turned into capitals for
 * the request.
 */
const METHODS_WITH_BODY = ['post', 'put', 'patch'];

/** Where the component's data has its headers: behind the method. */
const HEADERS = 4;

function readHeaders(context: ComponentExecution): [string, string][] {
    const headers: [string, string][] = [];
    for (let index = 0; index < context.getListParamSize(HEADERS); index++) {
        // An element of the list holds two expressions, the name at offset 0 and the value at
        // offset 4. The message counts from one, so index 0 is the "1. header".
        const read = (offset: number, what: string) =>
            context.evalListParamElementExpression(HEADERS, index, offset, `Failed to evaluate ${index + 1}. header ${what}`);
        const [name, value] = [read(0, 'name'), read(4, 'value')];
        // A header that lacks its name or its value is left out without an error.
        if (name && value) headers.push([String(name), String(value)]);
    }
    return headers;
}

function readBody(context: ComponentExecution): string {
    // Null and undefined count as an empty body, but a number or an object is refused, not
    // converted.
    const body: unknown = context.evalProperty('body') ?? '';
    if (typeof body !== 'string') throw new Error('Body is not a string');
    return body;
}

/** As the server names it. */
const characterSetOf = (contentType: string): string | undefined => /;\s*charset\s*=\s*"?([^\s;"]+)/i.exec(contentType)?.[1];

function request(context: ComponentExecution): void {
    const method = context.getStringParam(0) || 'get';
    const url = readText(context, 'url', 'Invalid URL property');
    const headers = readHeaders(context);
    // Spreading false adds nothing, so a get or delete has no body key, and its body expression
    // isn't even evaluated.
    const options = { method: method.toUpperCase(), url, headers, ...(METHODS_WITH_BODY.includes(method) && { body: readBody(context) }) };
    runLater(context, async later => {
        // Opened before the request because the service needs its id to send the body through it.
        const stream = mainProcess().openStream();
        const release = later.own(() => stream.end());
        try {
            const { status, statusText, contentType } = await mainProcess().client(httpService).request(options, stream.id);
            // A 404 throws here with the status text, or with the number if there is none, before
            // either output gets a value.
            if (status < 200 || status > 299) throw new Error(`Failed: ${statusText || status}`);
            later.propagateValue('status', status);
            // A content type that ends in charset="iso-8859-1" has the bytes read as iso-8859-1;
            // without a charset, textOfBytes gets undefined.
            later.propagateValue('result', textOfBytes(await readWhole(stream), characterSetOf(contentType)));
            later.propagateValueThroughSeqout();
        } finally {
            // Reached after success and failure alike. Ending the stream also gives up a request
            // whose body hasn't been read to its end.
            release();
            stream.end();
        }
    });
}

registerActionComponents('Dashboard Specific', [
    {
        name: 'HTTP',
        icon: 'material:http',
        componentHeaderColor: '#FFDFD3',
        properties: [
            { name: 'method', type: 'enum', enumItems: METHODS.map(id => ({ id, label: id.toUpperCase() })) },
            { name: 'url', type: 'expression', valueType: 'string' },
            {
                name: 'headers',
                type: 'list',
                properties: [
                    { name: 'name', type: 'expression', valueType: 'string' },
                    { name: 'value', type: 'expression', valueType: 'string' }
                ]
            },
            { name: 'body', type: 'expression', valueType: 'string', disabled: ([method]) => !METHODS_WITH_BODY.includes(method as string) }
        ],
        defaults: { method: 'get', body: '""' },
        // Fills in the method only where the JSON has none; one that is set stays.
        migrateProperties: (json: JsonObject) => void (json.method ??= 'get'),
        outputs: [optionalOutput('status', 'integer'), optionalOutput('result', 'string')],
        bodyPropertyCallback: ([method, url]) => `${String(method ?? '').toUpperCase()} ${(url as string) ?? ''}`,
        execute: request
    }
]);
