import { Zip, ZipDeflate } from 'fflate';
import { toBase64 } from '../../base/common/base64.ts';
import { joinBytes } from '../../base/common/bytes.ts';
import { getJSON } from '../../project/common/store/project-text.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { writeMapText } from './assets/map-text.ts';
import type { BuiltConfiguration } from './build-configuration.ts';
import type { GeneratedFile } from './template-files.ts';

/** The same project makes the same package: its file gets the earliest date that an archive can hold. */
const NO_DATE = new Date(1980, 0, 1);
const BYTES_IN_STEP = 1 << 16;

/** A dashboard as others open it: the project in one file, and in another one what was built of it. */
export function* packDashboard(store: ProjectStore, name: string, { image, map }: Required<BuiltConfiguration>): Generator<void, GeneratedFile[]> {
    const archive = yield* pack(`${name}.qel-project`, getJSON(store, 0));
    const mapText = yield* writeMapText(map, false);
    return [
        { path: `${name}.qel-dashboard`, content: archive },
        { path: `${name}.qel-project-build`, content: `{"GUI_ASSETS_DATA_MAP_JS":${mapText},"GUI_ASSETS_DATA":"${toBase64(image)}"}` }
    ];
}

function* pack(name: string, text: string): Generator<void, Uint8Array<ArrayBuffer>> {
    const chunks: Uint8Array[] = [];
    const zip = new Zip((error, chunk) => {
        if (error) throw error;
        chunks.push(chunk);
    });
    const file = new ZipDeflate(name, { level: 9 });
    file.mtime = NO_DATE;
    zip.add(file);
    const bytes = new TextEncoder().encode(text);
    for (let start = 0; start < bytes.length; start += BYTES_IN_STEP) {
        file.push(bytes.subarray(start, start + BYTES_IN_STEP));
        yield;
    }
    file.push(new Uint8Array(), true);
    zip.end();
    return joinBytes(chunks);
}
