import { COMPONENT_TYPE_LVGL_USER_WIDGET } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { getFlow } from '../../../pages/common/components/component-around.ts';
import { type ComponentInput, type ComponentOutput, sequenceInput, sequenceOutput } from '../../../pages/common/components/connectors.ts';
import { getParameterInputs, getResultOutputs } from '../../../pages/common/flows/flow-connectors.ts';
import {
    getAdditionalFlowPropertiesForUserProperties,
    type UserPropertyValues,
    userPropertyValuesProperty
} from '../../../pages/common/flows/user-property-values.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Message, MessageType } from '../../../project/common/messages/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProjectStore } from '../../../project/common/model/object-tree.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { getObjectTable } from '../names/object-table.ts';
import { createPage } from '../pages/create-page.ts';
import { oldContainer, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/** Shows a page of the project's user widgets inside another one. Each instance has a flow of its own. */
export class LVGLUserWidgetWidget extends LVGLWidget {
    declare userWidgetPageName?: string;
    declare userPropertyValues: UserPropertyValues;
    declare customUI?: undefined;

    get userWidgetPage(): Page | undefined {
        return findPage(getProject(this), this.userWidgetPageName);
    }

    /** The page holds this instance, directly or through others. */
    get isCycleDetected(): boolean {
        const own = getFlow(this);
        const seen = new Set<Page>();
        const waiting = this.userWidgetPage ? [this.userWidgetPage] : [];
        for (let page = waiting.pop(); page; page = waiting.pop()) {
            if (page === own) return true;
            if (seen.has(page)) continue;
            seen.add(page);
            for (const object of visitObjects(page.components))
                if (object instanceof LVGLUserWidgetWidget && object.userWidgetPage) waiting.push(object.userWidgetPage);
        }
        return false;
    }

    override get innerPage(): Page | undefined {
        return this.isCycleDetected ? undefined : this.userWidgetPage;
    }

    override getInputs(): ComponentInput[] {
        const { userWidgetPage: page } = this;
        if (!page) return super.getInputs();
        return [...(page.startComponent ? [{ ...sequenceInput, type: 'null' }] : []), ...getParameterInputs(page), ...super.getInputs()];
    }

    override getOutputs(): ComponentOutput[] {
        const { userWidgetPage: page } = this;
        if (!page) return super.getOutputs();
        return [...(page.endComponent ? [{ ...sequenceOutput, type: 'any' }] : []), ...getResultOutputs(page, false), ...super.getOutputs()];
    }

    open(): void {
        const { userWidgetPage: page } = this;
        if (page) getProjectStore(this).navigation?.showObjects([page]);
    }

    fitSize(): void {
        const { userWidgetPage: page } = this;
        if (page) getProjectStore(this).updateObject<LVGLUserWidgetWidget>(this, { width: page.width, height: page.height });
    }

    override toLVGLCode(code: LVGLCode): void {
        const runtime = code.pageRuntime;
        if (!runtime) return code.lvglBuild?.createUserWidget(this);
        const simulator = runtime.toLVGLCode;
        const parent = simulator.parentObj;
        const place = { widgetIndex: runtime.getCreateWidgetIndex(this), ...this.getLvglCreateRect() };
        const { innerPage } = this;
        if (!innerPage) {
            const { widgetIndex, left, top, width, height } = place;
            simulator.obj = runtime.wasm._lvglCreateUserWidget!(parent, widgetIndex, left, top, width, height);
            return;
        }
        const component = runtime.findComponent(this)?.componentIndex;
        const outer = runtime.lvglCreateContext.flowState;
        const flowState = outer && component !== undefined ? runtime.wasm._lvglGetFlowState!(outer, component) : 0;
        simulator.obj = runtime.withinUserWidget(this, flowState, () => createPage(innerPage, runtime, parent, place));
    }

    /** What a call of an action writes, then where the objects of the instance begin. */
    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        const { userWidgetPage: page } = this;
        const [input] = page?.inputComponents ?? [];
        const [output] = page?.outputComponents ?? [];
        const inputIndex = input && this.buildInputs.findIndex(({ name }) => name === input.objID);
        const outputIndex = output && this.buildOutputs.findIndex(({ name }) => name === output.objID);
        writer.writeInt16(page ? assets.getFlowIndex(page) : -1);
        writer.writeUint8(inputIndex ?? (page ? 1 : 0));
        writer.writeUint8(outputIndex ?? 0);
        writer.writeInt32(page ? getObjectTable(assets, getProject(this)).getIndex(this, getFlow(this)) + 1 : 0);
    }

    static override classInfo: ClassInfo<LVGLUserWidgetWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        flowComponentId: COMPONENT_TYPE_LVGL_USER_WIDGET,
        icon: 'material:widgets',
        getReferencedFlow: widget => widget.userWidgetPage,
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        properties: [
            {
                name: 'userWidgetPageName',
                displayName: 'User widget',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'userWidgets',
                propertyGridGroup: 'specific'
            },
            userPropertyValuesProperty,
            {
                name: 'customUI',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridGroup: 'specific',
                propertyGridRowComponent: 'user-widget',
                hideInPropertyGrid: widget => !widget.userWidgetPage
            }
        ],
        defaultValue: { left: 0, top: 0, width: 100, height: 50, clickableFlag: true },
        lvgl: { parts: ['MAIN', 'SCROLLBAR'], defaultFlags: STANDARD_FLAGS, ...oldContainer },
        label: widget => LVGLWidget.classInfo.label!(widget) + (widget.userWidgetPageName ? `: ${widget.userWidgetPageName}` : ''),
        open: widget => widget.open(),
        check: (widget, messages) => {
            const { userWidgetPageName: name, userWidgetPage: page } = widget;
            if (page && !page.isUsedAsUserWidget) messages.push(new Message(MessageType.ERROR, `Page "${name}" is not an user widget page`, widget));
            else checkObjectReference(widget, 'userWidgetPageName', messages, true);
            if (widget.isCycleDetected) messages.push(propertyMessage(widget, 'userWidgetPageName', 'Cycle detected in user widget page'));
        }
    });
}
registerClass('LVGLUserWidgetWidget', LVGLUserWidgetWidget);
cacheGetters(LVGLUserWidgetWidget, ['userWidgetPage', 'isCycleDetected']);
