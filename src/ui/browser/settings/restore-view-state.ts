import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { keptViewState, keptViewStateService } from '../../../platform/common/settings/kept-view-state.ts';
import { followViewTexts, writeViewText } from '../view-state.ts';

// Import this before any view: they read what they remember when they load.
const { texts } = mirror(keptViewState);
if (texts) {
    for (const [key, text] of Object.entries(texts)) writeViewText(key, text);
    const service = mainProcess.client(keptViewStateService);
    followViewTexts((key, text) => void service.keep(key, text ?? null).catch(error => console.warn(`View state "${key}" was not kept.`, error)));
}
