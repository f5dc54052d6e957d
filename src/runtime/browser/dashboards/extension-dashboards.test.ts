import { expect, test, vi } from 'vitest';
import '../../../widgets/common/widgets-part.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { provideKnownDashboards } from '../../../project/common/store/known-dashboards.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { letOwnDashboardsRun } from './extension-dashboards.ts';

const { agreed, confirmPromise } = vi.hoisted(() => ({ agreed: new Set<string>(), confirmPromise: vi.fn() }));
vi.mock('../../../platform/browser/messages/main-process.ts', () => ({
    mainProcess: { client: () => ({ isAgreed: async ([, which]: string[]) => agreed.has(which!), remember: async ([, which]: string[]) => agreed.add(which!) }) }
}));
vi.mock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmPromise }));

test("a stranger's dashboard that comes to the user's own waits until he agrees to it too", async () => {
    const running = new Set<string>();
    provideKnownDashboards({ has: async digest => running.has(digest), add: async digest => void running.add(digest) });
    const read = async (path: string) => new TextEncoder().encode(JSON.stringify({ settings: { general: {}, build: {} }, userPages: [{ name: path, components: [] }] }));
    provideProjectFiles({ read, exists: async () => false } as never);
    const extension = { id: 'meter', name: 'Meter', installationFolderPath: '/meter' } as ExtensionDescriptor;
    confirmPromise.mockResolvedValueOnce(true).mockResolvedValue(false);
    await letOwnDashboardsRun(extension, ['/mine/a.qel-project']);
    const first = [...running];
    // It was changed and built again.
    running.clear();
    await letOwnDashboardsRun(extension, ['/mine/a.qel-project', '/downloads/b.qel-project']);
    expect([first.length, [...running]]).toEqual([1, first]);
    expect(confirmPromise.mock.calls.map(([, detail]) => /who has made (.*)\.$/.exec(detail)![1])).toEqual(['"a.qel-project"', '"b.qel-project"']);
});
