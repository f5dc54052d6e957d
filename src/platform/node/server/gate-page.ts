import { SANDBOX } from '../../common/foreign-pages.ts';

/**
 * A page of our own around one that others have written, in a process that isn't the window's. Whatever that page sends is unpacked here, and
 * waits here: a window gets plain texts, numbers and bytes, and the next ones when it has read those before.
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

let waiting = [];
let isReading = false;
function send() {
    if (isReading || waiting.length === 0) return;
    isReading = true;
    parent.postMessage(waiting.splice(0, 1000), '*');
}
function simplify(value) {
    if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength).slice();
    if (value instanceof ArrayBuffer || Array.isArray(value)) return new Uint8Array(value);
    return typeof value === 'string' ? value.slice(0, 100_000) : typeof value === 'number' ? value : undefined;
}
addEventListener('message', ({ source, data }) => {
    if (source === parent) {
        if (data.said) return frame.contentWindow.postMessage(data.said, '*');
        isReading = false;
    } else if (source === frame.contentWindow && typeof data === 'object' && data) {
        waiting.push(Object.fromEntries(Object.entries(data).slice(0, 10).map(([name, value]) => [name, simplify(value)])));
    }
    send();
});
</script>
`;
