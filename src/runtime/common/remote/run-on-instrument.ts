import type { FlowInstrument, InstrumentTalk } from '../../../actions/common/instruments/instrument-value.ts';
import { quoteText } from '../../../instrument/common/scpi/command-line.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';

/** From here the bench instrument runs scripts and applets. */
const FOLDER = '/Scripts';

/** Completes when the instrument has the file. */
export function uploadToRun(
    { defaultFileUploadInstructions }: FlowInstrument,
    talk: InstrumentTalk,
    destinationFileName: string,
    source: Partial<Pick<UploadInstructions, 'sourceData' | 'sourceFilePath'>>
): Promise<void> {
    if (!defaultFileUploadInstructions) return Promise.reject(new Error('This instrument takes no files'));
    const instructions = { ...defaultFileUploadInstructions, ...source, destinationFileName, destinationFolderPath: FOLDER };
    return new Promise((resolve, reject) => talk.upload(instructions, resolve, error => reject(new Error(error))));
}

/** Ends what runs there now. */
export async function makeRoomToRun(talk: InstrumentTalk): Promise<void> {
    await talk.command('SYST:DEL 100');
    if (await stopRunning(talk)) await talk.command('SYST:DEL 100');
}

/** Answers whether something ran. Given a file, only that is stopped: somebody may have started another one meanwhile. */
export async function stopRunning(talk: InstrumentTalk, fileName?: string): Promise<boolean> {
    const running = await talk.query('SCR:RUN?');
    if (running === undefined || running === null || running === '' || running === '""') return false;
    if (fileName && isOther(String(running), fileName)) return false;
    await talk.command('SCR:STOP');
    return true;
}

/** An instrument may also answer with something else than a path. */
const isOther = (running: string, fileName: string) => running.includes('/') && !running.toLowerCase().includes(`/${fileName.toLowerCase()}`);

export async function run(talk: InstrumentTalk, fileName: string): Promise<void> {
    await talk.command(`SCR:RUN ${quoteText(`${FOLDER}/${fileName}`)}`);
}
