/*
 * Defines the step that starts a flow when a chosen event of the page happens. The event is kept
 * by its id in the project but built as its position in FLOW_EVENTS, so the order of that list is
 * part of the built format. The same ids, made readable by humanize, label the choices and the
 * canvas.
 */
import { humanize } from '../../../base/common/text.ts';
import { COMPONENT_TYPE_ON_EVENT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { FLOW_EVENTS } from '../../../flow/common/flow-events.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { ImageWriter, BuildAssets } from '../../../pages/common/build/image-writer.ts';
import { type ComponentOutput, dataOutput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isDashboardProject } from '../../../project/common/project/project-types.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';
import { guiLook } from './gui-look.ts';

/** Goes on whenever something happens to the page. */
export class OnEventActionComponent extends ActionComponent {
    declare event: string;

    override getOutputs(): ComponentOutput[] {
        // The sequence output must be connected, while the data of the event may be ignored.
        return [{ ...sequenceOutput, isOptionalOutput: false }, { ...dataOutput('event', 'any'), isOptionalOutput: true }, ...super.getOutputs()];
    }

    override getBody(): string {
        return humanize(this.event);
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // Counts in the whole list, not in the filtered choices, so hiding keydown shifts no
        // number. An unknown or unset event gives -1, which is raised to 0, the first event.
        writer.writeUint8(Math.max(FLOW_EVENTS.indexOf(this.event), 0));
    }

    static override classInfo: ClassInfo<OnEventActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_ON_EVENT_ACTION,
        properties: [
            {
                name: 'event',
                type: PropertyType.Enum,
                // Only a dashboard has a keyboard.
                enumItems: component =>
                    FLOW_EVENTS.filter(id => id !== 'keydown' || isDashboardProject(component)).map(id => ({ id, label: humanize(id) })),
                propertyGridGroup: 'specific'
            }
        ],
        icon: 'material:bolt',
        // Leaves out LVGL projects and those that isNotForLiteProjects refuses.
        enabledInComponentPalette: (projectType, store) => projectType !== 'lvgl' && isNotForLiteProjects(projectType, store)
    });
}
registerClass('OnEventActionComponent', OnEventActionComponent);
