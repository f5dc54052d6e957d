/*
 * Finds where a dashboard's settings are kept: a file looked up by the uuid of the instrument, and
 * in it a name made from the dashboard's title. An instrument without a uuid has no such place.
 * The files of all instruments with the same extension id are looked up when findPathsOfAll is
 * called, not before.
 */
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { instruments, instrumentsReady } from '../../../instrument/browser/instruments.ts';
import type { InstrumentSettings } from '../../../project/common/store/project-store.ts';
import { runtimeSettings } from '../connect-runtime-settings.ts';

/** Where an instrument keeps what one of its dashboards goes on with: all of its kind share the dashboard, and each version replaces that. */
export async function findInstrumentSettings({ record, extension, instrumentExtensionId }: InstrumentObject, dashboardIndex: number): Promise<InstrumentSettings | undefined> {
    if (!record.uuid) return undefined;
    const titles = (extension.properties.dashboards ?? []).slice(0, dashboardIndex + 1).map(({ title }) => title);
    // Equal titles are numbered by their place: of the titles A, B, A, index 0 gives "A" and index
    // 2 gives "A 2".
    const title = titles.at(-1) ?? '';
    const alike = titles.filter(other => other === title).length;
    return {
        path: await runtimeSettings.findFileOfInstrument(record.uuid),
        dashboard: alike > 1 ? `${title} ${alike}` : title,
        findPathsOfAll: async () => {
            await instrumentsReady;
            const alike = [...instruments.values()].filter(other => other.record.uuid && other.instrumentExtensionId === instrumentExtensionId);
            return Promise.all(alike.map(({ record }) => runtimeSettings.findFileOfInstrument(record.uuid)));
        }
    };
}
