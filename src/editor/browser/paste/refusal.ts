import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import { Component } from '../../../pages/common/components/component.ts';
import { Flow } from '../../../pages/common/flows/flow.ts';
import { FlowFragment } from '../../../pages/common/flows/flow-fragment.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { ClassInfo } from '../../../project/common/model/class-info.ts';
import { findClass, isSubclassOf } from '../../../project/common/model/class-registry.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/*
 * Whether something may be in a project and in its flow: the one answer for all that is pasted from elsewhere, whatever panel it comes
 * from, and with or without what it needs.
 */

/** Its classes exist only, or mean the same only, in projects of one type. */
const isBoundToType = (classInfo: ClassInfo): boolean =>
    classInfo.isFlow === true || ['FlowFragment', 'Component', 'Style', 'LVGLStyle', 'LVGLGroup', 'Font'].some(name => isOf(classInfo, name));

const isOf = (classInfo: ClassInfo, name: string) => {
    const base = findClass(name);
    return base !== undefined && isSubclassOf(classInfo, base.classInfo);
};

/** Asked first: the objects can't even be made where their classes don't belong. */
export function findRefusalOfClass(classInfo: ClassInfo, originType: string | undefined, { project }: ProjectStore): string | undefined {
    const isOther = originType !== undefined && originType !== project!.settings.general.projectType;
    return isOther && isBoundToType(classInfo) ? 'Not compatible with this project type, will be skipped.' : undefined;
}

/** Why the object can't be pasted; nothing when it can. The flow is the one in which the user works. */
export function findRefusal(object: QelObject, store: ProjectStore, flow: Flow | undefined): string | undefined {
    const hasActions = () => [...visitObjects(object)].some(part => part instanceof ActionComponent);
    if (object instanceof FlowFragment) {
        const widgets = object.components.filter(component => component instanceof Widget);
        if (!flow) return `No Page${widgets.length ? ' or UserWidget' : ', UserWidget or UserAction'} selected, will be skipped.`;
        // The steps of a page can go into an action without its widgets.
        if (!flow.widgetPlace && widgets.length && widgets.length === object.components.length)
            return "Can't paste Flow Fragment with the Widgets to the User Action, will be skipped.";
    } else if (!(object instanceof Flow || object instanceof Component)) return undefined;
    return !store.projectTypeTraits.hasFlowSupport && hasActions() ? 'Destination project has no flow support.' : undefined;
}
