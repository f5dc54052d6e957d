/* Projects whose first page holds any number of components, all of one kind. */

const COLUMNS = 40;
/**
 * Used both as the size in the general settings and as the place of pages and LVGL screens, so
 * these agree.
 */
const DISPLAY = { left: 0, top: 0, width: 800, height: 480 };

/**
 * Counts from 0: 3 gives 0, 1, 2. A length below zero counts as empty, so a flow of no steps asks
 * for -1 lines and gets none.
 */
const upTo = (count: number) => Array.from({ length: count }, (_, index) => index);
/**
 * Rows of 40 that go on far beyond the display: index 41 is at left 200, top 100.
 */
const spread = (index: number) => ({ left: (index % COLUMNS) * 200, top: Math.floor(index / COLUMNS) * 100 });
/**
 * Keeps widgets wholly on the display, however many there are: at most 699 + 100 wide and 439 + 32
 * high. They overlap, and places repeat after 7,700.
 */
const onDisplay = (index: number) => ({ left: (index * 13) % 700, top: (index * 7) % 440, width: 100, height: 32 });
const inPixels = { leftUnit: 'px', topUnit: 'px', widthUnit: 'px', heightUnit: 'px' };

/**
 * What the caller passes is spread last, so `page` can replace the empty `connectionLines`, and
 * `general` can add settings such as the LVGL version.
 */
function makeProject(projectType: string, page: object, general: object = {}): string {
    const { width: displayWidth, height: displayHeight } = DISPLAY;
    return JSON.stringify({
        settings: { general: { projectVersion: 'v3', projectType, displayWidth, displayHeight, flowSupport: true, ...general }, build: {} },
        userPages: [{ objID: 'page', name: 'Main', ...DISPLAY, connectionLines: [], ...page }]
    });
}

export const CROWDED_PAGES = {
    /** Each is joined to the next one by a line. */
    'steps of a flow': (count: number) =>
        makeProject('dashboard', {
            components: upTo(count).map(index => ({ objID: `c${index}`, type: 'LogActionComponent', ...spread(index), width: 0, height: 0, value: `"${index}"` })),
            connectionLines: upTo(count - 1).map(index => ({ objID: `l${index}`, source: `c${index}`, output: '@seqout', target: `c${index + 1}`, input: '@seqin' }))
        }),
    'widgets of a dashboard': (count: number) =>
        makeProject('dashboard', {
            components: upTo(count).map(index => ({ objID: `c${index}`, type: 'TextDashboardWidget', ...spread(index), width: 150, height: 64, data: `"${index}"` }))
        }),
    'widgets of a device': (count: number) =>
        makeProject('firmware', { components: upTo(count).map(index => ({ objID: `c${index}`, type: 'TextWidget', ...onDisplay(index), data: `"${index}"` })) }),
    'labels of an LVGL screen': (count: number) => {
        const label = (index: number) => ({ objID: `c${index}`, type: 'LVGLLabelWidget', ...onDisplay(index), ...inPixels, text: `${index}`, textType: 'literal', children: [] });
        // The labels are children of the screen, which is the only direct component of the page.
        const screen = { objID: 'screen', type: 'LVGLScreenWidget', ...DISPLAY, ...inPixels, children: upTo(count).map(label) };
        return makeProject('lvgl', { components: [screen] }, { lvglVersion: '9.2.2' });
    }
};
