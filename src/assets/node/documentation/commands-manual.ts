import type { DocumentedCommand } from '../../common/documentation/documentation.ts';
import { getCommandFromSyntax, isPlace, readManual } from './manual-pages.ts';

const COMMAND = '_qel-zidi-cmd_';

/** Finds the commands of an instrument that doesn't speak SCPI: anchors in its manual mark them by their names. */
export async function readCommandsManual(folder: string): Promise<Omit<DocumentedCommand, 'parameters'>[]> {
    return (await readManual(folder)).flatMap(({ file, anchors }) => {
        let lastPlain: string | undefined;
        return anchors.filter(isPlace).flatMap(({ name, text }) => {
            if (name.startsWith(COMMAND)) return [{ name: getCommandFromSyntax(text), helpLink: `${file}#${lastPlain ?? name}` }];
            lastPlain = name;
            return [];
        });
    });
}
