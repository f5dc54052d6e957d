import { expect, test } from 'vitest';
import { joinDeviceEngine } from '../../../scripts/device-engine.mjs';
import { findClass } from '../../project/common/model/class-registry.ts';
import { getPalette, openEmptyProject } from './testing/palette-project.ts';

/** Nothing happens in these: the one is for readers, the other is where a "Label OUT" goes on. */
const WITHOUT_CODE = ['CommentActionComponent', 'LabelInActionComponent'];

test('devices run each action of the palette', async () => {
    const { files } = await joinDeviceEngine();
    const { store } = openEmptyProject('lvgl');
    const missing = getPalette(store, 'ActionComponent').filter(({ name }) => {
        const typeId = findClass(name)!.classInfo.flowComponentId;
        return !files['qel-flow.cpp']!.includes(`QEL_FLOW_USES_COMPONENT(${typeId}) ? run_`);
    });
    expect(missing.map(({ name }) => name)).toEqual(WITHOUT_CODE);
});
