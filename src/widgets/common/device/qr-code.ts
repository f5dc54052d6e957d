/*
 * Shows a text as a QR symbol that is drawn in the editor by the painter. Where the text comes
 * from depends on the kind of project: with flows it is the result of an expression, otherwise the
 * data property itself. The error correction level goes to the painter as it is, and into a build
 * as a number.
 */
import { WIDGET_TYPE_QR_CODE } from '../../../flow/common/component-type-ids.ts';
import type { BuildAssets, ImageWriter } from '../../../pages/common/build/image-writer.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { evalProperty } from '../../../pages/common/drawing/property-values.ts';
import { makeStylePropertyInfo } from '../../../pages/common/widgets/widget-properties.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { VISUALISER_GROUP } from '../dashboard/dashboard-widget.ts';
import { qrProperties } from '../qr-properties.ts';
import { type ErrorCorrection, toErrorCorrectionWord } from '../qr-symbol.ts';
import { DeviceWidget, notForLite } from './device-widget.ts';
import { paintQRCode } from './painters/qr-code.ts';

/** A text as a QR symbol. */
export class QRCodeWidget extends DeviceWidget {
    /**
     * May be absent, for instance in a widget stored without it; new widgets start with medium.
     */
    declare errorCorrection?: ErrorCorrection;

    /**
     * The result can be anything an expression yields, including undefined, so the caller has to
     * turn it into a string.
     */
    getText(flowContext: FlowContext): unknown {
        if (!this.data) return undefined;
        return hasFlowSupport(this) ? evalProperty(flowContext, this, 'data') : this.data;
    }

    override draw(surface: Surface, flowContext: FlowContext): void {
        // A missing value becomes an empty text, because String alone would put the word undefined
        // into the symbol.
        const text = String(this.getText(flowContext) ?? '');
        paintQRCode(surface, { text, errorCorrection: this.errorCorrection, style: getDrawnStyle(this.style) });
    }

    override buildFlowWidgetSpecific(_assets: BuildAssets, writer: ImageWriter): void {
        // Takes two bytes. The text isn't written here, only what is particular to this widget.
        writer.writeUint16(toErrorCorrectionWord(this.errorCorrection));
    }

    static override classInfo: ClassInfo<QRCodeWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...notForLite,
        componentPaletteGroupName: VISUALISER_GROUP,
        flowComponentId: WIDGET_TYPE_QR_CODE,
        properties: [
            ...qrProperties,
            makeStylePropertyInfo('style', 'Default style')
        ],
        defaultValue: { left: 0, top: 0, width: 128, height: 128, errorCorrection: 'medium' },
        icon: 'material:qr_code'
    });
}
// A side effect of the import, which makes the class known under this name.
registerClass('QRCodeWidget', QRCodeWidget);
