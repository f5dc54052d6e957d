/*
 * Defines the flow component that holds a list of LVGL actions: its entry in the palette, its
 * label in lists, its loading and its build output. The catalog is imported so that the
 * definitions are there when the palette words, the label or the build ask for them. The build
 * writes each action as a number followed by expressions, in the order of the properties in its
 * definition.
 */
import { StepActionComponent } from '../../../actions/common/step-action-component.ts';
import { COMPONENT_TYPE_LVGL_ACTION_API } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getLabel } from '../../../project/common/model/labels.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import './catalog.ts';
import { actionDefinitions, getActionDisplayName, LVGLActionType } from './lvgl-action-type.ts';
import { updateLvglActions } from './old-actions.ts';

/** Does things with LVGL's objects, one after the other. */
export class LVGLActionComponent extends StepActionComponent {
    /**
     * `declare` narrows the type of the inherited list without creating a field that would
     * overwrite it.
     */
    declare actions: LVGLActionType[];

    /** For each action its number and an expression for each of its properties. */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // Tells the build which actions are in use before the list itself is written; an action
        // without a definition has no id to report.
        for (const { definition } of this.actions) if (definition) assets.onLvglActionUsed(definition.id);
        writer.writeArray(this.actions, action => {
            // An unknown action is written as 0 with an empty list of properties, so the list
            // keeps its length. No action in the catalog has that number, and the check reports
            // such an action as an error.
            writer.writeUint32(action.definition?.id ?? 0);
            writer.writeArray(action.definition?.properties ?? [], property => {
                const expression = action.getExpression(assets, property);
                if (property.isAssignable) assets.writeAssignableExpression(writer, this, expression);
                else assets.writeExpression(writer, this, expression);
            });
        });
    }

    static override classInfo: ClassInfo<LVGLActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_LVGL_ACTION_API,
        componentPaletteGroupName: '!2LVGL',
        componentPaletteLabel: 'LVGL',
        // Whoever looks for one of the things that it does finds it too.
        componentPaletteWords: () => actionDefinitions.map(getActionDisplayName).join('\n'),
        enabledInComponentPalette: projectType => projectType === 'lvgl',
        componentHeaderColor: '#FBDEDE',
        icon: 'material:smartphone',
        properties: [{ name: 'actions', type: PropertyType.Array, typeClass: LVGLActionType, propertyGridGroup: 'specific', partOfNavigation: false, enumerable: false }],
        defaultValue: { actions: [] },
        // In a list of steps it must tell what it does.
        listLabel: ({ actions }) => ['LVGL', actions.length === 1 ? actions[0]!.summary : actions.map(getLabel).join(', ')].filter(Boolean).join(': '),
        // Works on the raw JSON, before the actions are made from it.
        beforeLoadHook: (_component, json) => updateLvglActions(json)
    });
}
registerClass('LVGLActionComponent', LVGLActionComponent);
