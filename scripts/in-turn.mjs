// Commands that set up at the same time would spoil each other's work.
import { mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** Names the process that is setting up. */
const turnFile = join(dirname(fileURLToPath(import.meta.url)), '../out/.setting-up');

/** In milliseconds. No set-up takes this long: another process has got the number of one that was ended meanwhile. */
const LONGEST_TURN = 20 * 60_000;

/** Does a step of the set-up when no other command does one. It may be done by then. */
export async function inTurn(work) {
    mkdirSync(dirname(turnFile), { recursive: true });
    for (let isTold = false; !takeTurn(); isTold = true) {
        if (!isTold) console.log('Another command is setting up Brivon; this one waits for it ...');
        await new Promise(resolve => setTimeout(resolve, 200));
    }
    const leave = () => rmSync(turnFile, { force: true });
    process.once('exit', leave);
    await work();
    process.off('exit', leave);
    leave();
}

function takeTurn() {
    try {
        writeFileSync(turnFile, String(process.pid), { flag: 'wx' });
        return true;
    } catch (error) {
        if (error.code !== 'EEXIST') throw error;
        if (isSettingUp()) return false;
        rmSync(turnFile, { force: true });
        return takeTurn();
    }
}

/** False when that process was ended in the middle, and left the file behind. */
function isSettingUp() {
    try {
        const id = Number(readFileSync(turnFile, 'utf8'));
        return id !== process.pid && process.kill(id, 0) && statSync(turnFile).mtimeMs > Date.now() - LONGEST_TURN;
    } catch (error) {
        return error.code !== 'ESRCH';
    }
}
