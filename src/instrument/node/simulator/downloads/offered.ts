/*
 * Builds an in-memory map from path to content: firmware with release notes, scripts, connector
 * pictures, and the JSON lists that point to them. The inner function put stores an entry and
 * returns its full address, so each list is made from the results of earlier puts. The entry
 * "/downloads.json" comes last and names the pictures and the other lists. Keys are plain paths,
 * because SimulatedDownloads decodes a request before it looks it up.
 */
import { createHash } from 'node:crypto';
import { encodePng } from '../../../../base/node/png.ts';
import { makeFirmwareFile } from '../../../common/firmware-file.ts';

type Bytes = string | Uint8Array;

/** Everything that the maker of the simulated instrument offers online, by its path. */
export function makeDownloads(origin: string): Map<string, Bytes> {
    const files = new Map<string, Bytes>();
    // Stores under the plain path but returns the encoded address: "/scripts/1.2/Battery
    // discharge.py" comes back with "%20" for the blank. A second put under the same path replaces
    // the first.
    const put = (path: string, content: Bytes) => {
        files.set(path, content);
        return `${origin}${encodeURI(path)}`;
    };
    const putReleases = (folder: string, model: string, versions: readonly string[], preview?: string) => {
        const releases = versions.map(tag => {
            // The typed array keeps each square modulo 256, so index 15 gives 225, 16 gives 0 and
            // 17 gives 33. The name inside the file loses the leading "v" of the tag, while the
            // file name and tag_name keep it.
            const content = makeFirmwareFile(`${model} ${tag.replace(/^v/, '')}`, Uint8Array.from({ length: 20_000 }, (_, index) => index * index));
            const name = `${model.toLowerCase()}-${tag}.srec`;
            const url = put(`${folder}/${name}`, content);
            put(`${folder}/releases/tag/${tag}`, `${model} ${tag}: release notes`);
            // The digest is taken from the very bytes that are served, so content must not change
            // after this. Without a preview argument no release counts as a prerelease.
            return { tag_name: tag, prerelease: tag === preview, assets: [{ name, browser_download_url: url, digest: `sha256:${digestOf(content)}` }] };
        });
        put(`${folder}/releases.json`, JSON.stringify(releases));
    };
    putReleases('/firmware', 'Zarbo', ['1.9.0', '1.8.0', '1.7.3', '1.7.1', '1.7.0'], '1.9.0');
    putReleases('/modules/qp40', 'QP40', ['v1.2.0', 'v1.1.4', 'v1.0.0']);
    putReleases('/modules/qm08', 'QM08', ['v0.9.1', 'v0.9.0']);
    put('/manual/firmware', 'How to install firmware by hand');

    const catalog = SCRIPTS.map(({ name, description, versions }) => ({
        name,
        description,
        versions: versions.map(version => {
            const files = [`${name}.py`, `${name}.res`].map(file => put(`/scripts/${version}/${file}`, `# ${name} ${version}\nprint('${description}')\n`));
            return { version, files };
        })
    }));
    put('/scripts-catalog.json', JSON.stringify(catalog));
    const pages = ['qp40', 'qm08', 'qm08_relays'].map((name, index) => ({ url: put(`/pinouts/${name}.png`, drawConnector(4 + 4 * index)), fileName: `${name}_pinout.jpg` }));
    put('/downloads.json', JSON.stringify({ ...ADDRESSES, PINOUT_PAGES: pages }));
    return files;
}

const digestOf = (content: Uint8Array) => createHash('sha256').update(content).digest('hex');

const ADDRESSES = {
    FIRMWARE_RELEASES_URL: 'firmware/releases.json',
    FIRMWARE_RELEASES_PAGE: 'firmware/releases',
    FIRMWARE_UPGRADE_PAGE: 'manual/firmware',
    SCRIPTS_CATALOG_URL: 'scripts-catalog.json',
    MODULE_FIRMWARE_RELEASES_URL: 'modules/<model>/releases.json',
    MODULE_FIRMWARE_RELEASES_PAGE: 'modules/<model>/releases'
};

const SCRIPTS = [
    { name: 'Battery discharge', description: 'Discharges a cell at a set current and logs its capacity.', versions: ['1.2', '1.3'] },
    { name: 'Component tester', description: 'Draws the curve of a diode, a transistor or a resistor.', versions: ['1.0', '2.0', '2.1'] },
    { name: 'Power sequencer', description: 'Switches outputs on and off in order, with delays.', versions: ['1.0'] },
    { name: 'Solar panel simulator', description: 'Follows the curve of a panel as its light changes.', versions: ['1.0', '1.1'] }
];

/** Two rows of contacts. */
function drawConnector(contacts: number): Uint8Array {
    const [width, height] = [480, 240];
    // Each row is one filter byte followed by three bytes per pixel, 1441 in all. The zeros from
    // alloc make every filter byte 0, which means "unfiltered" in PNG.
    const rows = Buffer.alloc(height * (1 + width * 3));
    const fill = (left: number, top: number, size: number, color: readonly number[]) => {
        for (let y = top; y < top + size; y++) for (let x = left; x < left + size; x++) rows.set(color, y * (1 + width * 3) + 1 + x * 3);
    };
    // Even contacts go to the upper row and odd ones to the lower, two per column: contact 5
    // stands in column 2, at left 140 and top 140. Contact 0 has its own color. Up to 16 contacts
    // fit the width, as fill doesn't clip.
    for (let contact = 0; contact < contacts; contact++) fill(20 + 60 * (contact >> 1), contact % 2 ? 140 : 60, 40, contact ? [230, 190, 60] : [220, 60, 60]);
    return encodePng(width, height, rows);
}
