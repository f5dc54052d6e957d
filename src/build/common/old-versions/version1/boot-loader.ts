/*
 * The program that loads firmware onto some boards takes three bytes 0x21, "!!!", for a command.
 */

const COMMAND_BYTE = 0x21;

/** Where a byte follows two others of the command. */
export function findCommands(data: Uint8Array): number[] {
    const positions: number[] = [];
    for (let at = 2; at < data.length; at++) if (data[at] === COMMAND_BYTE && data[at - 1] === COMMAND_BYTE && data[at - 2] === COMMAND_BYTE) positions.push(at);
    return positions;
}

/** The data without such commands. For pixels that makes no visible difference. */
export function fixDataForMegaBootloader(data: Uint8Array): Uint8Array<ArrayBuffer> {
    const fixed = new Uint8Array(data);
    for (const at of findCommands(data)) fixed[at] = COMMAND_BYTE - 1;
    return fixed;
}
