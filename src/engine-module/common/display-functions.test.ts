/*
 * Runs a small firmware project through the module as a host would: the built image goes into the
 * module's memory, the engine starts from it, and each frame is read back as raw pixels. One red
 * button on a blue page is enough to check the drawing, the answer for an unchanged picture and
 * the way of a click into the flow, which hides the button.
 */
import { expect, test } from 'vitest';
import '../../widgets/common/register-widgets.ts';
import { describeFlow, setVariable } from '../../actions/common/testing/describe-flow.ts';
import { openProject } from '../../flow/common/testing/open-project.ts';
import { openDisplay } from '../../engine/common/display/open-display.ts';
import { build } from '../../engine/common/testing/run-flow.ts';
import { createFlowModule, type EngineCallbacks } from './flow-module.ts';

test('the display of a device is drawn into the memory of the module, and its user reaches the flow', () => {
    const clicked = { eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
    const widgets = {
        button: { type: 'RectangleWidget', left: 0, top: 0, width: 10, height: 10, style: { useStyle: 'red' }, visible: '!isPressed', ...clicked },
        press: setVariable('isPressed = true')
    };
    const { image, map } = build(
        openProject({
            projectType: 'firmware',
            flowSupport: true,
            general: { projectVersion: 'v3', displayWidth: 20, displayHeight: 10, colorBpp: '32' },
            styles: [{ name: 'default', backgroundColor: '#0000ff' }, { name: 'red', backgroundColor: '#ff0000' }],
            globalVariables: [{ name: 'isPressed', type: 'boolean', defaultValue: 'false' }],
            userPages: [{ name: 'Main', left: 0, top: 0, width: 20, height: 10, ...describeFlow(widgets, ['button.CLICKED -> press']) }]
        })
    );
    const callbacks = new Proxy({}, { get: () => () => undefined }) as EngineCallbacks;
    const module = Object.assign(createFlowModule(() => undefined, callbacks, openDisplay), { wasmModuleId: 1, assetsMap: map });
    const address = module._malloc(image.length);
    module.HEAPU8.set(image, address);
    module._init(1, 0, address, image.length, 20, 10, 0, 0, 0);
    module._free(address);
    // Whoever starts an engine tells it to go on.
    module._onMessageFromDebugger(module.stringToNewUTF8('0\n'), 2);

    const show = () => {
        module._mainLoop();
        const picture = module._getSyncedBuffer();
        // Four bytes make a pixel, so x = 19 in the top row begins at byte 76. An address of 0 is
        // passed on as it is.
        return picture && [0, 19].map(x => [...module.HEAPU8.subarray(picture + x * 4, picture + x * 4 + 4)]);
    };
    const [red, blue] = [[255, 0, 0, 255], [0, 0, 255, 255]];
    expect([show(), show()]).toEqual([[red, blue], 0]);
    for (const pressed of [1, 0]) module._onPointerEvent(5, 5, pressed);
    // The pointer events wait until `_getSyncedBuffer` hands them to the display, and that comes
    // after `_mainLoop` within `show`. This call only delivers the click; the main loop of the
    // next one gives the flow its turn.
    show();
    expect(show()).toEqual([blue, blue]);
});
