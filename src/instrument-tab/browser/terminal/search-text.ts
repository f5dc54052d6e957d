import { parseIdentifier } from '../../../base/common/identifier.ts';

/** What to look up in the catalog for a command line: the header of its command, without what is assigned or put in. */
export function searchTextOf(line: string): string {
    const command = withoutTarget(line);
    if (command === undefined) return '';
    const [header = ''] = command.replace(/^=/, '').replace(/^\?/, '').trim().split(' ', 1);
    return header.replace(/\?$/, '').replace(/\{[^}]*\}/g, '');
}

/** The line without the variable or the expression in braces that it begins with; nothing while the braces are open. */
function withoutTarget(line: string): string | undefined {
    if (line.startsWith('{')) {
        const end = line.indexOf('}', 1);
        return end < 0 ? undefined : line.slice(end + 1).trim();
    }
    const assignment = line.indexOf('=', 1);
    const isAssigned = assignment > 0 && parseIdentifier(line.slice(0, assignment).trim());
    return isAssigned ? line.slice(assignment).trim() : line;
}
