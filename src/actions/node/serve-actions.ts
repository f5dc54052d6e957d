import type { Pages } from '../../platform/node/messages/pages.ts';
import { serveFlowFiles } from './serve-flow-files.ts';
import { servePrograms } from './serve-programs.ts';

/** What flows do outside of their page. Everything that a run has opened ends with it, and all that is left with the page. */
export function serveActions(pages: Pages): void {
    serveFlowFiles(pages);
    servePrograms(pages);
}
