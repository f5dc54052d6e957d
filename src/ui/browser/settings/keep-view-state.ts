import { mainProcess, mirror } from '../../../platform/browser/messages/main-process.ts';
import { keptViewState, keptViewStateService } from '../../../platform/common/settings/kept-view-state.ts';
import { followViewTexts } from '../view-state.ts';

const service = mainProcess.client(keptViewStateService);
if (mirror(keptViewState).texts)
    followViewTexts((key, text) => void service.keep(key, text ?? null).catch(error => console.warn(`View state "${key}" was not kept.`, error)));
