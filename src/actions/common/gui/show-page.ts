/*
 * Defines the step that switches to another page of the project. The page is stored as a reference
 * into userPages, its name is shown on the canvas, and the build writes its index in place of the
 * name. The check reports a reference that leads nowhere while the project is being edited.
 */
import { COMPONENT_TYPE_SHOW_PAGE_ACTION } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { propertyNotFoundMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { ReachedStepActionComponent } from '../step-action-component.ts';
import { guiLook } from './gui-look.ts';

/** Shows another page. */
export class ShowPageActionComponent extends ReachedStepActionComponent {
    /**
     * The name of the page, not an expression, so the target is fixed at build time.
     */
    declare page: string;

    override getBody(): string {
        return this.page;
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // Written as a signed 16-bit number, the whole of this step's own data.
        writer.writeInt16(assets.getPageIndex(this, 'page'));
    }

    static override classInfo: ClassInfo<ShowPageActionComponent> = makeDerivedClassInfo(ReachedStepActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_SHOW_PAGE_ACTION,
        properties: [{ name: 'page', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'userPages', propertyGridGroup: 'specific' }],
        icon: 'material:insert_drive_file',
        enabledInComponentPalette: projectType => projectType !== 'lvgl',
        // Gives one message at most. An empty name counts as not set, and the search runs only for
        // a name that is there, so a blank page is not also reported as not found.
        check: (component, messages) => {
            if (!component.page) messages.push(propertyNotSetMessage(component, 'page'));
            else if (!findPage(getProject(component), component.page)) messages.push(propertyNotFoundMessage(component, 'page'));
        }
    });
}
registerClass('ShowPageActionComponent', ShowPageActionComponent);
