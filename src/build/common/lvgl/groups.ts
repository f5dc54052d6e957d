import { byGroupIndex } from '../../../lvgl-widgets/common/groups/group-order.ts';
import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { LVGLBuild } from './lvgl-build.ts';

export const getGroups = ({ project }: LVGLBuild): readonly { name: string }[] => project.lvglGroups?.groups ?? [];

const findMembers = ({ currentPage }: LVGLBuild, group: string): LVGLWidget[] =>
    getLvglWidgets(currentPage)
        .filter(widget => widget.group === group)
        .sort(byGroupIndex);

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
