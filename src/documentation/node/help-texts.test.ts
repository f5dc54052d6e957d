import { expect, test } from 'vitest';
import '../../actions/common/actions-part.ts';
import '../../lvgl-widgets/common/lvgl-widgets-part.ts';
import '../../widgets/common/widgets-part.ts';
import { DocumentedComponents } from '../common/documented-components.ts';
import { findHelpFaults } from '../common/find-faults.ts';
import { shippedSources } from './help-folder.ts';

test('every component explains itself', async () => {
    const components = new DocumentedComponents(shippedSources);
    await components.loadModel();
    const files = await shippedSources.readHelpFiles();
    const faults = [...findHelpFaults(components)].filter(([file]) => file in files);
    expect(Object.fromEntries(faults)).toEqual({});
});
