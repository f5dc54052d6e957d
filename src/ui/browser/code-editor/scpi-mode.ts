import { StreamLanguage, type StreamParser } from '@codemirror/language';

interface ScpiState {
    /** A mnemonic is part of a command's header until a blank ends it. */
    part: 'start' | 'header' | 'parameters';
}

/** SCPI commands and queries, with `{expressions}` and the assignment of an answer as scripts write them. */
const scpiParser: StreamParser<ScpiState> = {
    name: 'scpi',
    startState: () => ({ part: 'start' }),
    token(stream, state) {
        if (stream.sol()) state.part = 'start';
        if (stream.eatSpace()) {
            if (state.part === 'header') state.part = 'parameters';
            return null;
        }
        if (stream.match(/^"(?:[^"]|"")*"?/) || stream.match(/^'(?:[^']|'')*'?/)) return 'string';
        if (stream.match(/^\{[^}]*\}?/)) return 'meta';
        if (stream.match(/^\(@[^)]*\)?/) || stream.match(/^#H[\da-f]+/i) || stream.match(/^#\d+/)) return 'atom';
        if (stream.match(/^[-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?(?: ?[a-z]+)?/i)) return 'number';
        if (stream.match(/^\*?[a-z]\w*/i)) {
            if (state.part === 'parameters') return 'atom';
            state.part = 'header';
            return 'keyword';
        }
        const symbol = stream.next();
        if (symbol === ';' || symbol === '=') state.part = 'start';
        return symbol === '?' ? 'operator' : 'punctuation';
    }
};

export const scpiLanguage = StreamLanguage.define(scpiParser);
