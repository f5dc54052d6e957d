import { formatBytes } from '../../../../base/common/sizes.ts';
import type { FileStateMessage } from '../../../common/files/file-state.ts';
import { quoteText } from '../../../common/scpi/command-line.ts';
import type { UploadInstructions } from '../../../common/upload-instructions.ts';
import { CONF_FILE_TRANSFER_TIMEOUT_MS, FileTransfer } from './file-transfer.ts';
import type { LongOperationHost } from '../long-operation.ts';
import { toText } from '../received-text.ts';
import { UploadSource } from './upload-source.ts';

/** An instrument that answers, but never that it is done, has failed after this time, in milliseconds. */
const MAX_STEP_TIME = 6 * CONF_FILE_TRANSFER_TIMEOUT_MS;

/** In characters. No line that answers a step is longer: some instruments never end it. */
const LONGEST_LINE = 1 << 20;

const ERROR_MARK = '**ERROR';
/** The prompt that some instruments send after each answer can come later than the next question. */
const STEP_DONE = /^(?:.{0,200}>)?\s*1\s*$/;
const ENDLESS = `The answer is longer than ${formatBytes(LONGEST_LINE)} and has not ended`;
const UNREADABLE = "Can't read data from the file";

/**
 * Sends a file in chunks. Every step ends with "*OPC?", and the next one follows when the instrument has answered "1",
 * so that one command at most is on its way.
 */
export class FileUpload extends FileTransfer {
    readonly isListening = false;
    /** Settles when the instrument has the file, or never will. */
    readonly finished: Promise<void>;
    #settle: { resolve: () => void; reject: (error: Error) => void };
    #instructions: UploadInstructions;
    #source: UploadSource | undefined;
    #chunkIndex = 0;
    #isReading = false;
    #received = '';
    /** The last question, which some instruments say again before they answer it. */
    #asked = '';
    #echoes = false;
    /** Commands that others have sent meanwhile, each of which may still get an error; so many of them before the last step. */
    #passing: string[] = [];
    #passedBefore = 0;
    /** When the last step was done. */
    #stepTime = performance.now();

    /** Where the instrument says everything twice: what may come again. At first that's its answer to whoever asked before. */
    #repeatable: string | undefined = '1';
    #saysAllTwice: boolean;

    constructor(host: LongOperationHost, instructions: UploadInstructions, saysAllTwice: boolean) {
        super(host, 'instrument/file-upload');
        const { promise, ...settle } = withResolvers();
        this.finished = promise;
        this.#settle = settle;
        this.#instructions = instructions;
        this.#saysAllTwice = saysAllTwice;
        this.updateRow();
        void this.#start();
    }

