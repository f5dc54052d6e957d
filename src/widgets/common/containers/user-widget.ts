/*
 * Places a page inside another one, chosen by a fixed name or by a variable. Two lookups exist
 * side by side: userWidgetPage uses the project alone and serves connectors, checks and the build,
 * while getUserWidgetPage reads the variable from the data of a flow. Connectors and the call data
 * come from the helpers for page widgets, which see the page through shownPage. The context menu
 * can swap an instance for a container with copies of the widgets of the page.
 */
import { WIDGET_TYPE_USER_WIDGET } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import type { ComponentInput, ComponentOutput } from '../../../pages/common/components/connectors.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAdditionalFlowPropertiesForUserProperties, type UserPropertyValues } from '../../../pages/common/flows/user-property-values.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { takeKey } from '../../../project/common/file/take-key.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import { notForLVGL } from './child-widgets.ts';
import { replaceWithContainer } from './replace-with-container.ts';
import { findPageOfVariable, showsItself } from './shown-pages.ts';
import { checkPageOf, fitToPage, getPageInputs, getPageOutputs, openPageOf, userWidgetProperties, writePageCall } from './user-widget-page.ts';

/** Shows a page inside another one. Each instance has a flow of its own. */
export class UserWidgetWidget extends Widget {
    declare context?: string;
    declare userWidgetPageName?: string;
    declare userPropertyValues: UserPropertyValues;
    declare customUI?: undefined;

    /** The page as the project alone says. */
    get userWidgetPage(): Page | undefined {
        const { userWidgetPageName: name } = this;
        // Without a name the initial value of the variable decides. A default value of "Main" in
        // quotes finds the page Main, while an expression such as a + b finds none.
        return typeof name === 'string' ? findPage(getProject(this), name) : findPageOfVariable(this);
    }

    /**
     * The name under which showsItself and the shared page helpers ask for the page.
     */
    get shownPage(): Page | undefined {
        return this.userWidgetPage;
    }

    /** The page that is shown: the one that is named here, or else the one whose name a variable holds. */
    getUserWidgetPage({ dataContext }: FlowContext): Page | undefined {
        // A name set here wins over the variable, as the message in checkUserWidget says. A
        // variable that holds something other than a text shows no page.
        const name = this.userWidgetPageName || (this.data && dataContext.get(this.data));
        return typeof name === 'string' ? findPage(getProject(this), name) : undefined;
    }

    /** The page holds this instance, directly or through others. */
    get isCycleDetected(): boolean {
        // If page A holds a widget that shows B, and B holds one that shows A, the walk from the
        // first widget reaches B, then A, and the answer is true.
        return showsItself(this);
    }

    override getInputs(): ComponentInput[] {
        // The connectors of the page stand before those of the widget itself. The false makes the
        // sequence input of the page a required one.
        return [...getPageInputs(this, this.userWidgetPage, false), ...super.getInputs()];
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

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The page index, the context and the component index follow each other in this fixed
        // order; the last one is unsigned, the others are signed.
        writer.writeInt16(assets.getPageIndex(this, 'userWidgetPageName'));
        writer.writeInt16(assets.getWidgetDataItemIndex(this, 'context'));
        writer.writeUint16(assets.getComponentIndex(this));
    }

    override buildFlowComponentSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writePageCall(this, this.shownPage, assets, writer);
    }

    static override classInfo: ClassInfo<UserWidgetWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLVGL,
        flowComponentId: WIDGET_TYPE_USER_WIDGET,
        // The flow of the page as the project knows it, without the values of a running flow.
        getReferencedFlow: widget => widget.userWidgetPage,
        getAdditionalFlowProperties: getAdditionalFlowPropertiesForUserProperties,
        properties: [
            makeDataPropertyInfo('context'),
            ...userWidgetProperties
        ],
        defaultValue: { left: 0, top: 0, width: 64, height: 32 },
        icon: 'material:widgets',
        label: ({ userWidgetPageName: name }) => (name ? `UserWidget: ${name}` : 'UserWidget'),
        open: widget => widget.open(),
        beforeLoadHook: (_widget, json) => {
            const layout: unknown = takeKey(json, 'layout');
            // A page name that is already present is kept. A record with just layout set to Header
            // loads with Header as its userWidgetPageName.
            if (layout) json.userWidgetPageName ??= layout;
        },
        check: checkUserWidget,
        extendContextMenu: (widget, context, objects, menuItems, isEditable) => {
            // This function stands in for the one of Widget, so that one is called here to keep
            // the general entries. It gets the same list, and the new entry is added after it.
            Widget.classInfo.extendContextMenu!(widget, context, objects, menuItems, isEditable);
            // The replacement works on a single widget, so the entry is left out when several are
            // selected.
            if (!isEditable || objects.length !== 1) return;
            const onClick = () => {
                const container = replaceWithContainer(widget);
                // Without a page nothing was replaced, and the selection stays as it is.
                if (container) context.selectObject(container);
            };
            menuItems.push({ text: 'Replace with Container', onClick });
        }
    });
}
registerClass('UserWidgetWidget', UserWidgetWidget);
// Both getters search the project, and isCycleDetected walks through nested pages as well.
// shownPage gains from this too, as it reads userWidgetPage. getUserWidgetPage is not listed
// because its result depends on the flow context.
cacheGetters(UserWidgetWidget, ['userWidgetPage', 'isCycleDetected']);

/**
 * A function declaration is hoisted, so the class above can name it in its static record before
 * this line is reached.
 */
function checkUserWidget(widget: UserWidgetWidget, messages: Message[]): void {
    const { data, userWidgetPageName: name } = widget;
    const report = (text: string) => messages.push(new Message(MessageType.ERROR, text, widget));
    if (!data && !name) report('Either user widget page or data must be set');
    if (data && name) report('Both user widget page and data set, only user widget page is used');
    // The page is not passed as required, because data may choose it instead; the case where both
    // are absent is reported above.
    checkPageOf(widget, messages);
    // Only projects without flow support have context checked as a reference here.
    if (hasNotFlowSupport(widget)) checkObjectReference(widget, 'context', messages);
}
