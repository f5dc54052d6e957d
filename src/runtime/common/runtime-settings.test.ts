import { expect, test, vi } from 'vitest';
import { ProjectStore } from '../../project/common/store/project-store.ts';
import { provideProjectFiles } from '../../project/common/store/project-files.ts';
import { RuntimeSettings } from './runtime-settings.ts';

test('a project in a scrapbook has no file beside it, and keeps what flows write while it is open', async () => {
    const files = { read: vi.fn(), write: vi.fn(), exists: vi.fn(), fetch: vi.fn() };
    provideProjectFiles(files);
    const store = ProjectStore.create({ type: 'project-editor' });
    store.filePath = 'scrapbook:///home/parts.qel-scrapbook|7';
    const settings = new RuntimeSettings(store);
    await settings.load();
    settings.writeSettings('limit', 5);
    await settings.save();
    expect([settings.readSettings('limit'), files.exists.mock.calls, files.write.mock.calls]).toEqual([5, [], []]);
});
