const PREFIXES = ['', 'K', 'M', 'G', 'T', 'P', 'E'];

/** A speed for people to read: 1000 bytes per second are "7.8 Kb/s". */
export function formatTransferSpeed(bytesPerSecond: number): string {
    return scale(bytesPerSecond * 8, 'b/s');
}

/** A size for people to read: 1536 bytes are "1.5 KB". */
export function formatBytes(count: number): string {
    return scale(count, 'B');
}

function scale(value: number, unit: string): string {
    let step = 0;
    for (; value > 1024 && step < PREFIXES.length - 1; step++) value /= 1024;
    return `${Math.round(value * 10) / 10} ${PREFIXES[step]}${unit}`;
}
