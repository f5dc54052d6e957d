/*
 * Registers, by name, the functions through which the program on the device hears of events, puts
 * objects into groups and feeds input. Readers such as `event` turn raw arguments into objects
 * before a body runs, and the host follows the last argument. An engine event reaches `report`,
 * which gives it an address, calls `host.onEvent` and then forgets the address. In between, the
 * handler can pass that address to the `lv_event_get_*` functions. Group and input calls go
 * straight to the engine's own objects.
 */
import { eventsByVersion } from '../../constants/events.ts';
import type { LvEvent } from '../../engine/events.ts';
import { Group } from '../../input/group.ts';
import { InputDevice } from '../../input/input-device.ts';
import type { LvObject } from '../../objects/object.ts';
import type { TickLabel } from '../../widgets/meter.ts';
import { a, define, integer, maybe, object, text, yes } from '../calls.ts';
import type { Host } from '../host.ts';

/**
 * Keyed weakly by the event object, so the data needs no clean-up when the event goes.
 */
const userData = new WeakMap<object, number>();
/**
 * Having a `target` is what marks a found object as an event here. The error names the called
 * function, because a stale address would otherwise be hard to trace.
 */
const event = (address: number, host: Host, name: string): LvEvent => {
    const found = host.find(address);
    if (!found || !('target' in found)) throw new Error(`${name} was called with ${address}, which is no event.`);
    return found as LvEvent;
};

/** An event lives as long as its receivers run. */
function report(host: Host, object: LvObject, event: LvEvent): void {
    // An event without a code in the running version is dropped before it gets an address. The
    // test is against undefined, so a code of 0 would still be reported.
    const code = eventsByVersion[host.version][event.name]?.code;
    if (code === undefined) return;
    const address = host.addressOf(event);
    try {
        // The call runs inside `try` so that the address is given up even when the handler throws.
        // A handler must not keep the address for later use.
        host.onEvent(host.addressOf(object), code, address);
    } finally {
        host.forget(event);
    }
}

define('lvglAddEventHandler', [object], (target, host) => host.engine.listen(target, event => report(host, target, event)));
// The same path as above, but other event names stop here and never reach the device.
define('lvglAddScreenLoadedEventHandler', [object], (screen, host) =>
    host.engine.listen(screen, event => event.name === 'SCREEN_LOADED' && report(host, screen, event)));
define('lv_event_get_code', [event], ({ name }, host) => eventsByVersion[host.version][name]?.code ?? 0);
for (const name of ['lv_event_get_target', 'lv_event_get_target_obj']) define(name, [event], ({ target }) => target);
for (const name of ['lv_event_get_current_target', 'lv_event_get_current_target_obj']) define(name, [event], ({ current }) => current);
// A param may also be an object, such as a tick label. It has no number to hand over, so 0 stands
// for it.
define('lv_event_get_param', [event], ({ param }) => (typeof param === 'number' ? param : 0));
define('lv_event_get_key', [event], ({ param }) => (typeof param === 'number' ? param : 0));
define('lv_event_get_user_data', [event], target => userData.get(target) ?? 0);
define('lvglSetEventUserData', [event, integer], (target, data) => void userData.set(target, data));

/** The number of the tick that a meter is about to draw, and the text that it gets. */
define('lvglGetTickIndex', [event], ({ param }) => (param as TickLabel).tick);
// Writes into the param object itself, so the sender that holds it can read the text afterwards.
// The cast checks nothing: call this just for an event that carries a tick label.
define('lvglSetTickLabel', [event, text], ({ param }, label) => void ((param as TickLabel).text = label));

const group = a(Group);
for (const name of ['lv_group_create', 'lvglCreateGroup']) define(name, [], () => new Group());
define('lv_group_add_obj', [group, object], (target, member) => target.add(member));
// The object knows its own group, so the caller passes none. Without a group nothing happens.
define('lv_group_remove_obj', [object], member => member.group?.remove(member));
define('lv_group_remove_all_objs', [group], target => target.clear());
define('lv_group_focus_obj', [object], member => member.group?.focus(member));
define('lv_group_focus_next', [group], target => target.step(1));
define('lv_group_focus_prev', [group], target => target.step(-1));
define('lv_group_get_focused', [group], target => target.focused);
define('lv_group_focus_freeze', [group, yes], (target, isFrozen) => void (target.isFrozen = isFrozen));
define('lv_group_set_wrap', [group, yes], (target, wraps) => void (target.wraps = wraps));
define('lv_group_set_editing', [group, yes], (target, isEditing) => target.edit(isEditing));
define('lv_group_set_default', [maybe(Group)], (target, host) => void (host.engine.defaultGroup = target));
define('lv_indev_set_group', [a(InputDevice), maybe(Group)], (device, target, host) => host.engine.inputs.setGroup(device, target));
define('lvglSetEncoderGroup', [maybe(Group)], (target, { engine: { inputs } }) => inputs.setGroup(inputs.encoder, target));
define('lvglSetKeyboardGroup', [maybe(Group)], (target, { engine: { inputs } }) => inputs.setGroup(inputs.keypad, target));
/** The groups in which a screen's objects are. */
const groupsOf = new WeakMap<LvObject, Set<Group>>();
define('lvglGroupAddObject', [object, group, object], (screen, target, member) => {
    target.add(member);
    // Copying the old set, or starting empty for a new screen, keeps each group once however many
    // members are added.
    groupsOf.set(screen, new Set(groupsOf.get(screen)).add(target));
});
define('lvglGroupRemoveObjectsForScreen', [object], screen => {
    // Each recorded group is cleared as a whole, and the record is dropped afterwards so that a
    // repeated call has nothing to do.
    for (const each of groupsOf.get(screen) ?? []) each.clear();
    groupsOf.delete(screen);
});

define('onPointerEvent', [integer, integer, yes], (x, y, isDown, host) => host.engine.inputs.pointer.setMouse(x, y, isDown));
define('onMouseWheelEvent', [integer, yes], (steps, isDown, host) => host.engine.inputs.encoder.set(steps, isDown));
define('onKeyPressed', [integer], (code, host) => host.engine.inputs.keypad.pressKey(code));
define('onKeyReleased', [], host => host.engine.inputs.keypad.releaseKey());
define('isRTL', [], host => host.engine.screen.style('base_dir') === 1);
