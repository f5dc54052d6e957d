import * as v from 'valibot';
import { defineService, method } from '../../platform/common/messages/contract.ts';

const address = v.optional(v.string());

/**
 * The list of downloads for the instrument. All addresses may be relative to it, and any may be missing. "<model>"
 * stands for the model of a module in lower-case letters. Release notes of a version follow the address of the
 * page with "/tag/" and the version.
 */
export const zarboAddressesSchema = v.object({
    /** The releases of its own firmware, as hosts of code list them. */
    FIRMWARE_RELEASES_URL: address,
    FIRMWARE_RELEASES_PAGE: address,
    /** How to install firmware by hand. */
    FIRMWARE_UPGRADE_PAGE: address,
    SCRIPTS_CATALOG_URL: address,
    MODULE_FIRMWARE_RELEASES_URL: address,
    MODULE_FIRMWARE_RELEASES_PAGE: address,
    /** PNG images, and the names of the JPEG files that the instrument gets. */
    PINOUT_PAGES: v.optional(v.array(v.object({ url: v.string(), fileName: v.string() })), [])
});

export type ZarboAddresses = v.InferOutput<typeof zarboAddressesSchema>;

export const downloadsService = defineService('zarbo-downloads', {
    /** The addresses of the list that the settings name, made whole; null when they name none. */
    findAddresses: method<ZarboAddresses | null>()(),
    fetchJson: method<unknown>()(v.string()),
    /** The bytes of a file. One with another SHA-256 digest than given is refused. */
    fetchFile: method<Uint8Array<ArrayBuffer>>()(v.string(), v.nullable(v.string())),
    /** A file of this computer. */
    readFile: method<Uint8Array<ArrayBuffer>>()(v.string())
});
