/*
 * A browser drops something only where the page has told it before that this is possible. Who lets go sooner, as quick hands do, would drop
 * it nowhere. Whoever takes drops imports this, and listens to "dragover" and "drop" alone. (Tests of what imports it run without a page.)
 */

/** Within so many milliseconds the browser may not have heard the page's answer; nobody changes his mind so fast. */
const UNHEARD = 150;

/** What is being dragged out of this page holds this, and can be dropped where it is since then. */
let carried: Map<string, string> | undefined;
let acceptedSince: number | undefined;
/** The keys that were held when it was last moved: with the button, hands let go of them, too. */
let keys: Pick<DragEvent, 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey'>;

const rememberKeys = ({ ctrlKey, shiftKey, altKey, metaKey }: DragEvent) => (keys = { ctrlKey, shiftKey, altKey, metaKey });

/** The browser asks when the pointer comes in, and again with each move after it. The first question is asked as the second. */
function askAtOnce(event: DragEvent): void {
    if (!event.target?.dispatchEvent(new DragEvent('dragover', event))) event.preventDefault();
}

/** Later nobody can read what is carried, but where it is dropped. */
function remember(event: DragEvent): void {
    const { dataTransfer } = event;
    rememberKeys(event);
    const data = (carried = new Map<string, string>());
    acceptedSince = undefined;
    const setData = dataTransfer!.setData.bind(dataTransfer);
    dataTransfer!.setData = (type, text) => {
        data.set(type, text);
        setData(type, text);
    };
}

/** The page has answered when all have heard the question, and some keep it to themselves. */
function noticeAnswer(event: DragEvent): void {
    rememberKeys(event);
    setTimeout(() => {
        const isAccepted = event.defaultPrevented && event.dataTransfer?.dropEffect !== 'none';
        acceptedSince = isAccepted ? (acceptedSince ?? performance.now()) : undefined;
    });
}

/** Drops what was let go before the browser had an answer. */
function dropLate({ clientX, clientY, dataTransfer }: DragEvent): void {
    const data = carried;
    carried = undefined;
    const isHeard = acceptedSince !== undefined && performance.now() - acceptedSince > UNHEARD;
    const target = document.elementFromPoint(clientX, clientY);
    if (!data || !target || isHeard || dataTransfer?.dropEffect !== 'none') return;
    const { effectAllowed } = dataTransfer;
    const transfer = { effectAllowed, dropEffect: 'copy', types: [...data.keys()], files: [], items: [], getData: (type: string) => data.get(type) ?? '' };
    const send = (type: string) => {
        const event = new DragEvent(type, { bubbles: true, cancelable: true, clientX, clientY, ...keys });
        return target.dispatchEvent(Object.defineProperty(event, 'dataTransfer', { value: transfer }));
    };
    if (!send('dragover') && transfer.dropEffect !== 'none') send('drop');
}

globalThis.addEventListener?.('dragenter', askAtOnce, true);
globalThis.addEventListener?.('dragstart', remember, true);
globalThis.addEventListener?.('dragover', noticeAnswer, true);
globalThis.addEventListener?.('dragend', dropLate, true);
