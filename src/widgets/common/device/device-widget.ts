import type { BuildAssets } from '../../../pages/common/build/image-writer.ts';
import { makeDataPropertyInfo } from '../../../pages/common/components/expression-properties.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Surface } from '../../../pages/common/device-drawing/surface.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import { hasFlowSupport, hasNotFlowSupport } from '../../../project/common/project/project-types.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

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

/** How often the device looks at the value again, in milliseconds. */
export const refreshRateProperty = makeDataPropertyInfo('refreshRate', { disabled: hasNotFlowSupport, defaultValue: '0' });

/** Only flows have such a value; the numbers of global variables have no place there. */
export const getFlowDataIndex = (assets: BuildAssets, widget: Widget, name: string): number =>
    hasFlowSupport(widget) ? assets.getWidgetDataItemIndex(widget, name) : 0;

/** The embedded styles of a new widget, each of which begins with a named one. Modules may lack the styles of whole devices. */
export function presetStyles({ project, projectTypeTraits }: ProjectStore, ofDevices: Record<string, string>, ofModules: Record<string, string> = {}) {
    const { isFirmware, isFirmwareModule, isResource, isApplet } = projectTypeTraits;
    if (!isFirmware) return {};
    const isModule = isFirmwareModule || isResource || isApplet;
    const nameOf = (property: string) => {
        const name = ofDevices[property];
        return isModule ? (ofModules[property] ?? (findStyle(project!, name) ? name : 'default')) : name;
    };
    return Object.fromEntries(Object.keys(ofDevices).map(property => [property, { useStyle: nameOf(property) }]));
}
