/*
 * Shows a measured value, or the chosen part of it, in the editor and writes the choice for the
 * device. `displayOption` is the thread through the code: the list of options gives it its
 * numbers, `draw` passes it to the painter, the build writes it as a byte and the check insists on
 * it. The version of the project decides which further properties apply and whether a refresh rate
 * stands in the record.
 */
import { WIDGET_TYPE_DISPLAY_DATA } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getTextValue } from '../../../pages/common/drawing/property-values.ts';
import type { Style } from '../../../pages/common/styles/style.ts';
import { makeStylePropertyInfo, migrateStyleProperty } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isNotV1Project, isV1Project, isV3OrNewerProject } from '../../../project/common/project/project-types.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { DeviceWidget, getFlowDataIndex, notForLite, refreshRateProperty } from './device-widget.ts';
import { DisplayOption, paintDisplayData } from './painters/display-data.ts';
import { toDrawnText } from './static-text.ts';

/**
 * The position in this list becomes the stored `id` and the byte in the record: "Fraction" is 3.
 * Moving or inserting a label would change the meaning of saved projects, and the order has to
 * agree with `DisplayOption`.
 */
const DISPLAY_OPTIONS = ['All', 'Integer', 'Fraction and unit', 'Fraction', 'Unit', 'Integer and fraction'].map((label, id) => ({ id, label }));

/** A measured value, or a part of it. */
export class DisplayDataWidget extends DeviceWidget {
    /**
     * Offered in v1 projects only and not used for drawing here.
     */
    declare focusStyle?: Style;
    declare displayOption?: DisplayOption;
    declare refreshRate?: string;

    override draw(surface: Surface, flowContext: FlowContext): void {
        const text = toDrawnText(getTextValue(flowContext, this, 'data'));
        // A missing option is drawn as the whole value, which matches the 0 that the build writes
        // for it.
        paintDisplayData(surface, { text, displayOption: this.displayOption ?? DisplayOption.All, style: getDrawnStyle(this.style) });
    }

    override buildFlowWidgetSpecific(assets: BuildAssets, writer: ImageWriter): void {
        // The version alone decides whether this field exists. A v3 project without flows still
        // gets it, filled with 0, while in v2 the record is just the byte: option 3 gives a lone
        // 3.
        if (isV3OrNewerProject(this)) writer.writeInt16(getFlowDataIndex(assets, this, 'refreshRate'));
        writer.writeUint8(this.displayOption ?? 0);
    }

    static override classInfo: ClassInfo<DisplayDataWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        flowComponentId: WIDGET_TYPE_DISPLAY_DATA,
        properties: [
            makeDataPropertyInfo('data'),
            makeStylePropertyInfo('style', 'Default style'),
            makeStylePropertyInfo('focusStyle', 'Focused style', { isOptional: true, disabled: isNotV1Project }),
            { name: 'displayOption', type: PropertyType.Enum, enumItems: DISPLAY_OPTIONS, propertyGridGroup: 'specific' },
            refreshRateProperty
        ],
        defaultValue: { data: 'data', left: 0, top: 0, width: 64, height: 32, displayOption: 0 },
        // The name of a variable that flows don't have would keep the project from running.
        componentDefaultValue: ({ projectTypeTraits }) => (projectTypeTraits.hasFlowSupport ? { data: undefined } : {}),
        icon: 'material:pin',
        // `??=` leaves a stored rate alone and fills in only a missing one. Without a project, or
        // without flows, no rate is added.
        beforeLoadHook: (_widget, json, project?: Project) => {
            migrateStyleProperty(json, 'focusStyle');
            if (project?.projectTypeTraits.hasFlowSupport) json.refreshRate ??= '0';
        },
        check: (widget, messages) => {
            if (!widget.data) messages.push(propertyNotSetMessage(widget, 'data'));
            // `?? undefined` folds null into undefined, so both count as not set. A plain test for
            // truth would also report 0, which is the valid choice "All". Projects of v1 may leave
            // the option out.
            if ((widget.displayOption ?? undefined) === undefined && !isV1Project(widget)) messages.push(propertyNotSetMessage(widget, 'displayOption'));
        }
    });
}
registerClass('DisplayDataWidget', DisplayDataWidget);
