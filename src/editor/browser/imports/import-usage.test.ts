/*
 * Runs ImportUsage over a small project that imports a library as "lib". Names must be found both
 * in an expression and in a property that names a user widget, while the project's own variable
 * must stay out.
 */
import { expect, test, vi } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../pages/common/register-pages.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import '../../../widgets/common/register-widgets.ts';
import { ImportUsage } from './import-usage.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

test('what expressions use of an imported project is found too', async () => {
    // The expression mixes two variables of the library with one of the project itself.
    const widget = { type: 'TextDashboardWidget', data: 'lib.limits.low + lib.unit + fileName' };
    const project = openProject({
        general: { imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] },
        globalVariables: [{ name: 'fileName', type: 'string' }],
        userPages: [{ name: 'Main', components: [widget, { type: 'UserWidgetWidget', userWidgetPageName: 'lib.Dial' }] }]
    });
    const store = getProjectStore(project);
    // The library has a fileName as well. The project writes it without the prefix and so means
    // its own, which makes a wrong match show up in the result.
    const variables = ['limits', 'unit', 'fileName'].map(name => ({ name, type: name === 'limits' ? 'struct:Limits' : 'string' }));
    const library = loadProject(store, {
        settings: { general: { projectType: 'dashboard' }, build: {} },
        variables: { globalVariables: variables, structures: [{ name: 'Limits', fields: [{ name: 'low', type: 'double' }] }], enums: [] },
        userWidgets: [{ name: 'Dial', components: [] }]
    });
    const [directive] = project.settings.general.imports;
    // The library is entered among the open projects by hand, tied to the directive. Without a
    // project behind the directive, ImportUsage would skip every name.
    store.openProjectsManager.openProjects = [{ filePath: 'lib', project: library, masterOf: [], importedBy: [directive!] }];
    const usage = new ImportUsage(directive!);
    usage.search(store);
    // The search reports its end through a callback, so the test has to wait for it.
    await vi.waitFor(() => expect(usage.isSearching).toBe(false));
    // "lib.limits.low" counts as "lib.limits", with no entry for the field. Arrays also fix the
    // order, which is that of the finds.
    expect([...usage.names].map(([collection, names]) => [collection, [...names]])).toEqual([
        ['variables/globalVariables', ['lib.limits', 'lib.unit']],
        ['pages', ['lib.Dial']]
    ]);
});
