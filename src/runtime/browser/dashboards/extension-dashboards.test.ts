import { expect, test, vi } from 'vitest';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { letOwnDashboardsRun } from './extension-dashboards.ts';

const { agreed, running, confirmPromise } = vi.hoisted(() => ({ agreed: new Set<string>(), running: new Set<string>(), confirmPromise: vi.fn() }));
vi.mock('../../../platform/browser/messages/main-process.ts', () => ({
    mainProcess: { client: () => ({ isAgreed: async (_: string, which: string) => agreed.has(which), remember: async (_: string, which: string) => agreed.add(which) }) }
}));
vi.mock('../../../project/common/store/known-dashboards.ts', () => ({ isKnownFile: async (path: string) => running.has(path), letFileRun: async (path: string) => running.add(path) }));
vi.mock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmPromise }));

test("a stranger's dashboard that comes to the user's own waits until he agrees to it too", async () => {
    const extension = { id: 'meter', name: 'Meter', installationFolderPath: '/meter' } as ExtensionDescriptor;
    confirmPromise.mockResolvedValueOnce(true).mockResolvedValue(false);
    await letOwnDashboardsRun(extension, ['/mine/a.qel-project']);
    // It was changed and built again.
    running.clear();
    await letOwnDashboardsRun(extension, ['/mine/a.qel-project', '/downloads/b.qel-project']);
    expect([...running]).toEqual(['/meter/d0.qel-project']);
    expect(confirmPromise.mock.calls.map(([, detail]) => /who has made (.*)\.$/.exec(detail)![1])).toEqual(['"a.qel-project"', '"b.qel-project"']);
});
