/*
 * Builds small projects in memory and checks how the choice of configurations decides what comes
 * out: one test looks at the map of the result, the other at the messages in the Output section.
 * Both rely on buildAssets taking the first configuration, which is "Default" here.
 */
import { expect, test } from 'vitest';
import '../../actions/common/register-actions.ts';
import { describeFlow } from '../../actions/common/testing/describe-flow.ts';
import { getOutput, openProject } from '../../flow/common/testing/open-project.ts';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { buildAssets } from './build-assets.ts';

test.each([
    ['dashboard', ['limit']],
    ['firmware', []]
])('what is chosen for no configuration stays out of the build, except in dashboards, which have no such choice: %s', (projectType, built) => {
    // An empty usedIn stands for the choice of no configuration. The same variable then reaches
    // the map of the dashboard, but not that of the firmware.
    const limit = { name: 'limit', type: 'integer', defaultValue: '7', usedIn: [] };
    const settings = { general: { projectType, flowSupport: true }, build: { configurations: [{ name: 'Default' }] } };
    const { project } = openPage({ components: [] }, { globalVariables: [limit], settings });
    expect(buildAssets(project).GUI_ASSETS_DATA_MAP_JS.globalVariables.map(({ name }) => name)).toEqual(built);
});

test('a page or an action of another configuration can neither be shown nor called', () => {
    // Only the second configuration has these two, while the flow of Main refers to both, so each
    // reference must fail in a build of the first.
    const inSmall = (name: string) => ({ name, usedIn: ['Small'], ...describeFlow({ start: 'Start' }) });
    const steps = { start: 'Start', show: { type: 'ShowPage', page: 'Details' }, call: { type: 'CallAction', action: 'Beep' } };
    const project = openProject({
        projectType: 'firmware',
        flowSupport: true,
        build: { configurations: [{ name: 'Default' }, { name: 'Small' }] },
        userPages: [{ name: 'Main', ...describeFlow(steps, ['start -> show', 'show -> call']) }, inSmall('Details')],
        actions: [{ ...inSmall('Beep'), implementationType: 'flow' }]
    });
    buildAssets(project);
    // The whole output is compared, so a further message would fail the test too. The page comes
    // before the action, as in the flow.
    expect(getOutput(project).map(({ text }) => text)).toEqual([
        ...['Details', 'Beep'].map(name => expect.stringContaining(`"${name}" is not used in the configuration "Default"`))
    ]);
});
