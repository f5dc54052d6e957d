/*
 * Holds child widgets in one list, whose order ties the rest together: the build writes the
 * children in it, and tabs are named after places in it. A stored arrangement of tabs also knows
 * its children by object id. The load hook fills in ids that are missing, the rewire hook changes
 * them for copies, and `getDockingLayout` fits the arrangement to the children there are at the
 * moment. The `overlay` expression governs both the drawn style and the flags in the image.
 */
import { WIDGET_TYPE_CONTAINER } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { ElementStyle, FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getBooleanValue, evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { hasNotFlowSupport, isDashboardProject, isQelFlowLiteProject } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { childWidgetsProperty, notForLVGL } from './child-widgets.ts';
import { arrangeChildren, type DockingLayout, rememberChildren, renameChildren } from './docking-layout.ts';

/**
 * Layouts without an entry, `static` and `docking-manager`, are written to the image as 0.
 */
const LAYOUT_FLAGS: Record<string, number> = { horizontal: 1, vertical: 2 };
const SHADOW_FLAG = 1;

/** A rectangle with other widgets in it: where they were put, in a row or a column, or as tabs that the user arranges. */
export class ContainerWidget extends Widget {
    declare name?: string;
    declare widgets: Widget[];
    declare overlay?: string;
    declare shadow?: boolean;
    declare layout: 'static' | 'horizontal' | 'vertical' | 'docking-manager';
    /** How the tabs stand at first. */
    declare dockingLayout?: DockingLayout;
    /**
     * Holds no value: the property is there so that the property grid has a row for
     * `edit-docking-layout`.
     */
    declare editLayout?: undefined;

    /** The arrangement of the tabs: as the user of the running project has left them, or as they were designed. */
    getDockingLayout(flowContext: FlowContext, runtimeLayout?: unknown): DockingLayout {
        const children = this.widgets.map((widget, index) => ({ id: widget.objID, title: this.getTabTitle(flowContext, widget, index) }));
        // The runtime arrangement wins over the designed one; with neither, the children stand
        // side by side. `arrangeChildren` works on a clone, so neither source is changed by asking
        // for the layout.
        return arrangeChildren((runtimeLayout as DockingLayout | undefined) ?? this.dockingLayout, children);
    }

    getTabTitle(flowContext: FlowContext, widget: Widget, index: number): string {
        const { tabTitle } = widget;
        // Titles count from one, tab ids from zero: the tab `child0` is called "Child 1".
        if (!tabTitle) return `Child ${index + 1}`;
        const title = evalProperty(flowContext, widget, 'tabTitle');
        // A result that is neither text nor a number shows the expression itself, so `tabTitle`
        // `name` without a value gives `{name}`.
        return typeof title === 'string' || typeof title === 'number' ? String(title) : `{${tabTitle}}`;
    }

    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        if (!this.overlay) return;
        const { opacity } = this.style;
        // The stored opacity runs to 255, that of CSS to 1: 51 becomes 0.2.
        if (typeof opacity === 'number') style.opacity = opacity / 255;
        if (this.shadow) style.boxShadow = '1px 1px 8px 1px rgba(0,0,0,0.5)';
        // Without a flow state, the overlay stays visible whatever its expression says. A hidden
        // one keeps its box, as `visibility` does not affect the layout.
        if (flowContext.flowState && !getBooleanValue(flowContext, this, 'overlay', true)) style.visibility = 'hidden';
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        writer.writeArray(this.widgets, widget => assets.writeWidget(writer, widget));
        const overlay = assets.getWidgetDataItemIndex(this, 'overlay');
        // Index 0 counts as no overlay, and the shadow flag is then left out even if `shadow` is
        // set.
        writer.writeUint16(overlay && this.shadow ? SHADOW_FLAG : 0);
        writer.writeInt16(overlay);
        writer.writeUint16(LAYOUT_FLAGS[this.layout] ?? 0);
        writer.writeUint16(0);
    }

    static override classInfo: ClassInfo<ContainerWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLVGL,
        flowComponentId: WIDGET_TYPE_CONTAINER,
        childWidgets: 'widgets',
        properties: [
            { name: 'name', type: PropertyType.String, propertyGridGroup: 'general' },
            childWidgetsProperty,
            makeDataPropertyInfo('data', { hideInPropertyGrid: true, hideInDocumentation: 'all' }),
            makeDataPropertyInfo('overlay', { disabled: container => isDashboardProject(container) || isQelFlowLiteProject(container) }),
            {
                name: 'shadow',
                type: PropertyType.Boolean,
                propertyGridGroup: 'specific',
                // Without an overlay both `styleHook` and the build ignore the shadow.
                disabled: ({ overlay }) => !overlay
            },
            {
                name: 'layout',
                type: PropertyType.Enum,
                // The load hook keeps to the same rule: it turns `docking-manager` into `static`
                // outside dashboards.
                enumItems: container => [
                    { id: 'static' },
                    { id: 'horizontal' },
                    { id: 'vertical' },
                    ...(isDashboardProject(container) ? [{ id: 'docking-manager', label: 'Docking Manager' }] : [])
                ],
                enumDisallowUndefined: true,
                propertyGridGroup: 'layout',
                disabled: isQelFlowLiteProject
            },
            { name: 'dockingLayout', type: PropertyType.Any, hideInPropertyGrid: true, hideInDocumentation: 'all', skipSearch: true },
            {
                name: 'editLayout',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridGroup: 'layout',
                propertyGridRowComponent: 'edit-docking-layout',
                disabled: ({ layout }) => layout !== 'docking-manager'
            },
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { type: 'Container', style: { useStyle: 'default' }, widgets: [], layout: 'static', left: 0, top: 0, width: 64, height: 32 } as object,
        icon: 'material:crop_free',
        label: ({ name }) => name || 'Container',
        // Works on the raw JSON, while the order of `widgets` still fits the stored tabs: a tab
        // `child0` without an id gets the `objID` of the first widget. Once children have moved,
        // that link would point to others. Without a project, the container is taken to be in a
        // dashboard, so its tabs are kept.
        beforeLoadHook: (_container, json, project?: Project) => {
            json.layout ??= 'static';
            const { isDashboard = true, isQelFlowLite = false } = project?.projectTypeTraits ?? {};
            if (isQelFlowLite || (json.layout === 'docking-manager' && !isDashboard)) json.layout = 'static';
            const widgets: { objID?: string }[] = json.widgets ?? [];
            if (json.dockingLayout?.layout) rememberChildren(json.dockingLayout, widgets.map(({ objID }) => objID));
        },
        // Copies of the children have ids of their own.
        rewire: (container, ids) => {
            // With the old ids, `arrangeChildren` would find no child for the tabs, drop them, and
            // add the copies anew in other places. `renameChildren` returns a clone, which
            // therefore has to be assigned.
            if (container.dockingLayout) container.dockingLayout = renameChildren(container.dockingLayout, id => ids.object(id));
        },
        check: (container, messages) => {
            if (container.overlay && hasNotFlowSupport(container)) checkObjectReference(container, 'overlay', messages);
        }
    });
}
registerClass('ContainerWidget', ContainerWidget);
