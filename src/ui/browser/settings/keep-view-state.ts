/*
 * Hands the view texts that followViewTexts reports to the main process, with null for a missing
 * one; failures are only logged.
 */
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { keptViewStateService } from '../../../platform/common/settings/kept-view-state.ts';
import { followViewTexts } from '../view-state.ts';

const service = mainProcess.client(keptViewStateService);
followViewTexts((key, text) => void service.keep(key, text ?? null).catch(error => console.warn(`View state "${key}" was not kept.`, error)));
