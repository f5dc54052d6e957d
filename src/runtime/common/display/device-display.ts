import { DeviceDisplay } from '../../../engine/common/display/device-display.ts';
import { readDeviceImage } from '../../../engine/common/image/device-image.ts';
import { findPage } from '../../../project/common/project/assets.ts';
import type { OpenDisplay } from './engine-display.ts';

/** The display of a project whose screens the device draws pixel by pixel. */
export const openDeviceDisplay: OpenDisplay = ({ projectStore, engine, runMap, image, reportError }) => {
    const { displayWidth: width, displayHeight: height } = runMap.assetMap;
    return new DeviceDisplay(engine, readDeviceImage(image), {
        width,
        height,
        reportError: (state, component, message) =>
            reportError({ flowStateIndex: state.index, flowIndex: state.flowIndex, componentIndex: component.index }, message),
        findPage: name => {
            const page = findPage(projectStore.project!, name);
            return page ? runMap.getFlowIndex(page) : -1;
        }
    });
};
