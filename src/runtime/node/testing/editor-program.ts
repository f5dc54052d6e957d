/*
 * Loads a project from its text, builds its assets and runs them in the engine with an LVGL
 * display, then replays a list of events and answers the state after each one. The functions
 * defined at the top become callable through the display's module and give the replay its access
 * to widgets. Time passes on a manual clock only, so a run doesn't depend on the speed of the
 * computer. Each event goes through the same path: find the widget, act on it, let frames pass,
 * take a snapshot.
 */
import { buildAssets } from '../../../build/common/build-assets.ts';
import { createEngine } from '../../../engine/common/host/create-engine.ts';
import { ManualClock } from '../../../engine/common/testing/manual-clock.ts';
import { RunRecorder } from '../../../engine/common/testing/run-recorder.ts';
import { toText } from '../../../flow/common/expression/dynamic-values.ts';
import type { EventName } from '../../../lvgl/common/engine/events.ts';
import { define, integer, object, text } from '../../../lvgl/common/module/calls.ts';
import { getLvglIdentifiers, toIdentifier } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { Bar } from '../../../lvgl/common/widgets/bar.ts';
import { Dropdown } from '../../../lvgl/common/widgets/dropdown.ts';
import { Label } from '../../../lvgl/common/widgets/label.ts';
import { Roller } from '../../../lvgl/common/widgets/roller.ts';
import { loadProject } from '../../../project/common/store/project-text.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { RunMap } from '../../common/debugger/run-map.ts';
import { type LvglDisplay, prepareLvglDisplay } from '../../common/lvgl/lvgl-display.ts';
import type { DeviceState, ShownObject } from './device-program.ts';
import './provide-lvgl.ts';

const FRAME = 20;

// What is defined here is called further down through the module, with an underscore before its
// name. Objects and texts are handed over there as addresses in the module's memory, numbers as
// they are.
define('testSend', [object, text], (target, name) => void target.send(name as EventName));
/** A finger reaches the shown screen only, and none while one takes the place of another. */
define('testIsInReach', [object], ({ screen }, { engine }) => !engine.isChangingScreen && screen === engine.screen);
// Sets the value without sending an event; `happen` does that afterwards. Whatever is neither a
// dropdown nor a roller is taken for a bar, so it must have a `setValue`.
define('testSetValue', [object, integer], (target, value) => {
    if (target instanceof Dropdown) target.selected = value;
    else if (target instanceof Roller) target.select(value, false);
    else (target as Bar).setValue(value);
});
define('testGetText', [object], target => (target instanceof Label ? target.text : undefined));

/** As programs on devices get it. An object has no text. */
const showValue = (value: unknown, type: string) => (value === undefined || value === null ? '' : type === 'widget' ? 'null' : toText(value));

