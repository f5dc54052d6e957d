import type { Page } from '../../../pages/common/pages/page.ts';
import { getLvglWidgets } from '../names/page-widgets.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import { byGroupIndex } from './group-order.ts';

/** A widget after the user widgets in which it stands, from the outermost on. */
type Path = readonly LVGLWidget[];

const findPaths = (page: Page, around: Path = []): Path[] =>
    getLvglWidgets(page).flatMap(widget => {
        const path = [...around, widget];
        return [path, ...(widget.innerPage ? findPaths(widget.innerPage, path) : [])];
    });

/** What a page has in a group, also inside its user widgets, in the order in which the focus goes through it. */
export const getLvglGroupWidgets = (page: Page, groupName: string): Path[] =>
    findPaths(page)
        .filter(path => path.at(-1)!.group === groupName)
        .sort((a, b) => byGroupIndex(a.at(-1)!, b.at(-1)!));
