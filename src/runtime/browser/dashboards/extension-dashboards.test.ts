/*
 * Plays three installations of one extension and looks at whose dashboards the user is asked
 * about. Agreements and files are kept in memory, and a mock answers in place of the dialog. The
 * digests in versions stand for the contents of the sources and are changed by hand between
 * installations.
 */
import { expect, test, vi } from 'vitest';
import '../../../widgets/common/widgets-part.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { provideAgreements } from '../../../project/common/store/agreements.ts';
import { followOwnChange } from '../../../project/common/store/own-projects.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { letOwnDashboardsRun } from './extension-dashboards.ts';

/**
 * Vitest moves vi.mock above the imports, so the function it uses has to be made by vi.hoisted to
 * exist by then.
 */
const { confirmWithCare } = vi.hoisted(() => ({ confirmWithCare: vi.fn() }));
vi.mock('../../../ui/browser/dialog/message-box.tsx', () => ({ confirmWithCare }));

test("a stranger's dashboard that comes to the user's own waits until he agrees to it too, and so does his own when somebody else has changed it", async () => {
    const known = new Set<string>();
    provideAgreements({ has: async digest => known.has(digest), add: async digest => void known.add(digest), follow: async (before, after) => void (known.has(before) && known.add(after)) });
    // Goes into the page name, so each installation gives dashboards with new content. They are
    // never known by themselves, and the digest of the source decides.
    let build = 0;
    const read = async (path: string) => new TextEncoder().encode(JSON.stringify({ settings: { general: {}, build: {} }, userPages: [{ name: `${path} ${build}`, components: [] }] }));
    const versions: Record<string, string> = { '/mine/a.qel-project': 'first', '/downloads/b.qel-project': 'foreign' };
    provideProjectFiles({ read, exists: async () => false, findVersion: async (path: string) => ({ stamp: '', digest: versions[path] }) } as never);
    const extension = { id: 'meter', name: 'Meter', installationFolderPath: '/meter' } as ExtensionDescriptor;
    const install = async (...sources: string[]) => {
        build++;
        // Forgets the calls but keeps the answers set below.
        confirmWithCare.mockClear();
        await letOwnDashboardsRun(extension, sources);
        // Takes the names out of the dialog's text, which has to end with them and a full stop.
        return confirmWithCare.mock.calls.map(([, detail]) => /who has made (.*)\.$/.exec(detail)![1]);
    };
    // Yes to the first question, no to all later ones.
    confirmWithCare.mockResolvedValueOnce(true).mockResolvedValue(false);
    expect(await install('/mine/a.qel-project')).toEqual(['"a.qel-project"']);
    // A change by the user himself: the agreement to first passes on to changed, so only b is
    // asked about next.
    await followOwnChange('first', 'changed');
    versions['/mine/a.qel-project'] = 'changed';
    expect(await install('/mine/a.qel-project', '/downloads/b.qel-project')).toEqual(['"b.qel-project"']);
    // This time nothing carries the agreement over, as when somebody else has changed the file.
    versions['/mine/a.qel-project'] = 'pulled';
    expect(await install('/mine/a.qel-project')).toEqual(['"a.qel-project"']);
});
