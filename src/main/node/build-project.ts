import { readFile } from 'node:fs/promises';

/** Builds a project without a window. Its lines go to the standard output; answers the exit status. */
export async function buildProject(filePath: string): Promise<number> {
    console.log(`Build project: ${filePath}`);
    try {
        JSON.parse(await readFile(filePath, 'utf8'));
        throw new Error('This version of Brivon does not build projects yet');
    } catch (error) {
        console.log(`Unhandled error: ${(error as Error).message}`);
        return 1;
    }
}
