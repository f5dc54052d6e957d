/*
 * Times how long the widgets on the first page of an example project take to draw themselves,
 * without an engine running. The project is loaded once, and the same surface and flow context
 * serve all rounds. The first round is reported alone, since it includes whatever is done only
 * once, and the later ones as a median.
 */
import { readFileSync } from 'node:fs';
import { DataContext } from '../../src/flow/common/data-context.ts';
import '../../src/flow/common/register-flow-language.ts';
import { setProject } from '../../src/pages/common/device-drawing/qel-gui-draw.ts';
import { Surface } from '../../src/pages/common/device-drawing/surface.ts';
import type { FlowContext } from '../../src/pages/common/components/flow-context.ts';
import '../../src/pages/common/register-pages.ts';
import { loadProject } from '../../src/project/common/store/project-text.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
import type { DeviceWidget } from '../../src/widgets/common/device/device-widget.ts';
import '../../src/widgets/common/register-widgets.ts';
import { median, timeOf } from './times.ts';

export const name = 'Screens of devices, 800 × 480 with 62 widgets of all kinds';

const ROUNDS = 200;

export async function run() {
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, JSON.parse(readFileSync('tests/data/projects/widgets-firmware.qel-project', 'utf8')));
    store.setProject(project, undefined);
    // The drawing module is told of the project separately, in addition to the store.
    setProject(project);
    const { width, height, widgets } = project.userPages[0]!;
    // Only the data context is filled in, and the cast hides the rest. A widget that reads another
    // member while drawing finds undefined.
    const flowContext = { dataContext: new DataContext(project) } as FlowContext;
    const surface = new Surface(width, height);
    const draw = () => {
        // Widgets draw in the order of the page, each on the part of the surface at its own place.
        for (const widget of widgets as DeviceWidget[]) widget.draw(surface.part(widget.left, widget.top, widget.width, widget.height), flowContext);
    };
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) times.push(await timeOf(draw));
    // The median takes the last 100 of the 200 rounds, when the code has warmed up.
    return [
        { label: 'the first picture', value: times[0]!, unit: 'ms' },
        { label: 'each further one', value: median(times.slice(ROUNDS / 2)), limit: 10, unit: 'ms' }
    ];
}
