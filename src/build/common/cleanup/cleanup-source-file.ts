import { type Decision, KnownNames } from './known-names.ts';

/*
 * Sources carry blocks for other configurations than the one that is built. What is decided already is resolved here; everything else
 * stays for the compiler.
 */

const DIRECTIVE = /^\s*#\s*(?:(if|elif)\s+(\S.*?)|(ifdef|ifndef)\s+(\w+)|(else|endif))\s*$/;
const INCLUDE = /^\s*#\s*include\s*[<"]([^>"]+)[>"]/;

interface Branch {
    keyword: string;
    /** The condition, or the name. */
    text: string;
    line: string;
    lines: string[];
}

/** Resolves the conditional blocks whose outcome the names decide, leaves out includes of these paths, and tidies blank lines. */
export function cleanupSourceFile(
    text: string,
    defines: readonly string[],
    undefines: readonly string[] = [],
    includePrefixes: readonly string[] = []
): string {
    const names = new KnownNames(defines, undefines);
    const isUnwanted = (line: string) => {
        const path = includePrefixes.length > 0 ? INCLUDE.exec(line)?.[1] : undefined;
        return path !== undefined && includePrefixes.some(prefix => path.startsWith(prefix));
    };
    const root: string[] = [];
    /** The blocks around the current line. */
    const open: Branch[][] = [];
    let lines = root;
    for (const line of text.split('\n')) {
        // Most lines of a large file are data.
        const directive = line.includes('#') ? DIRECTIVE.exec(line) : null;
        const keyword = directive?.[1] ?? directive?.[3] ?? directive?.[5];
        if (!keyword) {
            if (!line.includes('#') || !isUnwanted(line)) lines.push(line);
            continue;
        }
        const isStart = keyword.startsWith('if');
        if (!isStart && open.length === 0) lines.push(line);
        else if (keyword === 'endif') {
            const block = open.pop()!;
            lines = open.at(-1)?.at(-1)!.lines ?? root;
            append(lines, resolve(block, line, names));
        } else {
            const branch: Branch = { keyword, text: directive![2] ?? directive![4] ?? '', line, lines: [] };
            if (isStart) open.push([branch]);
            else open.at(-1)!.push(branch);
            lines = branch.lines;
        }
    }
    // A block without an end stays as it is.
    for (const { line, lines: inside } of open.flat()) append(root, [line, ...inside]);
    return tidyBlankLines(root);
}

function append(lines: string[], more: readonly string[]): void {
    for (const line of more) lines.push(line);
}

function resolve(block: readonly Branch[], endLine: string, names: KnownNames): string[] {
    let isTaken = false;
    const decided = block.map(branch => {
        const decision = isTaken ? false : decide(branch, names);
        isTaken ||= decision === true;
        return { branch, decision };
    });
    const possible = decided.filter(({ decision }) => decision !== false);
    if (possible[0]?.decision !== undefined) return possible[0].branch.lines;
    if (possible.length === 0) return [];
    if (possible.length === block.length) return [...block.flatMap(({ line, lines }) => [line, ...lines]), endLine];
    const rest = possible.flatMap(({ branch, decision }, position) => [introduce(branch, decision, position === 0), ...branch.lines]);
    return [...rest, '#endif'];
}

function decide({ keyword, text }: Branch, names: KnownNames): Decision {
    if (keyword === 'else') return true;
    if (keyword === 'if' || keyword === 'elif') return names.decide(text);
    const isDefined = names.isDefined(text);
    return keyword === 'ifdef' || isDefined === undefined ? isDefined : !isDefined;
}

function introduce({ keyword, text }: Branch, decision: Decision, isFirst: boolean): string {
    if (decision === true) return '#else';
    if (!isFirst) return `#elif ${text}`;
    return `#${keyword === 'elif' ? 'if' : keyword} ${text}`;
}

/** One blank line at most, and none at the start and at the end. */
function tidyBlankLines(lines: readonly string[]): string {
    const tidied: string[] = [];
    let blank = '';
    let blanks = 0;
    for (const line of lines) {
        if (!line.trim()) {
            blank = line;
            blanks++;
            continue;
        }
        const isFirst = tidied.length === 0;
        const hasRun = blanks > (isFirst ? 2 : 1);
        if (blanks > 0 && !isFirst) tidied.push(hasRun ? '' : blank);
        // The indentation goes with the blank lines before it.
        tidied.push(hasRun ? line.trimStart() : line);
        blanks = 0;
    }
    return tidied.join('\n');
}
