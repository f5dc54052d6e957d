/*
 * Feeds a `BrowserPipe` from streams in memory, and checks how it puts messages together, survives
 * a failing listener and rejects what is unanswered at the end.
 */
import { PassThrough } from 'node:stream';
import { expect, test, vi } from 'vitest';
import { BrowserPipe } from './browser-pipe.ts';

test('messages arrive whole however they are cut, also after a listener has failed', async () => {
    const failure = vi.spyOn(console, 'error').mockReturnValue();
    const fromBrowser = new PassThrough();
    const pipe = new BrowserPipe(new PassThrough(), fromBrowser);
    pipe.on('Page.opened', () => {
        throw new Error('It failed');
    });
    const answer = pipe.send('Page.getTitle');
    const text = Buffer.from('{"method":"Page.opened","params":{}}\0{"id":1,"result":{"title":"Größe"}}\0');
    // In UTF-8 "ö" takes two bytes, and the cut falls between them: decoding each chunk by itself
    // would spoil the title.
    const cut = text.indexOf('ö') + 1;
    fromBrowser.write(text.subarray(0, cut));
    fromBrowser.write(text.subarray(cut));
    expect(await answer).toEqual({ title: 'Größe' });
    expect(failure).toHaveBeenCalledOnce();
    const unanswered = pipe.send('Page.getTitle');
    fromBrowser.destroy();
    await expect(unanswered).rejects.toThrow('the browser has ended');
    failure.mockRestore();
});
