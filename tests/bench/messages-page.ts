/*
 * Gives the page a global function that makes so many echo calls to the main process, one after
 * another, and answers the milliseconds they took together.
 */
import { mainProcess } from '../../src/platform/browser/messages/main-process.ts';
import { echoService } from './echo-service.ts';

declare global {
    var timeCalls: (count: number) => Promise<number>;
}

const echo = mainProcess.client(echoService);

globalThis.timeCalls = async count => {
    const start = performance.now();
    for (let call = 0; call < count; call++) await echo.echo(call);
    return performance.now() - start;
};