/** Runs a project as the editor does, in the same steps as a program on a device. */
export async function runInEditor(projectText: string, events: readonly string[]): Promise<Omit<DeviceState, 'calls'>[]> {
    const store = ProjectStore.create({ type: 'project-editor' });
    const project = loadProject(store, JSON.parse(projectText));
    store.setProject(project, undefined);
    const { GUI_ASSETS_DATA: image, GUI_ASSETS_DATA_MAP_JS: map } = buildAssets(project);
    const clock = new ManualClock();
    const recorder = new RunRecorder();
    const errors: string[] = [];
    // The least that the engine is given to run with: constants answer their own names, object
    // fields are undefined, and releasing or colouring does nothing.
    const host = {
        projectStore: store,
        executeComponent: () => {},
        getObjectField: () => undefined,
        getSystemConstant: (name: string) => name,
        releaseComponentState: () => {},
        releaseObject: () => {},
        setColorTheme: () => {}
    };
    const engine = createEngine({ image, map }, host as never, clock);
    engine.observer = recorder;
    const runMap = new RunMap(project, map);
    const reportError = (_state: unknown, _component: unknown, message: string) => void errors.push(message);
    const display = (await prepareLvglDisplay(store))({ projectStore: store, engine, runMap, image, reportError }) as LvglDisplay;
    const { module, pages } = display;
    const { userPages } = getLvglIdentifiers(project);
    const [first] = userPages;
    // Objects go by identifiers, not by the names in the project, so the active screen is later
    // looked for among these.
    const pageNames = userPages.map(({ name }) => toIdentifier(name));
    display.showPage(runMap.getFlowIndex(first!));

    const passTime = (milliseconds: number) => {
        // Zero counts as well, so at least one frame runs: 0 gives one frame, and 100 gives six
        // (100, 80, 60, 40, 20, 0), which moves the clock by 120. In each frame the flows run
        // before the display is drawn, so the frame shows what they changed.
        for (let left = milliseconds; left >= 0; left -= FRAME) {
            engine.run(Infinity);
            display.showFrame({ pointerEvents: [], keysPressed: [] });
            clock.advance(FRAME);
        }
    };
    const send = (target: number, name: EventName) => {
        // The module takes texts by address. This copy lies in its own memory, which JavaScript
        // doesn't collect, so it is freed after the call.
        const address = module.stringToNewUTF8(name);
        module._testSend!(target, address);
        module._free!(address);
    };
    const checked = pages.toLVGLCode.constant('LV_STATE_CHECKED');
    const describe = (address: number): ShownObject => {
        const shown: ShownObject = { isHidden: module._lv_obj_has_flag!(address, 1) !== 0, isChecked: module._lv_obj_has_state!(address, Number(checked)) !== 0 };
        const words = module._testGetText!(address);
        // The text ends at the first zero byte. Widgets other than labels give no address, and
        // their state then has no `text` at all.
        if (words) shown.text = new TextDecoder().decode(module.HEAPU8.slice(words, module.HEAPU8.indexOf(0, words)));
        return shown;
    };
    // Takes a snapshot that later events can't change, which is why the logs are copied. The type
    // of a variable is found by its position, so the engine's globals must stand in the order of
    // the project's. Widgets that don't exist at the moment are left out.
    const tellState = () => ({
        screen: pageNames.find(name => pages.findObjectByName(name) === pages.call('lv_screen_active'))!,
        variables: engine.globals.values.map((_, index) => showValue(engine.globals.peek(index), project.variables!.globalVariables[index]!.type)),
        objects: Object.fromEntries(Object.keys(map.lvglWidgetIndexes!).flatMap(name => (pages.findObjectByName(name) ? [[name, describe(pages.findObjectByName(name))]] : []))),
        logs: [...recorder.logs],
        errors: [...errors, ...(recorder.error ? [recorder.error.message] : [])]
    });
    const happen = (verb: string, target: number, number: number) => {
        if (verb === 'click') for (const each of ['PRESSED', 'RELEASED', 'CLICKED'] as const) send(target, each);
        if (verb === 'close') module._lvglDeleteObject!(target);
        if (verb === 'tab') {
            // The new value is in place before the event is sent, so a flow that handles the event
            // finds it. The same goes for `set` below.
            pages.call('lv_tabview_set_active', target, number, 0);
            send(target, 'VALUE_CHANGED');
        }
        if (verb === 'set') {
            module._testSetValue!(target, number);
            send(target, 'VALUE_CHANGED');
        }
    };
    // Lets the first page run and be drawn once, so that the first state shows it before anything
    // has happened.
    passTime(0);
    const states = [tellState()];
    for (const event of events) {
        // `device-engine/testing/run-screens.cpp` knows the same ones.
        const [verb = '', name = '', number] = event.split(' ');
        const target = verb === 'wait' ? 0 : pages.findObjectByName(name);
        // A widget that isn't found has the address 0. Then, or when it is out of reach, nothing
        // is done to it, but a frame still passes and a state is still added: three events give
        // four states, whatever became of them.
        if (target && module._testIsInReach!(target)) happen(verb, target, Number(number));
        passTime(verb === 'wait' ? Number(name) : 0);
        states.push(tellState());
    }
    engine.stop();
    display.end();
    return states;
}
