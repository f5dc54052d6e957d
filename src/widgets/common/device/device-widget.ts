import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import type { TextValue } from '../../../pages/common/drawing/property-values.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';

/** A widget on the screen of a device. What the editor shows is drawn by the painter that also draws it while it runs. */
export abstract class DeviceWidget extends Widget {
    /** Draws the widget on a transparent surface of its size, with the values that it has in the editor. */
    abstract draw(surface: Surface, flowContext: FlowContext): void;
}

/** What the records of the widgets say that GUI Lite projects have too. */
export const forDevices = { enabledInComponentPalette: (projectType: string) => projectType !== 'lvgl' && projectType !== 'dashboard' };
export const notForLite = {
    enabledInComponentPalette: (projectType: string) => forDevices.enabledInComponentPalette(projectType) && projectType !== 'qel-gui-lite'
};

/** An expression whose value isn't known is shown itself. */
export const toDrawnText = (value: TextValue): string => (typeof value === 'string' ? value : value.expression);
