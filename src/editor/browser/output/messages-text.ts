/*
 * Turns a tree of messages into indented plain text for copying. Without a start message the whole
 * list is written; with one, `find` walks down, gathering the group names on the way, and hands
 * over to `write`. `write` and `writeGroup` call each other and append to the shared `lines`.
 */
import { type Message, MessageType } from '../../../project/common/model/message.ts';

/** Messages as lines of text, indented by their groups; with a start message only what that one holds. */
export function collectMessagesText(messages: readonly Message[], start?: Message): string {
    const lines: string[] = [];
    const indent = (level: number) => ' '.repeat(4 * level);

    const write = (message: Message, level: number, path: readonly string[]) => {
        // Search results produce no line. A path that is still pending gets a line of its own,
        // with the message one level deeper.
        if (message.messages) writeGroup(message, level, path);
        else if (message.type !== MessageType.SEARCH_RESULT) {
            if (path.length) lines.push(indent(level) + path.join(' / '));
            lines.push(indent(path.length ? level + 1 : level) + message.text);
        }
    };
    const writeGroup = ({ text, messages = [] }: Message, level: number, path: readonly string[]) => {
        // A group with a single entry writes no heading yet but passes its name on, so A holding
        // only B gives "A / B".
        if (messages.length === 1) return write(messages[0]!, level, [...path, text]);
        lines.push(indent(level) + [...path, text].join(' / '));
        for (const message of messages) write(message, level + 1, []);
    };
    const find = (message: Message, path: readonly string[]) => {
        const inside = [...path, message.text];
        if (message.id !== start!.id) for (const child of message.messages ?? []) find(child, inside);
        else if (!message.messages) write(message, 0, path);
        else for (const child of message.messages) write(child, 0, inside);
    };
    for (const message of messages) {
        if (start) find(message, []);
        else write(message, 0, []);
    }
    return lines.join('\n');
}
