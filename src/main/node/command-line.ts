export interface CommandLine {
    /** The project to build without a window. */
    buildProject?: string;
    /** What a window would ask in a build is agreed to. */
    agrees: boolean;
    /** Opens no window: prints an address for a browser instead. */
    serve: boolean;
    /** The options were asked for, or one that there isn't. */
    usage?: { text: string; isAsked: boolean };
}

const OPTIONS: Record<string, string> = {
    '--serve': 'opens no window: prints an address for a browser instead',
    '--build-project': 'FILE builds a project without a window',
    '--reload-project': 'reads the open project anew, in the application that runs already',
    '--yes': 'agrees to what a window would ask in that build',
    '--help': 'tells these options'
};

/** What the words behind the program's name ask for. */
export function parseCommandLine(words: readonly string[]): CommandLine {
    const build = words.indexOf('--build-project');
    const project = build < 0 ? undefined : words[build + 1];
    const unknown = words.find(word => word.startsWith('-') && !(word in OPTIONS));
    const isAsked = words.includes('--help');
    return {
        ...(project !== undefined && { buildProject: project }),
        agrees: words.includes('--yes'),
        serve: words.includes('--serve'),
        ...((isAsked || unknown !== undefined) && { usage: { text: describeOptions(isAsked ? undefined : unknown), isAsked } })
    };
}

function describeOptions(unknown: string | undefined): string {
    const options = Object.entries(OPTIONS).map(([name, purpose]) => `  ${name.padEnd(17)}${purpose}`);
    return [...(unknown === undefined ? [] : [`There is no option "${unknown}".`]), 'Brivon opens the project or dashboard that is named last. Its options:', ...options].join('\n');
}
