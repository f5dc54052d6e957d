/*
 * Commands that answer late, in pieces, too often, partly or not at all, to try out how a client
 * copes. They mix two ways out: context.send puts bytes on the line at once, and the returned
 * value is the regular answer that follows. Pauses between the two make the faults visible. The
 * block commands share patternBytes for their content and lengthOf for their size.
 */
import { toBlock } from './message-units.ts';
import { command, type CommandContext, CommandError, numberParameter } from './simulated-command.ts';

const PIECE = 64 * 1024;

/** Bytes that differ from place to place, so that lost or doubled pieces show. */
function patternBytes(length: number): Uint8Array {
    // The row length 251 doesn't divide the 65,536 bytes of a piece. The next piece therefore
    // starts 25 places further in the pattern, and a lost or doubled one breaks the sequence.
    const row = Uint8Array.from({ length: 251 }, (_, index) => index);
    const bytes = new Uint8Array(length);
    // The last row is cut to what still fits, since set throws when it would run past the end. For
    // a length of 300 the second row gives 49 bytes.
    for (let offset = 0; offset < length; offset += row.length) bytes.set(row.subarray(0, length - offset), offset);
    return bytes;
}

/**
 * Rounds and then clamps to 0 to 200,000,000, so a mistyped size can't ask for more memory than
 * that.
 */
const lengthOf = (context: CommandContext, fallback: number) => Math.min(Math.max(Math.round(numberParameter(context, 0, fallback)), 0), 200_000_000);

async function stream(context: CommandContext) {
    const count = numberParameter(context, 0, 100);
    const pause = 1000 / numberParameter(context, 1, 10);
    const start = Date.now();
    for (let sent = 0; sent < count; ) {
        // Counts from the start time instead of from the last wait, so late timers don't slow the
        // rate. At 10 lines a second, 250 ms after the start, 3 lines are due, and those not yet
        // sent go out together.
        const due = Math.min(Math.floor((Date.now() - start) / pause) + 1, count);
        let lines = '';
        for (; sent < due; sent++) lines += `${context.model.measure(0).voltage.toFixed(4)}\n`;
        context.send(lines);
        // Waits at least 1 ms. At 5000 lines a second the pause is 0.2 ms, and each round then
        // sends several lines.
        await context.wait(Math.max(pause, 1));
    }
}

/** Everything that makes life with real instruments hard, on request. */
export const FAULT_COMMANDS = [
    command(':SIMulate:SLOW?', 'SIMulate:SLOW? [<ms>]', 'answers "done" after a while (2000 ms)', async context => {
        await context.wait(numberParameter(context, 0, 2000));
        return 'done';
    }),
    command(':SIMulate:SPLit?', 'SIMulate:SPLit? [<ms>]', 'answers 1234.5 in two pieces with a pause between them (500 ms)', async context => {
        context.send('12');
        await context.wait(numberParameter(context, 0, 500));
        return '34.5';
    }),
    command(':SIMulate:TWICe?', 'SIMulate:TWICe? [<ms>]', 'answers "first", and after a pause "second" (0 ms)', async context => {
        context.send('first\n');
        await context.wait(numberParameter(context, 0, 0));
        return 'second';
    }),
    command(':SIMulate:SILent?', 'SIMulate:SILent?', 'never answers', () => {}),
    command(':SIMulate:ERRor', 'SIMulate:ERRor', 'answers with an "**ERROR" line; so does everything mistyped', () => {
        throw new CommandError(-240, 'Simulated hardware error');
    }),
    command(':SIMulate:BLOCk?', 'SIMulate:BLOCk? [<bytes>]', 'answers with a block (10 MB)', context => toBlock(patternBytes(lengthOf(context, 10_000_000)))),
    command(':SIMulate:BLOCk:SLOW?', 'SIMulate:BLOCk:SLOW? [<bytes>]', 'a block that comes at about 1 MB a second (5 MB)', async context => {
        const block = toBlock(patternBytes(lengthOf(context, 5_000_000)));
        // One piece of 64 KB every 60 ms makes about 1.09 MB a second. The default block of
        // 5,000,009 bytes, header included, takes 77 pieces.
        for (let offset = 0; offset < block.length; offset += PIECE) {
            context.send(block.subarray(offset, offset + PIECE));
            await context.wait(60);
        }
        return '';
    }),
    command(':SIMulate:BLOCk:HALF?', 'SIMulate:BLOCk:HALF? [<bytes>]', 'half a block, then silence (1 MB)', context => {
        const block = toBlock(patternBytes(lengthOf(context, 1_000_000)));
        // The header still announces the full length, so a reader waits for bytes that never come.
        // Of 1,000,009 bytes, 500,004 are sent, as subarray drops the fraction.
        context.send(block.subarray(0, block.length / 2));
    }),
    command(':SIMulate:STReam', 'SIMulate:STReam [<lines>[,<lines a second>]]', 'sends readings unasked (100, 10 a second)', stream),
    command(':SIMulate:DROP', 'SIMulate:DROP', 'ends the connection', context => context.drop()),
    command(':SIMulate:DROP?', 'SIMulate:DROP?', 'ends the connection in mid-answer', context => {
        context.send('12');
        context.drop();
    })
];
