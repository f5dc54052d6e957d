/** Several SCPI commands, each on a line of its own, as one line with the same meaning. */
export function joinLines(text: string): string {
    const lines = text.split(/[\r\n]+/).map(line => line.trim().replace(/;$/, '')).filter(line => line !== '');
    // Without a colon, a command would belong to the subsystem of the one before it.
    return lines.map((line, index) => (index === 0 || /^[*:]/.test(line) ? line : `:${line}`)).join(';');
}
