/*
 * Generates the code that refills the LVGL groups whenever a screen begins to load. Each group is
 * emptied and then given the widgets that belong to it on that screen, in the order of
 * getLvglGroupWidgets.
 */
import { getLvglGroupWidgets } from '../../../lvgl-widgets/common/groups/group-members.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { LVGLBuild } from './lvgl-build.ts';

export const getGroups = ({ project }: LVGLBuild): readonly { name: string }[] => project.lvglGroups?.groups ?? [];

/** Keys go to the screen that is shown. */
export function writeGroupsOfScreen(build: LVGLBuild, screen: LVGLWidget): void {
    const groups = getGroups(build);
    if (groups.length === 0) return;
    build.addEventHandler(screen, 'SCREEN_LOAD_START', () => {
        for (const { name } of groups) {
            build.comment(`group: ${name}`);
            build.line(`lv_group_remove_all_objs(groups.${build.names.getGroup(name)});`);
            for (const path of getLvglGroupWidgets(build.currentPage, name)) {
                // Where the objects of the widget's page begin among those of the screen.
                const start = path.slice(0, -1).reduce((index, userWidget) => index + build.getWidgetObjectIndex(userWidget) + 1, 0);
                // A widget directly on the page has start 0. Inside a user widget with index 4,
                // start is 4 + 1 = 5.
                const object = build.getObjectOnScreen(path.at(-1)!, start);
                // The object may have been deleted, and its place is then 0.
                build.line(`if (${object}) lv_group_add_obj(groups.${build.names.getGroup(name)}, ${object});`);
            }
        }
    });
}
