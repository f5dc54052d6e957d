import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { LVGLBuild } from './lvgl-build.ts';

export const getGroups = ({ project }: LVGLBuild): readonly { name: string }[] => project.lvglGroups?.groups ?? [];

/** Widgets with an index come first, in its order. */
function findMembers(build: LVGLBuild, group: string): LVGLWidget[] {
    const members = getLvglWidgets(build.currentPage).filter(widget => widget.group === group);
    const rank = ({ groupIndex }: LVGLWidget) => (groupIndex > 0 ? groupIndex : Infinity);
    return members.map((widget, position) => ({ widget, position })).sort((a, b) => (rank(a.widget) === rank(b.widget) ? a.position - b.position : rank(a.widget) - rank(b.widget))).map(({ widget }) => widget);
}

/** Keys go to the screen that is shown. */
export function writeGroupsOfScreen(build: LVGLBuild, screen: LVGLWidget): void {
    const groups = getGroups(build);
    if (groups.length === 0) return;
    build.addEventHandler(screen, 'SCREEN_LOAD_START', () => {
        for (const { name } of groups) {
            build.comment(`group: ${name}`);
            build.line(`lv_group_remove_all_objs(groups.${build.names.getGroup(name)});`);
            for (const widget of findMembers(build, name)) build.line(`lv_group_add_obj(groups.${build.names.getGroup(name)}, ${build.getLvglObjectAccessor(widget)});`);
        }
    });
}
