import { DeviceResources } from './device-resources.ts';
import { openImage } from './open-image.ts';
import { type PageData, readPages } from './widget-image.ts';

/** What a device draws: the part of an image that dashboards and LVGL don't have. */
export interface DeviceImage {
    /** Nothing where a page is missing between others with ids. */
    readonly pages: readonly (PageData | undefined)[];
    readonly resources: DeviceResources;
}

export function readDeviceImage(image: Uint8Array<ArrayBuffer>): DeviceImage {
    const opened = openImage(image);
    return { pages: readPages(opened.root), resources: new DeviceResources(opened) };
}
