/*
 * Loads an example firmware project and draws its device widgets into bare surfaces, with no
 * browser page involved. A widget counts as empty when it leaves every pixel at zero. The two
 * imports without names register pages and widgets, which the loader needs to turn stored type
 * names into objects.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { DataContext } from '../../../flow/common/data-context.ts';
import { setProject } from '../../../pages/common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import '../../../pages/common/register-pages.ts';
import '../register-widgets.ts';
import { DeviceWidget } from './device-widget.ts';

test('each widget of the example is drawn without a page', () => {
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8')));
    store.setProject(project, undefined);
    // The drawing module keeps its own current project, so setting it in the store alone is not
    // enough.
    setProject(project);
    // Holds just the data context; the cast hides that the rest is absent, so widgets find no flow
    // state here.
    const flowContext = { dataContext: new DataContext(project) } as FlowContext;
    const widgets = project.userPages.flatMap(page => page.widgets).filter(widget => widget instanceof DeviceWidget);
    const empty = widgets.filter(widget => {
        const surface = new Surface(widget.width, widget.height);
        widget.draw(surface, flowContext);
        return surface.pixels.every(pixel => pixel === 0);
    });
    // Its picture takes a moment to load.
    expect(empty.map(({ type }) => type)).toEqual(['BitmapWidget']);
});
