/*
 * Checks the copied text for a whole list and for one chosen message.
 */
import { expect, test } from 'vitest';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { collectMessagesText } from './messages-text.ts';

test('messages are copied with the groups around them', () => {
    const errors = ['e1', 'e2'].map(text => new Message(MessageType.ERROR, text));
    const messages = [Message.group('A', undefined, [Message.group('B', undefined, errors)]), new Message(MessageType.WARNING, 'w')];
    // A holds nothing but B, so both share one heading line, and the errors are indented once
    // below it.
    expect(collectMessagesText(messages)).toBe('A / B\n    e1\n    e2\nw');
    expect(collectMessagesText(messages, errors[0])).toBe('A / B\n    e1');
});
