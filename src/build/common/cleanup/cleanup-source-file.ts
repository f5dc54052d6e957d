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
    /** Runs of lines. */
    content: string[];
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
        const path = INCLUDE.exec(line)?.[1];
        return path !== undefined && includePrefixes.some(prefix => path.startsWith(prefix));
    };
    const root: string[] = [];
    /** The blocks around the current line. */
    const open: Branch[][] = [];
    let content = root;
    let end = 0;
    for (const { start, line } of findDirectiveLines(text)) {
        if (start > end) content.push(text.slice(end, start - 1));
        end = start + line.length + 1;
        const directive = DIRECTIVE.exec(line);
        const keyword = directive?.[1] ?? directive?.[3] ?? directive?.[5];
        const isStart = keyword?.startsWith('if');
        if (!keyword || (!isStart && open.length === 0)) {
            if (!isUnwanted(line)) content.push(line);
        } else if (keyword === 'endif') {
            const block = open.pop()!;
            content = open.at(-1)?.at(-1)!.content ?? root;
            content.push(...resolve(block, line, names));
        } else {
            const branch: Branch = { keyword, text: directive![2] ?? directive![4] ?? '', line, content: [] };
            if (isStart) open.push([branch]);
            else open.at(-1)!.push(branch);
            content = branch.content;
        }
    }
    if (end <= text.length) content.push(text.slice(end));
    // A block without an end stays as it is.
    for (const { line, content: inside } of open.flat()) root.push(line, ...inside);
    return tidyBlankLines(root.join('\n'));
}

/** The cleaned text as files hold it: C wants the line break behind the last line, which cleaning takes away. */
export const cleanupWithLastLineBreak = (...[text, ...settings]: Parameters<typeof cleanupSourceFile>): string =>
    cleanupSourceFile(text, ...settings) + (text.endsWith('\n') ? '\n' : '');

/** Nearly all lines of a large file are data, so nothing is done for each of them. */
function* findDirectiveLines(text: string): Generator<{ start: number; line: string }> {
    for (let sign = text.indexOf('#'); sign >= 0; ) {
        const start = text.lastIndexOf('\n', sign) + 1;
        const next = text.indexOf('\n', sign);
        const end = next < 0 ? text.length : next;
        if (!text.slice(start, sign).trim()) yield { start, line: text.slice(start, end) };
        sign = text.indexOf('#', end);
    }
}

function resolve(block: readonly Branch[], endLine: string, names: KnownNames): string[] {
    let isTaken = false;
    const decided = block.map(branch => {
        const decision = isTaken ? false : decide(branch, names);
        isTaken ||= decision === true;
        return { branch, decision };
    });
    const possible = decided.filter(({ decision }) => decision !== false);
    if (possible[0]?.decision !== undefined) return possible[0].branch.content;
    if (possible.length === 0) return [];
    if (possible.length === block.length) return [...block.flatMap(({ line, content }) => [line, ...content]), endLine];
    const rest = possible.flatMap(({ branch, decision }, position) => [introduce(branch, decision, position === 0), ...branch.content]);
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

/** One blank line at most, which takes the indentation behind it along, and none at the start and at the end. */
function tidyBlankLines(text: string): string {
    const tidied = text.replace(/\n(?:[^\S\n]*\n){2,}\s*/g, '\n\n').replace(/^(?:[^\S\n]*\n)+/, '');
    const end = tidied.indexOf('\n', tidied.trimEnd().length);
    return end < 0 ? tidied : tidied.slice(0, end);
}
