import { Direction, Flag, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import type { LvEvent } from '../engine/events.ts';
import { deviceOf } from '../input/input-device.ts';
import type { LvObject } from './object.ts';
import { scrollAlong } from './scroll-to.ts';
import { scrollAllToView } from './scroll-to-view.ts';
import { scrollRoom } from './scrolling.ts';

/** What every object does when something happens to it, or to one in it whose events bubble; its widget goes on from there. */
export function react(object: LvObject, event: LvEvent): void {
    const { name, param } = event;
    if (name === 'PRESSED') object.setState(State.pressed, true);
    else if (name === 'RELEASED') {
        object.setState(State.pressed, false);
        if (object.has(Flag.checkable) && !object.engine.inputs.scrolledObject) check(object, !object.hasState(State.checked));
    } else if (name === 'PRESS_LOST') object.setState(State.pressed, false);
    else if (name === 'KEY') takeKey(object, param as number);
    else if (name === 'FOCUSED') showFocus(object, event);
    else if (name === 'DEFOCUSED') object.setState(State.focused | State.focusKey | State.edited, false);
    else if (name === 'SCROLL_BEGIN') object.setState(State.scrolled, true);
    else if (name === 'SCROLL_END') object.setState(State.scrolled, false);
    else if (name === 'HOVER_OVER') object.setState(State.hovered, true);
    else if (name === 'HOVER_LEAVE') object.setState(State.hovered, false);
}

function check(object: LvObject, isChecked: boolean): void {
    object.setState(State.checked, isChecked);
    object.send('VALUE_CHANGED');
}

/** Arrows check and uncheck, or scroll. */
function takeKey(object: LvObject, key: number): void {
    if (object.has(Flag.checkable)) {
        const isChecked = key === Key.right || key === Key.up ? true : key === Key.left || key === Key.down ? false : object.hasState(State.checked);
        const isNew = isChecked !== object.hasState(State.checked);
        // With Enter the release that follows checks.
        if (key !== Key.enter && (isNew || !object.engine.traits.tellsOfNewChecksOnly)) check(object, isChecked);
    } else if (!object.isEditable && object.has(Flag.scrollable) && object.has(Flag.scrollWithArrow)) scrollByKey(object, key);
}

function scrollByKey(object: LvObject, key: number): void {
    const room = scrollRoom(object);
    const isForward = key === Key.down || key === Key.right;
    if (!isForward && key !== Key.up && key !== Key.left) return;
    const isSideways = (key === Key.left || key === Key.right) && (object.scrollDirection & Direction.horizontal) !== 0 && (room.left > 0 || room.right > 0);
    const step = Math.trunc((isSideways ? object.width : object.height) / 4) * (isForward ? 1 : -1);
    const axis = isSideways ? 'x' : 'y';
    scrollAlong(object, axis, object.scroll[axis] + step, false);
}

/** Who uses keys has to see where they go. */
function showFocus(object: LvObject, event: LvEvent): void {
    const { inputs, traits } = object.engine;
    if (object.has(Flag.scrollOnFocus)) scrollAllToView(object, true);
    const device = inputs.active ?? deviceOf(event);
    const isByFinger = device ? device.kind === 'pointer' : !traits.isVersion8;
    object.setState(State.focused | (isByFinger ? 0 : State.focusKey), true);
    object.setState(State.edited, object.group?.isEditing ?? false);
}
