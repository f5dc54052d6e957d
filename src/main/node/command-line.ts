export interface CommandLine {
    /** The project to build without a window. */
    buildProject?: string;
    /** What a window would ask in a build is agreed to. */
    agrees: boolean;
    /** Opens no window: prints an address for a browser instead. */
    serve: boolean;
}

/** What the words behind the program's name ask for. */
export function parseCommandLine(words: readonly string[]): CommandLine {
    const build = words.indexOf('--build-project');
    const project = build < 0 ? undefined : words[build + 1];
    return { ...(project !== undefined && { buildProject: project }), agrees: words.includes('--yes'), serve: words.includes('--serve') };
}
