import type { Page } from '../../pages/common/pages/page.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';

/** How round the corners of the device's display are, on which the page is shown. User widgets have none of their own. */
export function getDisplayRadius(page: Page): number | undefined {
    if (page.isUsedAsUserWidget) return undefined;
    const { circularDisplay, displayBorderRadius } = getProject(page).settings.general;
    return circularDisplay ? Math.min(page.width, page.height) : displayBorderRadius || undefined;
}
