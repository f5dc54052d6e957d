import { randomText } from '../../../base/node/random-text.ts';
import { SCRIPTS } from '../../common/scripts.ts';
import { type HttpRoutes, readBody } from '../server/routes.ts';

const MAX_LENGTH = 50_000_000;

/** How long a page may take to load what it has sent, in milliseconds. */
const PATIENCE = 60_000;

/**
 * Pages run scripts of the application's own origin and no others. A script that the user has written becomes one: the
 * page sends it and may load it once, from the address that it gets.
 */
export function serveScripts(routes: HttpRoutes): void {
    const scripts = new Map<string, Buffer>();
    routes.post(SCRIPTS, async ({ body }) => {
        const text = await readBody(body, MAX_LENGTH);
        const name = `${randomText(12, 'base64url')}.js`;
        scripts.set(name, text);
        setTimeout(() => scripts.delete(name), PATIENCE).unref();
        return { type: 'text/plain', body: SCRIPTS + name };
    });
    routes.getForElements(SCRIPTS, ({ rest }) => {
        const text = scripts.get(rest);
        scripts.delete(rest);
        return text && { type: 'text/javascript; charset=utf-8', body: text, headers: { 'cache-control': 'no-store' } };
    });
}
