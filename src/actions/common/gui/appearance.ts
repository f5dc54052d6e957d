/*
 * Defines three steps that change how all pages appear: their language, their writing direction
 * and their colour theme. Language and theme are expressions, evaluated when the flow runs,
 * whereas the direction is a fixed choice that is written into the built flow as one byte. Each
 * class is registered under its name right after its definition.
 */
import {
    COMPONENT_TYPE_SELECT_LANGUAGE_ACTION,
    COMPONENT_TYPE_SET_COLOR_THEME_ACTION,
    COMPONENT_TYPE_SET_PAGE_DIRECTION_ACTION
} from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { isNotForLiteProjects } from '../lite-projects.ts';
import { StepActionComponent } from '../step-action-component.ts';
import { guiLook } from './gui-look.ts';

/**
 * Needs both conditions: no LVGL project, and whatever isNotForLiteProjects asks for. The store is
 * handed on because that check takes it too.
 */
const isForPages = (projectType: string, store?: ProjectStore) => projectType !== 'lvgl' && isNotForLiteProjects(projectType, store);

/** Shows all texts in another language. */
export class SelectLanguageActionComponent extends StepActionComponent {
    /**
     * Holds the text of an expression, so a fixed language stands in quotes, as in "en" with its
     * quotes. Through givesNameIn, renaming a language reaches the names inside it.
     */
    declare language: string;

    static override classInfo: ClassInfo<SelectLanguageActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_SELECT_LANGUAGE_ACTION,
        properties: [makeExpressionProperty({ name: 'language', propertyGridGroup: 'specific', givesNameIn: 'texts.languages' }, 'any')],
        icon: 'svg:language',
        enabledInComponentPalette: isForPages
    });
}
registerClass('SelectLanguageActionComponent', SelectLanguageActionComponent);

/** Turns the pages around for writing from right to left. */
export class SetPageDirectionActionComponent extends StepActionComponent {
    /**
     * Either LTR or RTL, by the enum items below.
     */
    declare direction: string;

    override getBody(): string {
        return this.direction;
    }

    override buildFlowComponentSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // LTR is written as 0 and everything else as 1, so a step whose direction is not set is
        // built like RTL.
        writer.writeUint8(this.direction === 'LTR' ? 0 : 1);
    }

    static override classInfo: ClassInfo<SetPageDirectionActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_SET_PAGE_DIRECTION_ACTION,
        properties: [{ name: 'direction', type: PropertyType.Enum, enumItems: ['LTR', 'RTL'].map(id => ({ id, label: id })), propertyGridGroup: 'specific' }],
        icon: 'material:swap_horiz',
        enabledInComponentPalette: isForPages
    });
}
registerClass('SetPageDirectionActionComponent', SetPageDirectionActionComponent);

/** Shows everything in the colours of another theme. */
export class SetColorThemeActionComponent extends StepActionComponent {
    /**
     * An expression as well, which may choose between names, such as a condition with "Light" and
     * "Dark" as results. givesNameIn ties those results to the themes of the project.
     */
    declare theme: string;

    override getBody(): string {
        return this.theme;
    }

    /**
     * Sets no palette condition of its own, unlike the two steps above.
     */
    static override classInfo: ClassInfo<SetColorThemeActionComponent> = makeDerivedClassInfo(StepActionComponent.classInfo, {
        ...guiLook,
        flowComponentId: COMPONENT_TYPE_SET_COLOR_THEME_ACTION,
        properties: [makeExpressionProperty({ name: 'theme', propertyGridGroup: 'specific', givesNameIn: 'themes' }, 'any')],
        icon: 'svg:palette'
    });
}
registerClass('SetColorThemeActionComponent', SetColorThemeActionComponent);
