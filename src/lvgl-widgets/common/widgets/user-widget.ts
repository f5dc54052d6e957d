/*
 * Puts a page of the project inside another page as a widget. The page is found by name, and most
 * of the work on it, such as connectors, properties, checks and the written call, is left to
 * helpers shared with other user widgets. What creates or writes contents goes through innerPage,
 * which is undefined in a cycle, so that a page holding itself doesn't lead to endless nesting.
 * The connectors and the referenced flow use userWidgetPage instead and stay in place in a cycle.
 */
import { COMPONENT_TYPE_LVGL_USER_WIDGET } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentInput, ComponentOutput } from '../../../pages/common/components/connectors.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';
import { getAdditionalFlowPropertiesForUserProperties, type UserPropertyValues } from '../../../pages/common/flows/user-property-values.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { showsItself } from '../../../widgets/common/containers/shown-pages.ts';
import {
    checkPageOf,
    fitToPage,
    getPageInputs,
    getPageOutputs,
    openPageOf,
    userWidgetProperties,
    writePageCall
} from '../../../widgets/common/containers/user-widget-page.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { getObjectTable } from '../names/object-table.ts';
import { clearLook } from './clear-look.ts';
import { oldContainer, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/** What LVGL's theme gives plain objects, and what stands around a page shall not have. */
const LOOK = ['pad_left', 'pad_top', 'pad_right', 'pad_bottom', 'bg_opa', 'border_width'];

/** Shows a page of the project's user widgets inside another one. Each instance has a flow of its own. */
export class LVGLUserWidgetWidget extends LVGLWidget {
    declare userWidgetPageName?: string;
    declare userPropertyValues: UserPropertyValues;
    declare customUI?: undefined;

    get userWidgetPage(): Page | undefined {
        return findPage(getProject(this), this.userWidgetPageName);
    }

    get shownPage(): Page | undefined {
        return this.userWidgetPage;
    }

    /** The page holds this instance, directly or through others. */
    get isCycleDetected(): boolean {
        return showsItself(this);
    }

    /**
     * The page to descend into. Code that creates or counts contents has to use this one and not
     * userWidgetPage, or a page that contains itself would be entered without end.
     */
    override get innerPage(): Page | undefined {
        return this.isCycleDetected ? undefined : this.userWidgetPage;
    }

    /**
     * Inputs of the page come before the inherited ones, and getOutputs keeps the same order.
     */
    override getInputs(): ComponentInput[] {
        return [...getPageInputs(this, this.userWidgetPage, true), ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        return [...getPageOutputs(this, this.userWidgetPage), ...super.getOutputs()];
    }

    open(): void {
        openPageOf(this);
    }

    fitSize(): void {
        fitToPage(this);
    }

    /**
     * The instance is a plain object stripped of the theme's padding, background and border, so
     * that the page inside starts at its very corner. Without a page, or in a cycle, the empty
     * object remains.
     */
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_obj_create');
        clearLook(this, code, LOOK);
        const { innerPage } = this;
        if (innerPage) code.createUserWidget(innerPage);
    }

    /** What a call of an action writes, then where the objects of the instance begin. Devices rely on it that no page is inside itself. */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { innerPage: page } = this;
        writePageCall(this, page, assets, writer);
        // The objects of the page follow the instance in the table, hence the 1: an instance at
        // index 4 writes 5. That also leaves 0 free to say that there is no page.
        writer.writeInt32(page ? getObjectTable(assets, getProject(this)).getIndex(this, getFlow(this)) + 1 : 0);
    }

    static override classInfo: ClassInfo<LVGLUserWidgetWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        flowComponentId: COMPONENT_TYPE_LVGL_USER_WIDGET,
        icon: 'material:widgets',
        // Names the page even in a cycle, where innerPage would hide the reference.
        getReferencedFlow: widget => widget.userWidgetPage,
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        properties: [
            ...userWidgetProperties
        ],
        defaultValue: { left: 0, top: 0, width: 100, height: 50, clickableFlag: true },
        lvgl: { parts: ['MAIN', 'SCROLLBAR'], defaultFlags: STANDARD_FLAGS, ...oldContainer },
        // Adds the page's name to the inherited label, after a colon, and nothing while no page is
        // chosen.
        label: widget => LVGLWidget.classInfo.label!(widget) + (widget.userWidgetPageName ? `: ${widget.userWidgetPageName}` : ''),
        open: widget => widget.open(),
        check: (widget, messages) => checkPageOf(widget, messages, true)
    });
}
registerClass('LVGLUserWidgetWidget', LVGLUserWidgetWidget);
// Both getters are read again and again, by shownPage and innerPage among others, and looking for
// a cycle can mean going through many pages. The strings have to match the getters' names.
cacheGetters(LVGLUserWidgetWidget, ['userWidgetPage', 'isCycleDetected']);
