import { byGroupIndex } from '../../../lvgl-widgets/common/groups/group-order.ts';
import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { LVGLBuild } from './lvgl-build.ts';

export const getGroups = ({ project }: LVGLBuild): readonly { name: string }[] => project.lvglGroups?.groups ?? [];

/** A widget, and where the objects of its page begin among those of the screen. */
interface Placed {
    widget: LVGLWidget;
    start: number;
}

/** The widgets on a page, with those in the user widgets that stand there. */
const listWidgets = (build: LVGLBuild, page: Page, start = 0): Placed[] =>
    getLvglWidgets(page).flatMap(widget => {
        const { innerPage } = widget;
        return [{ widget, start }, ...(innerPage ? listWidgets(build, innerPage, start + build.getWidgetObjectIndex(widget) + 1) : [])];
    });

/** Keys go to the screen that is shown. */
export function writeGroupsOfScreen(build: LVGLBuild, screen: LVGLWidget): void {
    const groups = getGroups(build);
    if (groups.length === 0) return;
    build.addEventHandler(screen, 'SCREEN_LOAD_START', () => {
        const widgets = listWidgets(build, build.currentPage);
        for (const { name } of groups) {
            build.comment(`group: ${name}`);
            build.line(`lv_group_remove_all_objs(groups.${build.names.getGroup(name)});`);
            const members = widgets.filter(({ widget }) => widget.group === name).sort((a, b) => byGroupIndex(a.widget, b.widget));
            for (const { widget, start } of members) build.line(`lv_group_add_obj(groups.${build.names.getGroup(name)}, ${build.getObjectOnScreen(widget, start)});`);
        }
    });
}
