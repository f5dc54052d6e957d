import { openDisplay } from '../../../engine/common/display/open-display.ts';
import type { OpenDisplay } from './engine-display.ts';

/** The display of a project whose screens the device draws pixel by pixel. */
export const openDeviceDisplay: OpenDisplay = ({ engine, runMap, image, reportError }) =>
    openDisplay(engine, { image, map: runMap.assetMap }, reportError);
