/*
 * Defines the step that replaces one style by another on the device. The project keeps both styles
 * as references by name, and the build turns them into two indexes that getStyleIndex looks up.
 * Both properties share one definition, since they differ in name alone.
 */
import { COMPONENT_TYPE_OVERRIDE_STYLE_ACTION } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { deviceLook } from './gui-look.ts';

/** Lets the device draw with one style wherever another is used. */
export class OverrideStyleActionComponent extends StepActionComponent {
    /**
     * The style whose place is taken; toStyle is the one drawn instead.
     */
    declare fromStyle: string;
    declare toStyle: string;

    override getBody(): string {
        // Reads like "Normal → Alarm"; a style that is not set leaves its side empty.
        return `${this.fromStyle ?? ''} → ${this.toStyle ?? ''}`;
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The order is fixed, first the replaced style and then its replacement, each as a signed
        // 16-bit number. Swapping the lines would reverse the override.
        writer.writeInt16(assets.getStyleIndex(this, 'fromStyle'));
        writer.writeInt16(assets.getStyleIndex(this, 'toStyle'));
    }

    static override classInfo: ClassInfo<OverrideStyleActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...deviceLook,
        flowComponentId: COMPONENT_TYPE_OVERRIDE_STYLE_ACTION,
        properties: (['fromStyle', 'toStyle'] as const).map(name => ({
            name,
            type: PropertyType.ObjectReference,
            referencedObjectCollectionPath: 'allStyles',
            propertyGridGroup: 'specific'
        })),
        icon: 'material:format_paint'
    });
}
registerClass('OverrideStyleActionComponent', OverrideStyleActionComponent);
