/*
 * Describes a QR code widget and settles its two colours. The same colour pair feeds the style
 * hook, which paints the element's background, so the ground around the modules matches the one
 * they were chosen against.
 */
import { mostReadable } from '../../../base/common/readable-colors.ts';
import type { ElementStyle, FlowContext } from '../../../pages/common/components/flow-context.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { qrProperties } from '../qr-properties.ts';
import type { ErrorCorrection } from '../qr-symbol.ts';
import { forDashboards, VISUALISER_GROUP } from './dashboard-widget.ts';

export class QRCodeDashboardWidget extends Widget {
    declare errorCorrection?: ErrorCorrection;

    /** A colour that the style leaves open is the one with which the code can be read. */
    get colors(): { modules: string; ground: string } {
        // Each missing colour is chosen as black or white against the other one. With just a black
        // ground set, the modules become white; with neither set, the modules are chosen against
        // white and come out black, and the ground then comes out white.
        const [modules, ground] = [this.style.getColor('color'), this.style.getColor('backgroundColor')];
        const against = (color = '#ffffff') => mostReadable(color, ['#000000', '#ffffff']);
        return { modules: modules ?? against(ground), ground: ground ?? against(modules ?? '#000000') };
    }

    override styleHook(style: ElementStyle, flowContext: FlowContext): void {
        super.styleHook(style, flowContext);
        // Has to follow the base hook, so that the resolved ground replaces whatever background
        // that hook has set.
        style.backgroundColor = this.colors.ground;
    }

    static override classInfo: ClassInfo<QRCodeDashboardWidget> = makeDerivedClassInfo(Widget.classInfo, {
        ...forDashboards,
        componentPaletteGroupName: VISUALISER_GROUP,
        properties: [...qrProperties],
        defaultValue: {
            left: 0,
            top: 0,
            width: 128,
            height: 128,
            errorCorrection: 'medium',
            style: { useStyle: 'default', color: 'white', backgroundColor: 'black' }
        },
        icon: 'material:qr_code',
        beforeLoadHook: (_code, json) => {
            json.type = 'QRCodeDashboardWidget';
        }
    });
}
registerClass('QRCodeDashboardWidget', QRCodeDashboardWidget);