    receive(bytes: Uint8Array, endOfMessage = false): undefined {
        if (this.isDone) return;
        this.stopWaiting();
        // Where messages have an end, the last line may have none.
        this.#received += toText(bytes) + (endOfMessage ? '\n' : '');
        if (!this.#isEchoComing()) this.#hearLines();
        if (this.#received.length > LONGEST_LINE + this.#asked.length) return void this.#breakOff('error', ENDLESS);
        this.awaitData(CONF_FILE_TRANSFER_TIMEOUT_MS);
    }

    hearPassing(command: string): void {
        this.#passing.push(command);
    }

    abort(): void {
        this.#breakOff('abort', 'Aborted');
    }

    protected override onTimeout(): void {
        this.#breakOff('timeout', 'timeout');
    }

    protected override message(): FileStateMessage {
        const { state, error } = this;
        const { sourceFilePath, chunkSize } = this.#instructions;
        const length = this.#source?.data.length ?? 0;
        const sent = Math.min(this.#chunkIndex * chunkSize, length);
        return {
            state,
            sourceFilePath: sourceFilePath || undefined,
            fileType: this.#source?.fileType,
            destinationFilePath: getDestinationPath(this.#instructions),
            error,
            ...(state === 'progress' && { dataLength: sent, expectedDataLength: length, transferSpeed: this.transferSpeed(sent) }),
            ...(state === 'success' && { dataLength: length })
        };
    }

    async #start(): Promise<void> {
        try {
            this.#source = await UploadSource.open(this.#instructions);
        } catch (error) {
            console.error(error);
            return this.#end('error', UNREADABLE);
        }
        if (this.isDone) return void this.#source.close();
        const { startCommandTemplate, fileSizeCommandTemplate } = this.#instructions;
        this.#send(fill(startCommandTemplate, '<file>', quoteText(getDestinationPath(this.#instructions))));
        this.#enter(fileSizeCommandTemplate ? 'upload-filesize' : 'upload-start');
        this.awaitData(CONF_FILE_TRANSFER_TIMEOUT_MS);
    }

    #hearLines(): void {
        const lines = this.#received.split(/\r?\n|\r/);
        this.#received = lines.pop()!;
        for (const part of lines.flatMap(line => line.split(';'))) {
            if (part !== '' && !this.isDone && !this.#isRepetition(part)) this.#hear(part);
        }
    }

    #isRepetition(part: string): boolean {
        const isSame = part === this.#repeatable;
        this.#repeatable = isSame ? undefined : part;
        return this.#saysAllTwice && isSame;
    }

    /** One part of an answer: "1" when a step is done, an error, or something that tells nothing. */
    #hear(part: string): void {
        const mark = part.indexOf(ERROR_MARK);
        const isStepDone = mark < 0 && STEP_DONE.test(part);
        if (isStepDone) {
            this.#stepTime = performance.now();
            this.#passing.splice(0, this.#passedBefore);
            this.#passedBefore = 0;
        } else if (performance.now() - this.#stepTime > MAX_STEP_TIME) return this.onTimeout();
        if (mark >= 0) {
            const passed = this.#takePassed();
            if (passed !== undefined && !this.#isLastStep) return this.#recordAnswer(part);
            const suspicion = passed === undefined ? '' : ` (perhaps because of "${passed}", which was sent meanwhile)`;
            this.error = part.slice(mark + ERROR_MARK.length + 2) + suspicion;
            this.#enter('upload-error');
        } else if (!isStepDone) {
            // The echo of somebody else's command is no answer at all.
            if (!this.#echoes || /^\s*\d/.test(part)) this.#ask('*OPC?');
        } else if (this.state === 'upload-filesize') {
            this.#send(fill(this.#instructions.fileSizeCommandTemplate, '<filesize>', String(this.#source!.data.length)));
            this.#enter('upload-start');
        } else if (this.state === 'upload-start' || this.state === 'progress') {
            this.state = 'progress';
            void this.#sendChunk();
        } else if (this.state === 'upload-finish') {
            this.#end('success');
        } else if (this.state === 'upload-error') {
            this.#end('error', this.error);
        }
    }

    /** A command that this error may belong to. If it is one of the upload after all, the next step fails too. */
    #takePassed(): string | undefined {
        this.#passedBefore = Math.max(this.#passedBefore - 1, 0);
        return this.#passing.shift();
    }

    get #isLastStep(): boolean {
        const { finishCommandTemplate, chunkSize } = this.#instructions;
        const isAllSent = this.#chunkIndex * chunkSize >= this.#source!.data.length;
        return this.state === 'upload-finish' || this.state === 'upload-error' || (this.state === 'progress' && isAllSent && !finishCommandTemplate);
    }

    #recordAnswer(message: string): void {
        this.host.activityLog.log({ oid: this.host.instrumentId, type: 'instrument/answer', message });
    }

    async #sendChunk(): Promise<void> {
        const { chunkSize, sendChunkCommandTemplate, finishCommandTemplate } = this.#instructions;
        const start = this.#chunkIndex * chunkSize;
        const length = Math.min(chunkSize, this.#source!.data.length - start);
        if (this.#chunkIndex > 0 && length <= 0) {
            if (!finishCommandTemplate) return this.#end('success');
            this.#send(finishCommandTemplate);
            return this.#enter('upload-finish');
        }
        // Some instruments say "1" more often than they are asked.
        if (this.#isReading) return;
        this.#isReading = true;
        let chunk: Uint8Array;
        try {
            chunk = await this.#source!.read(start, length);
        } catch (error) {
            console.error(error);
            return this.#end('error', UNREADABLE);
        } finally {
            this.#isReading = false;
        }
        if (this.isDone) return;
        const digits = String(chunk.length);
        this.#chunkIndex++;
        this.#send(fill(sendChunkCommandTemplate, '<chunk>', `#${digits.length}${digits}${toText(chunk)}`));
        this.updateRow();
    }

    #send(command: string): void {
        this.#passedBefore = this.#passing.length;
        this.#ask(`${command};*OPC?`);
    }

    #ask(question: string): void {
        // Some instruments end each answer with a prompt, which is no part of the next one. An error or a "1" may have begun.
        if (!/^[*1]/.test(this.#received)) this.#received = '';
        this.#asked = question;
        this.host.send(question);
    }

    /**
     * Takes out the echo of the last question, in which a chunk could have "1" on a line. Answers whether it has to come yet.
     * From those who echo, all before it is old: the user may have sent a command past the upload.
     */
    #isEchoComing(): boolean {
        const asked = this.#asked;
        if (asked === '') return false;
        const place = this.#received.indexOf(asked);
        const start = this.#received.trimStart();
        if (place >= 0 && (this.#echoes || start.startsWith(asked))) {
            this.#received = this.#received.slice(place + asked.length);
            this.#echoes = true;
        } else if (this.#echoes || (start !== '' && asked.startsWith(start))) return true;
        else if (start === '') return false;
        this.#asked = '';
        return false;
    }

    #enter(state: 'upload-filesize' | 'upload-start' | 'upload-finish' | 'upload-error'): void {
        this.state = state;
        this.updateRow();
    }

    /** An error that the instrument has told is the reason, whatever ends the upload after it. */
    #breakOff(state: 'error' | 'abort' | 'timeout', reason: string): void {
        if (this.isDone) return;
        if (this.state === 'upload-error') return this.#end('error', this.error);
        const { abortCommandTemplate } = this.#instructions;
        if (abortCommandTemplate && this.#source) this.host.send(abortCommandTemplate);
        this.#end(state, reason);
    }

    #end(state: 'success' | 'error' | 'abort' | 'timeout', reason = ''): void {
        if (this.isDone) return;
        this.state = state;
        if (state === 'error') this.error = reason;
        this.stopWaiting();
        this.updateRow(state === 'success' ? this.#source!.data : undefined);
        this.#source?.close().catch(console.error);
        if (state === 'success') this.#settle.resolve();
        else this.#settle.reject(new Error(reason));
        this.host.operationDone();
    }
}

/** The first placeholder replaced by the value, character by character. */
function fill(template: string, placeholder: string, value: string): string {
    return template.replace(placeholder, () => value);
}

function getDestinationPath({ destinationFileName, destinationFolderPath }: UploadInstructions): string {
    const name = destinationFileName.trim();
    const folder = destinationFolderPath.trim();
    return folder === '' || /[/\\]$/.test(folder) ? folder + name : `${folder}/${name}`;
}

function withResolvers() {
    let resolve!: () => void;
    let reject!: (error: Error) => void;
    const promise = new Promise<void>((onResolve, onReject) => {
        resolve = onResolve;
        reject = onReject;
    });
    return { promise, resolve, reject };
}
