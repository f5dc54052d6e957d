import { mkdir, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';

/** Where the page of a project lies, beside its file. */
export const BUILD_OUTPUT = '.docker-build-output';

export const getBuildOutputPath = (projectPath: string): string => join(dirname(projectPath), BUILD_OUTPUT);

/** Has a folder for what is on its way to or from Docker. It lies beside the project, too: not every Docker sees the system's temporary files. */
export async function withTransferFolder(projectPath: string, work: (folder: string) => Promise<void>): Promise<void> {
    const folder = `${getBuildOutputPath(projectPath)}.new`;
    const remove = () => rm(folder, { recursive: true, force: true });
    await remove();
    await mkdir(folder, { recursive: true });
    await work(folder).finally(remove);
}
