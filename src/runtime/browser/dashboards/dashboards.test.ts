import { when } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import '../../../actions/common/actions-part.ts';
import '../../../widgets/common/widgets-part.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import type { FlowContext } from '../../../pages/common/drawing/flow-context.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import type { EmbeddedDashboardWidget } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import '../../common/simulator/wasm-runtime.ts';
import { InnerDashboard } from './inner-dashboard.ts';
import { InstrumentDashboard } from './instrument-dashboard.ts';

const reads: string[] = [];
const project = { settings: { general: { projectVersion: 'v3', projectType: 'dashboard' }, build: {} }, userPages: [{ name: 'Main', components: [] }] };

beforeAll(async () => {
    await initProjectEditor();
    provideProjectFiles({
        read: async (path: string) => {
            reads.push(path);
            if (!path.includes('d0')) throw new Error('ENOENT: no such file');
            return new TextEncoder().encode(JSON.stringify(project));
        },
        exists: async () => false
    } as never);
});

test('the dashboard of an instrument is loaded once, and one that was closed meanwhile not at all', async () => {
    const dashboard = new InstrumentDashboard({} as never, '/extension/d0.qel-project');
    dashboard.load();
    dashboard.load();
    await when(() => dashboard.running !== undefined);
    expect(reads.filter(path => path.includes('d0.qel-project') && !path.includes('settings'))).toHaveLength(1);
    expect(dashboard.running!.store.context.type).toBe('instrument-dashboard');
    dashboard.reload();
    dashboard.close();
    await new Promise(resolve => setTimeout(resolve));
    expect([dashboard.running, dashboard.error]).toEqual([undefined, undefined]);
});

test('a dashboard that can not be read says so', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const dashboard = new InstrumentDashboard({} as never, '/extension/d1.qel-project');
    dashboard.load();
    await when(() => dashboard.error === 'Failed to load file!');
    log.mockRestore();
});

test('a dashboard inside itself, at any depth, is not loaded again', async () => {
    const { store, find } = openPage({ components: [{ objID: 'inner', type: 'EmbeddedDashboardWidget', left: 0, top: 0, width: 9, height: 9 }] });
    store.setProject(store.project!, '/a/d0.qel-project');
    const widget = find<EmbeddedDashboardWidget>('inner');
    const open = (projectStore: typeof store, path: string) => new InnerDashboard(widget, { projectStore, flowState: {} } as unknown as FlowContext, path);
    expect(open(store, '/a/d0.qel-project').error).toBe('Cycle detected in Embedded Dashboard widget');
    const other = open(store, '/b/d0.qel-project');
    await when(() => other.running !== undefined);
    expect(open(other.running!.store, '/a/d0.qel-project').error).toBe('Cycle detected in Embedded Dashboard widget');
    other.close();
    const missing = open(store, '/b/missing.qel-project');
    await when(() => missing.error === 'Failed to load: /b/missing.qel-project');
});
