/*
 * Checks when dashboards inside an instrument or a widget are loaded, when they run at once and
 * when they wait for the user. The files are made up from their paths, and agreements are digests
 * in a set. That set is shared and not emptied between the tests, so what the first test agrees to
 * runs at once in the second: their order matters.
 */
import { when } from 'mobx';
import { beforeAll, expect, test, vi } from 'vitest';
import '../../../actions/common/actions-part.ts';
import '../../../widgets/common/widgets-part.ts';
import { openPage } from '../../../pages/common/testing/open-page.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { initProjectEditor } from '../../../project/common/project-editor.ts';
import { provideAgreements } from '../../../project/common/store/agreements.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import type { EmbeddedDashboardWidget } from '../../../widgets/common/dashboard/embedded-dashboard.ts';
import '../../common/simulator/wasm-runtime.ts';
import { InnerDashboard } from './inner-dashboard.ts';
import { InstrumentDashboard } from './instrument-dashboard.ts';

/**
 * Notes each path that is read, so that a test can count how often a file was loaded.
 */
const reads: string[] = [];
const agreed = new Set<string>();
const general = { projectVersion: 'v3', projectType: 'dashboard' };
const project = { settings: { general, build: {} }, userPages: [{ name: 'Main', components: [] }] };
/** What the file has that the dashboards "d0-importing" use. */
let library: object = project;

beforeAll(async () => {
    await initProjectEditor();
    provideProjectFiles({
        read: async (path: string) => {
            reads.push(path);
            // Only paths with d0 in them exist; the tests for unreadable files use names without
            // it.
            if (!path.includes('d0')) throw new Error('ENOENT: no such file');
            // The imported file has d0 in its name as well, or the check above would refuse it.
            const importing = { ...project, settings: { general: { ...general, imports: [{ projectFilePath: 'library-d0.qel-project', importAs: 'lib' }] }, build: {} } };
            return new TextEncoder().encode(JSON.stringify(path.includes('library') ? library : path.includes('importing') ? importing : project));
        },
        exists: async () => false
    } as never);
    // No file is saved by its own editor in these tests, so there is no change for follow to carry
    // an agreement over.
    provideAgreements({ has: async digest => agreed.has(digest), add: async digest => void agreed.add(digest), follow: async () => {} });
});

test('the dashboard of an instrument is loaded once, and one that was closed meanwhile not at all', async () => {
    const dashboard = new InstrumentDashboard({} as never, '/extension/d0.qel-project', async () => undefined);
    dashboard.load();
    // The second call comes while the first is still loading, and must not read the file again.
    dashboard.load();
    await when(() => dashboard.isUnknown);
    await dashboard.runUnknown();
    expect(reads.filter(path => path.includes('d0.qel-project') && !path.includes('settings'))).toHaveLength(1);
    expect(dashboard.running!.store.context.type).toBe('instrument-dashboard');
    dashboard.reload();
    // Closes while the reload is still under way. Its result must then show up neither as a
    // running dashboard nor as an error.
    dashboard.close();
    // A timer comes after the promises that are ready to go on, so a late result would be there by
    // now.
    await new Promise(resolve => setTimeout(resolve));
    expect([dashboard.running, dashboard.error]).toEqual([undefined, undefined]);
});

test('who agrees to a dashboard agrees to what it imports as well, and neither is run when it has changed', async () => {
    const { store, find } = openPage({ components: [{ objID: 'inner', type: 'EmbeddedDashboardWidget', left: 0, top: 0, width: 9, height: 9 }] });
    const around = new InstrumentDashboard({} as never, '/extension/d0.qel-project', async () => undefined);
    around.load();
    // Nobody is asked here, as the first test has agreed to the same content.
    await when(() => around.running !== undefined);
    // This path begins with /b and the one below with /a, though both give the same content. An
    // agreement has to hold for what is in a file, wherever it lies.
    const inside = (projectStore: typeof store) => () => new InnerDashboard(find<EmbeddedDashboardWidget>('inner'), { projectStore, flowState: {}, dataContext: new Map() } as unknown as FlowContext, '/b/d0-importing.qel-project');
    const alone = () => {
        const dashboard = new InstrumentDashboard({} as never, '/a/d0-importing.qel-project', async () => undefined);
        dashboard.load();
        return dashboard;
    };
    const settle = async (open: () => InnerDashboard | InstrumentDashboard) => {
        const dashboard = open();
        // Loading ends in one of two ways, running or waiting. The tests then read from isUnknown
        // which it was.
        await when(() => dashboard.running !== undefined || dashboard.isUnknown);
        return dashboard;
    };
    // Only the library differs between the two rounds; the text of the importing project stays the
    // same. In round one the dashboard waits, is agreed to and runs. In round two it has to wait
    // again, just because the import has another page name.
    for (const name of ['harmless', 'harmful']) {
        library = { ...project, userPages: [{ name, components: [] }] };
        const first = await settle(alone);
        expect(first.isUnknown).toBe(true);
        // The project around was loaded to run and is not being edited, so it doesn't vouch for
        // what it shows.
        expect((await settle(inside(around.running!.store))).isUnknown).toBe(true);
        // What a project shows that is being edited runs when the user runs that.
        expect((await settle(inside(store))).isUnknown).toBe(false);
        // One agreement is enough for both places, the instrument and the widget.
        await first.runUnknown();
        for (const open of [alone, inside(around.running!.store)]) expect((await settle(open)).isUnknown).toBe(false);
    }
});

test('a dashboard that can not be read says so', async () => {
    const log = vi.spyOn(console, 'error').mockImplementation(() => {});
    const dashboard = new InstrumentDashboard({} as never, '/extension/d1.qel-project', async () => undefined);
    dashboard.load();
    await when(() => dashboard.error === 'Failed to load file!');
    log.mockRestore();
});

test('a dashboard inside itself, at any depth, is not loaded again', async () => {
    const { store, find } = openPage({ components: [{ objID: 'inner', type: 'EmbeddedDashboardWidget', left: 0, top: 0, width: 9, height: 9 }] });
    // Gives the edited project a path, as one without a path is never found to be the same file.
    store.setProject(store.project!, '/a/d0.qel-project');
    const widget = find<EmbeddedDashboardWidget>('inner');
    const open = (projectStore: typeof store, path: string) => new InnerDashboard(widget, { projectStore, flowState: {}, dataContext: new Map() } as unknown as FlowContext, path);
    // The constructor finds the cycle before it loads anything, so the error is there without
    // waiting.
    expect(open(store, '/a/d0.qel-project').error).toBe('Cycle detected in Embedded Dashboard widget');
    const other = open(store, '/b/d0.qel-project');
    await when(() => other.running !== undefined);
    // Two levels deep: /b/d0 is shown by /a/d0 and wants to show /a/d0 again. The file around it
    // is another one, so the search has to go one store further up.
    expect(open(other.running!.store, '/a/d0.qel-project').error).toBe('Cycle detected in Embedded Dashboard widget');
    other.close();
    const missing = open(store, '/b/missing.qel-project');
    await when(() => missing.error === 'Failed to load: /b/missing.qel-project');
});
