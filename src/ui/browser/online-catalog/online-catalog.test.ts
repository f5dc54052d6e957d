/*
 * Checks when loading a catalog leads to a download, by comparing the kept version with the online
 * one. The service is a set of mocks shared by all rows, and the main process and toasts are
 * replaced too.
 */
import { expect, test, vi } from 'vitest';
import type { CatalogVersionFile } from '../../../platform/common/catalogs/online-catalog.ts';

const service = { getKeptVersion: vi.fn(), fetchVersion: vi.fn(), downloadCatalog: vi.fn() };
vi.mock('../../../platform/browser/messages/main-process.ts', () => ({ mainProcess: { on: () => () => {}, fetch: async () => new Response('[]') } }));
vi.mock('../toast/toast.tsx', () => ({ info: vi.fn(), update: vi.fn(), error: vi.fn() }));

const { OnlineCatalog } = await import('./online-catalog.ts');

const at = (lastModified: string): CatalogVersionFile => ({ lastModified });
const [MAY, JUNE, DAMAGED] = [at('2026-05-01T00:00:00.000Z'), at('2026-06-01T00:00:00.000Z'), at('')];

// Each row gives the kept version, the online version and whether a download is expected.
test.each([
    ['none is kept', null, MAY, true],
    ['it is newer', MAY, JUNE, true],
    ['it is the same', MAY, MAY, false],
    ['it is older', JUNE, MAY, false],
    ['its date is damaged', MAY, DAMAGED, false],
    ['the kept date is damaged', DAMAGED, MAY, true]
])('the online catalog when %s', async (_, kept, online, isDownloaded) => {
    service.getKeptVersion.mockResolvedValue(kept);
    service.fetchVersion.mockResolvedValue(online);
    // Calls from the row before would otherwise be counted in the last expectation.
    service.downloadCatalog.mockClear();
    const catalog = new OnlineCatalog({ name: 'extensions', address: '/catalog/', service, isOnline: () => true });
    const check = vi.spyOn(catalog, 'checkNewVersionOfCatalog');
    catalog.load();
    // `load` returns no promise, so the test waits for the spied check to be called and then
    // awaits its result.
    await vi.waitFor(() => expect(check).toHaveBeenCalled());
    expect(await check.mock.results[0]!.value).toBe(isDownloaded);
    expect(service.downloadCatalog.mock.calls.map(([version]) => version)).toEqual(isDownloaded ? [online] : []);
});
