/*
 * Carries the text of a debugger over a stream to the main process, which opens the channel to the
 * given place. Bytes and characters are converted here, in both directions.
 */
import { bytesToCharacters, charactersToBytes } from '../../../base/common/bytes.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { provideDebuggerChannels } from '../../common/remote/debugger-channel.ts';
import { debuggerChannelService } from '../../common/remote/debugger-channel-service.ts';

const service = mainProcess.client(debuggerChannelService);

provideDebuggerChannels(async (place, onText, onClose) => {
    const stream = mainProcess.openStream();
    // Reading starts before the channel is opened, so that early text and an early end are heard.
    void (async () => {
        try {
            for await (const chunk of stream) onText(bytesToCharacters(chunk));
            onClose();
        } catch (error) {
            // A message tells a failure from an ordinary end, which gives none.
            onClose((error as Error).message);
        }
    })();
    await service.open(place, stream.id);
    return {
        send: text => void stream.write(charactersToBytes(text)).catch(() => {}),
        close: () => stream.end()
    };
});
