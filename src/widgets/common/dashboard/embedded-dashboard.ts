/*
 * Declares a widget that runs the dashboard of another project and hands it values for its global
 * variables. The path comes from an expression property, is evaluated in the flow context and made
 * absolute, and a shortened form of it is offered for display. Each parameter pairs a name with a
 * value expression, and the widget republishes these expressions as numbered flow properties of
 * its own. The parameter class has to stand before the widget, because the widget's static
 * description refers to it while the module loads.
 */
import { getFileName } from '../../../base/common/file-names.ts';
import { makeDataPropertyInfo, makeExpressionProperty } from '../../../pages/common/components/expression-properties.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getStringValue } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { isValidUrl } from '../../../project/common/store/file-paths.ts';
import { forDashboards } from './dashboard-widget.ts';

/**
 * Shared by the parameter class and by the widget, which copies it under another name for each
 * parameter, so both sides describe the value in the same way.
 */
const valueProperty = makeExpressionProperty({ name: 'value' }, 'any');

/** What a global variable of the inner project is kept at. */
export class DashboardParameterDefinition extends QelObject {
    declare name: string;
    declare value?: string;

    static override classInfo: ClassInfo<DashboardParameterDefinition> = makeClassInfo({
        properties: [{ name: 'name', type: PropertyType.String }, valueProperty],
        defaultValue: {},
        // A parameter without a name gets an empty label rather than the word "undefined".
        label: ({ name }) => name ?? '',
        listLabel: ({ name }) => name ?? ''
    });
}
registerClass('DashboardParameterDefinition', DashboardParameterDefinition);

/** The name by which the engine knows the value of a parameter. */
export const parameterValueName = (index: number) => `dashboardParameters[${index}].value` as const;

/** Runs the dashboard of another project file inside this one. */
export class EmbeddedDashboardWidget extends Widget {
    declare dashboard?: string;
    declare openDashboard?: undefined;
    declare dashboardParameters: DashboardParameterDefinition[];

    /** The path or address of what is to run. */
    getDashboard(flowContext: FlowContext): string | undefined {
        // An unset property evaluates to the empty fallback and ends as undefined, so the store is
        // never asked to resolve an empty path.
        const path = getStringValue(flowContext, this, 'dashboard', '');
        return path ? flowContext.projectStore.getAbsoluteFilePath(path) : undefined;
    }

    getDashboardInfo(flowContext: FlowContext): string {
        const path = this.getDashboard(flowContext);
        if (!path) return '<not specified>';
        // An address is shown whole, since its last part alone would say little; a file path is
        // cut to its file name.
        return isValidUrl(path) ? path : getFileName(path);
    }

    static override classInfo: ClassInfo<EmbeddedDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteLabel: 'Embedded Dashboard',
        properties: [
            makeDataPropertyInfo('data', { hideInPropertyGrid: true, hideInDocumentation: 'all' }),
            makeStylePropertyInfo('style', 'Default style', { hideInDocumentation: 'all' }),
            makeExpressionProperty({ name: 'dashboard', propertyGridGroup: 'specific' }, 'string'),
            {
                name: 'openDashboard',
                type: PropertyType.Any,
                computed: true,
                skipSearch: true,
                propertyGridGroup: 'specific',
                propertyGridRowComponent: 'open-embedded-dashboard',
                // There is nothing to open until a dashboard is set. The property is computed and
                // serves just to place its own row component in the property grid.
                disabled: ({ dashboard }) => !dashboard
            },
            {
                name: 'dashboardParameters',
                type: PropertyType.Array,
                typeClass: DashboardParameterDefinition,
                propertyGridGroup: 'specific',
                partOfNavigation: false,
                enumerable: false,
                hasExpressionProperties: true,
                defaultValue: []
            }
        ],
        defaultValue: { left: 0, top: 0, width: 430, height: 560, dashboardParameters: [] },
        icon: 'material:dashboard',
        // The names are built from positions: two parameters give dashboardParameters[0].value and
        // dashboardParameters[1].value. Removing the first one therefore renames the second, and
        // whoever looks a value up must build the name with the same function.
        getAdditionalFlowProperties: widget => widget.dashboardParameters.map((_, index) => ({ ...valueProperty, name: parameterValueName(index) })),
        check: (widget, messages) => {
            if (!widget.dashboard) messages.push(propertyNotSetMessage(widget, 'dashboard'));
        }
    });
}
registerClass('EmbeddedDashboardWidget', EmbeddedDashboardWidget);
