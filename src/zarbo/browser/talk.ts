import { messageOf } from '../../base/common/error-message.ts';
import { makeTurns } from '../../base/common/turns.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { quoteText } from '../../instrument/common/scpi/command-line.ts';
import type { SendOptions } from '../../instrument/common/send-options.ts';
import type { UploadInstructions } from '../../instrument/common/upload-instructions.ts';
import { readFileNames } from '../common/folder-listing.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import type { ToastId, ToastUpdate } from '../../ui/browser/toast/toasts.ts';

/** Something on the start page that is busy while it talks to the instrument. */
export interface Talker {
    readonly instrument: InstrumentObject;
    setBusy(isBusy: boolean): void;
}

/** Does what `name` says for a part of the page, which is busy meanwhile. Nothing happens while the instrument isn't connected; a failure is told. */
export const work = (talker: Talker, name: string, job: () => Promise<void>): Promise<void> =>
    beBusy(talker, job, error => toast.error(`${name} has failed: ${messageOf(error)}`));

/** The same for a long job. One toast tells how it goes and, with what the job answers, how it ends, wherever the user looks. */
export async function workInSteps(talker: Talker, start: ToastUpdate, job: (tell: (step: ToastUpdate) => void) => Promise<ToastUpdate>): Promise<void> {
    let id: ToastId;
    const tell = (step: ToastUpdate) => toast.update(id, step);
    const end = (result: ToastUpdate) => tell({ ...result, isLoading: false, hideProgressBar: true });
    const doAll = async () => {
        id = toast.info(start.render, { ...start, autoClose: false });
        end(await job(tell));
    };
    await beBusy(talker, doAll, error => end({ render: messageOf(error), type: 'error', autoClose: 10_000 }));
}

async function beBusy(talker: Talker, job: () => Promise<void>, tellFailure: (error: unknown) => void): Promise<void> {
    if (!talker.instrument.isConnected) return;
    talker.setBusy(true);
    try {
        await job();
    } catch (error) {
        console.error(error);
        tellFailure(error);
    } finally {
        talker.setBusy(false);
    }
}

/** The lock itself would let the next job of an instrument wait for three seconds only. */
const inTurn = makeTurns<InstrumentObject>();

/** Has the instrument for itself during a job, one job of this page after the other. A reading gives way to others before each question. */
export function useConnection<Result>(
    instrument: InstrumentObject,
    { isRecorded, givesWay = false }: { isRecorded: boolean; givesWay?: boolean },
    job: (connection: IpcConnection) => Promise<Result>
): Promise<Result> {
    return inTurn(async () => {
        const connection = new (givesWay ? PatientConnection : IpcConnection)(instrument, 'its start page');
        await connection.acquire(isRecorded);
        try {
            return await job(connection);
        } finally {
            connection.release();
        }
    }, instrument);
}

/** Whoever waits for the instrument talks to it first, for as long as that takes. */
class PatientConnection extends IpcConnection {
    protected override async request(command: string, options?: SendOptions): Promise<unknown> {
        const { traceEnabled } = this;
        this.release();
        const isInLine = () => this.acquire(traceEnabled).then(() => false, error => messageOf(error) === 'timeout' || Promise.reject(error));
        while (await isInLine());
        return super.request(command, options);
    }
}

/** SCPI has it for a copy onto a file that exists, among others. */
const FILE_NAME_ERROR = '-257';

export const removeQuotes = (text: string): string => (text.length > 1 && text.startsWith('"') && text.endsWith('"') ? text.slice(1, -1) : text);

/** What the instrument has answered in place of what it was asked for. */
export class RefusedQuestion extends Error {}

/** The answer as a text, without its quotes. What the page asks for itself is no part of the history. */
export async function ask(connection: IpcConnection, question: string, options: Pick<SendOptions, 'timeout'> = {}): Promise<string> {
    const answer = await connection.query(question, { ...options, log: false });
    if (typeof answer === 'number') return String(answer);
    if (typeof answer === 'string') return removeQuotes(answer);
    throw new RefusedQuestion(describeError(answer) ?? `The instrument doesn't answer "${question}" with a text`);
}

/** Of an answer that is an error: its number and text. */
export const describeError = (answer: unknown): string | undefined => (answer as { error?: string } | undefined)?.error?.replace(/^\*\*ERROR:?\s*|;1$/g, '');

/** Completes when the instrument has done it, and fails when it hasn't. */
export async function order(connection: IpcConnection, command: string): Promise<void> {
    const error = describeError(await connection.query(`${command};*OPC?`));
    if (error !== undefined) throw new Error(error);
}

const deleteFile = (connection: IpcConnection, path: string): Promise<void> => order(connection, `MMEM:DEL ${quoteText(path)}`);

export async function deleteFiles(connection: IpcConnection, folder: string, files: readonly string[]): Promise<void> {
    for (const file of files) await deleteFile(connection, `${folder}/${file}`);
}

/** Puts a file in the place of another one, which some instruments refuse for as long as that is there. */
export async function replaceFile(connection: IpcConnection, from: string, to: string): Promise<void> {
    const move = () => order(connection, `MMEM:MOVE ${quoteText(from)}, ${quoteText(to)}`);
    try {
        await move();
    } catch (error) {
        if (!messageOf(error).startsWith(FILE_NAME_ERROR)) throw error;
        await deleteFile(connection, to);
        await move();
    }
}

/** The names of the files in a folder. An empty one would be no answer at all, so there is a second question. */
export async function listFolder(connection: IpcConnection, path: string): Promise<string[]> {
    const answer = await ask(connection, `MMEM:CAT? ${quoteText(path)};*OPC?`);
    if (!answer.endsWith(';1')) throw new RefusedQuestion(`The instrument doesn't tell what is in "${path}"`);
    return readFileNames(answer.slice(0, -2));
}

type UploadedFile = Pick<UploadInstructions, 'destinationFileName' | 'destinationFolderPath'> & Partial<UploadInstructions>;

/** Completes when the instrument has the file. */
export function upload(connection: IpcConnection, { defaultFileUploadInstructions }: InstrumentObject, file: UploadedFile): Promise<void> {
    if (!defaultFileUploadInstructions) return Promise.reject(new Error('This instrument takes no files'));
    return new Promise((resolve, reject) => connection.upload({ ...defaultFileUploadInstructions, ...file }, resolve, reason => reject(new Error(reason))));
}
