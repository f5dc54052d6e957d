import { timingSafeEqual } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import { CALL_HEADER } from '../../common/start-record.ts';

/** What tells a request of our own pages from that of any other page, program or host name on this machine. */
export interface Identity {
    /** The one host, with its port where the address needs one. */
    host: string;
    cookieName: string;
    /** Every request of a page carries it, also what foreign markup or an option of a library makes the page ask for. */
    secret: string;
    /** Known to the application's own calls alone. */
    callWord: string;
}

export interface Refusal {
    status: number;
    reason: string;
}

type RequestHead = Pick<IncomingMessage, 'method' | 'headers'>;

const BODY_TYPES = ['application/json', 'application/octet-stream'];

/** Every request passes here before anything looks at its path. */
export function refuseRequest(request: RequestHead, identity: Identity): Refusal | undefined {
    const { method = 'GET', headers } = request;
    if (headers.host !== identity.host) return { status: 421, reason: 'This host is not served here' };
    if (headers['sec-fetch-site'] !== 'same-origin') return { status: 403, reason: 'Only pages of the application may ask' };
    if (!hasSecret(request, identity)) return { status: 401, reason: 'The secret of this start is missing' };
    if (method === 'GET' || method === 'HEAD') return;
    if (method !== 'POST') return { status: 405, reason: 'Only GET and POST are known' };
    if (headers.origin !== `http://${identity.host}`) return { status: 403, reason: 'Only pages of the application may ask' };
    const type = headers['content-type']?.split(';')[0]?.trim().toLowerCase() ?? '';
    if (!BODY_TYPES.includes(type)) return { status: 415, reason: `A body is ${BODY_TYPES.join(' or ')}` };
}

/** For all but what elements of pages load by themselves. */
export function refuseCall({ headers }: RequestHead, { callWord }: Identity): Refusal | undefined {
    const word = headers[CALL_HEADER];
    if (typeof word !== 'string' || !isSameText(word, callWord)) return { status: 403, reason: "Only the application's own calls may ask" };
}

/** The empty shell page holds nothing, so it alone is given without the secret, and only to a window that opens it itself. */
export function refuseShell({ method, headers }: RequestHead, identity: Identity): Refusal | undefined {
    if (headers.host !== identity.host) return { status: 421, reason: 'This host is not served here' };
    if (method !== 'GET') return { status: 405, reason: 'The page is only read' };
    const site = headers['sec-fetch-site'];
    if (site !== 'none' && site !== 'same-origin') return { status: 403, reason: 'No other site may open this page' };
    if (headers['sec-fetch-dest'] !== 'document') return { status: 403, reason: 'This page is only shown in a window' };
}

/** Checked before the handshake: an accepted socket can do all that a page can. */
export function refuseSocket(request: RequestHead, identity: Identity): Refusal | undefined {
    const { method, headers } = request;
    if (headers.host !== identity.host) return { status: 421, reason: 'This host is not served here' };
    if (method !== 'GET') return { status: 405, reason: 'A socket begins with GET' };
    if (headers.origin !== `http://${identity.host}`) return { status: 403, reason: 'Only pages of the application may connect' };
    if (!hasSecret(request, identity)) return { status: 401, reason: 'The secret of this start is missing' };
}

export function isSameText(given: string, expected: string): boolean {
    const [a, b] = [Buffer.from(given), Buffer.from(expected)];
    return a.length === b.length && timingSafeEqual(a, b);
}

export function hasSecret({ headers }: RequestHead, { cookieName, secret }: Identity): boolean {
    const values = (headers.cookie ?? '').split(';').map(pair => pair.trim().split('='));
    return values.some(([name, value = '']) => name === cookieName && isSameText(value, secret));
}
