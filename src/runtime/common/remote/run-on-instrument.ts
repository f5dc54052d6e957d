import type { FlowInstrument, InstrumentTalk } from '../../../actions/common/instruments/instrument-value.ts';
import { getFileName, getValidFileNameFromFileName } from '../../../base/common/file-names.ts';
import { quoteText } from '../../../instrument/common/scpi/command-line.ts';
import type { UploadInstructions } from '../../../instrument/common/upload-instructions.ts';
import { md5 } from '../../../project/common/file/md5.ts';

/** From here the bench instrument runs scripts and applets. */
const FOLDER = '/Scripts';

/** Instruments understand fewer characters than computers. Where some are replaced, a few digits keep the files of two projects apart. */
export function getAppletFileName(projectPath: string): string {
    const name = getFileName(projectPath).replace(/\.qel-project$/i, '');
    const validName = getValidFileNameFromFileName(name);
    return `${validName === name ? name : `${validName}-${md5(name).slice(0, 6)}`}.app`;
}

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
