import { MOST_AHEAD, SANDBOX } from '../../common/foreign-pages.ts';

/**
 * A page of our own around one that others have written, in a process that isn't the window's. Whatever that page sends is unpacked here, and
 * waits here: a window gets plain texts, numbers and bytes, no more at once than it reads in no time, and the next ones when it has read those
 * before. A page that is too far ahead goes, and the window gets nothing in place of messages.
 */
export const GATE_PAGE = `<!doctype html>
<meta charset="utf-8">
<style>
body { margin: 0; background: white }
iframe { display: block; width: 100vw; height: 100vh; border: 0 }
</style>
<body><script>
const frame = document.createElement('iframe');
frame.setAttribute('sandbox', '${SANDBOX}');
frame.src = location.hash.slice(1);
document.body.append(frame);

const MOST_AT_ONCE = 1_000_000;
let waiting = [];
let ahead = 0;
let isReading = false;
function send() {
    if (isReading || waiting.length === 0) return;
    isReading = true;
    let size = 0;
    let count = 0;
    while (count < waiting.length && size < MOST_AT_ONCE) size += sizeOf(waiting[count++]);
    ahead -= size;
    parent.postMessage(waiting.splice(0, count), '*');
}
// A message that holds nothing takes time, too.
const sizeOf = message => Object.values(message).reduce((sum, value) => sum + (value?.length ?? 0), 1000);
function simplify(value) {
    if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength).slice();
    if (value instanceof ArrayBuffer || Array.isArray(value)) return new Uint8Array(value);
    return typeof value === 'string' ? value.slice(0, 100_000) : typeof value === 'number' ? value : undefined;
}
function stop() {
    frame.remove();
    waiting = [];
    parent.postMessage(undefined, '*');
}
addEventListener('message', ({ source, data }) => {
    if (!frame.isConnected) return;
    if (source === parent) {
        if (data.said) return frame.contentWindow.postMessage(data.said, '*');
        isReading = false;
    } else if (source === frame.contentWindow && typeof data === 'object' && data) {
        const message = Object.fromEntries(Object.entries(data).slice(0, 10).map(([name, value]) => [name, simplify(value)]));
        waiting.push(message);
        ahead += sizeOf(message);
        if (ahead > ${MOST_AHEAD}) stop();
    }
    send();
});
</script>
`;
