import { expect, test } from 'vitest';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { buildAssets } from './build-assets.ts';

test.each([
    ['dashboard', ['limit']],
    ['firmware', []]
])('what is chosen for no configuration stays out of the build, except in dashboards, which have no such choice: %s', (projectType, built) => {
    const limit = { name: 'limit', type: 'integer', defaultValue: '7', usedIn: [] };
    const settings = { general: { projectType, flowSupport: true }, build: { configurations: [{ name: 'Default' }] } };
    const { project } = openPage({ components: [] }, { globalVariables: [limit], settings });
    expect(buildAssets(project).GUI_ASSETS_DATA_MAP_JS.globalVariables.map(({ name }) => name)).toEqual(built);
});
