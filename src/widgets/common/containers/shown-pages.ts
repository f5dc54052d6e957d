import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { isPageWidget, type PageWidget } from '../../../pages/common/pages/page-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { findPage, findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';

/** Whether the page around the widget is inside the one that it shows, directly or through others. */
export function showsItself(widget: PageWidget): boolean {
    const own = getFlow(widget);
    const seen = new Set<Page>();
    const waiting = widget.shownPage ? [widget.shownPage] : [];
    for (let page = waiting.pop(); page; page = waiting.pop()) {
        if (page === own) return true;
        if (seen.has(page)) continue;
        seen.add(page);
        for (const object of visitObjects(page.components)) if (isPageWidget(object) && object.shownPage) waiting.push(object.shownPage);
    }
    return false;
}

/** The page whose name a variable holds from the start. */
export function findPageOfVariable(widget: Widget): Page | undefined {
    const project = getProject(widget);
    return findPage(project, readText(findVariable(project, widget.data)?.defaultValue));
}

/** The text of an expression that is nothing but a text. */
function readText(expression: unknown): string | undefined {
    try {
        const value: unknown = JSON.parse(String(expression));
        return typeof value === 'string' ? value : undefined;
    } catch {
        return undefined;
    }
}
