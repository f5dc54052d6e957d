import { getFileNameWithoutExtension } from '../../../base/common/file-names.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

const files = mainProcess.client(filesService);

const TYPES = { py: 'micropython', js: 'javascript' } as const;

/** Makes a file a script of the instrument, or the new code of the script with its name. False: it is no script. */
export async function importScript({ scriptsModel, navigationStore }: InstrumentAppStore, filePath: string): Promise<boolean> {
    const ending = /\.(py|js)$/i.exec(filePath)?.[1]?.toLowerCase() as keyof typeof TYPES | undefined;
    if (!ending) return false;
    await scriptsModel.importCode(getFileNameWithoutExtension(filePath), TYPES[ending], await files.readText(filePath));
    await navigationStore.navigateToScripts();
    return true;
}
