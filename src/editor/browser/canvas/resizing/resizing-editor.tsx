/*
 * Edits the resizing rules of widgets with two groups of SVG checkboxes and shows their effect in
 * a small animation. A click computes the next rules with the toggles of resizing-rules.ts and
 * sends them through keepInPlace, which applies them and then corrects the rectangles of widgets
 * shown in tabs, within one undo group. The resulting bits reach Preview as props, and their
 * change starts its animation.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { rectEqual } from '../../../../base/common/geometry.ts';
import { FIX_HEIGHT, FIX_WIDTH, PIN_TO_BOTTOM, PIN_TO_LEFT, PIN_TO_RIGHT, PIN_TO_TOP, resizeWidget, type Resizing } from '../../../../pages/common/drawing/resize-widget.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../../grid/property-editors.ts';
import { canFix, canPin, toggleAllPins, toggleBothFixes, toggleFix, togglePin } from './resizing-rules.ts';
import './resizing-editor.css';

/** Which edges keep their distance when the container is resized, and which sides their length. */
const ResizingProperty = observer(function ResizingProperty({ objects, onChange, readOnly }: PropertyEditorProps) {
    // With several widgets selected, the first one alone decides what the handles show and from
    // which rules a toggle starts.
    const resizing = (objects[0] as Widget).resizing ?? {};
    const { pinToEdge = 0, fixSize = 0 } = resizing;
    // When read-only, a click ends here and neither rules nor rectangles change.
    const set = (value: Resizing) => !readOnly && keepInPlace(objects as readonly Widget[], () => onChange(value));
    // The path is the symbol for the top edge, a bar with a stem pointing down. Turning it makes
    // the stem point inwards elsewhere: -90 degrees for the left edge take the stem's end from (0,
    // 10) to (10, 0).
    const pin = (bit: number, name: string, x: number, y: number, turn: number) => (
        <Handle name={`Pin to ${name}`} isOn={(pinToEdge & bit) !== 0} isAllowed={canPin(resizing, bit)} onClick={() => set(togglePin(resizing, bit))}>
            <path transform={`translate(${x} ${y}) rotate(${turn})`} d="M-8 0h16M0 0v10" />
        </Handle>
    );
    // The length is half of the line drawn around the centre (40, 30): 36 for the width reaches
    // from x = 4 to x = 76, and 26 turned by 90 degrees from y = 4 to y = 56.
    const fix = (bit: number, name: string, turn: number, length: number) => (
        <Handle name={`Fix ${name}`} isOn={(fixSize & bit) !== 0} isAllowed={canFix(resizing, bit)} onClick={() => set(toggleFix(resizing, bit))}>
            <path transform={`translate(40 30) rotate(${turn})`} d={`M${-length} -4v8M${length} -4v8M${-length} 0H${length}`} />
        </Handle>
    );
    return (
        <div className="resizing">
            <figure>
                <svg viewBox="0 0 80 60">
                    {pin(PIN_TO_LEFT, 'left', 4, 30, -90)}
                    {pin(PIN_TO_RIGHT, 'right', 76, 30, 90)}
                    {pin(PIN_TO_TOP, 'top', 40, 4, 0)}
                    {pin(PIN_TO_BOTTOM, 'bottom', 40, 56, 180)}
                    <Handle name="Pin to all edges" isOn={pinToEdge === 15} isAllowed onClick={() => set(toggleAllPins(resizing))}>
                        <rect x="35" y="25" width="10" height="10" />
                    </Handle>
                </svg>
                <figcaption>Pin to edge</figcaption>
            </figure>
            <figure>
                <svg viewBox="0 0 80 60">
                    {fix(FIX_WIDTH, 'width', 0, 36)}
                    {fix(FIX_HEIGHT, 'height', 90, 26)}
                    <Handle
                        name="Fix both"
                        isOn={fixSize === 3}
                        isAllowed={canFix(resizing, FIX_WIDTH) && canFix(resizing, FIX_HEIGHT)}
                        onClick={() => set(toggleBothFixes(resizing))}
                    >
                        <rect x="35" y="25" width="10" height="10" />
                    </Handle>
                </svg>
                <figcaption>Fix size</figcaption>
            </figure>
            <Preview pinToEdge={pinToEdge} fixSize={fixSize} />
        </div>
    );
});

/** With which rules a widget had which place before the last change, and what it has since. */
const changed = new WeakMap<Widget, { rules: string; before: ObjectRect; since: ObjectRect }>();

/** In a tab, whose size isn't the designed one, other rules would move a widget at once. It stays where it is seen. */
function keepInPlace(widgets: readonly Widget[], change: () => void): void {
    // Rules as text can be compared with ===. Absent bits count as 0, so a widget without any
    // rules gives "0 0", the same as one whose bits were all switched off.
    const rulesOf = ({ resizing: { pinToEdge = 0, fixSize = 0 } = {} }: Widget) => `${pinToEdge} ${fixSize}`;
    // This has to be read before the change, as afterwards the old place and rules can no longer
    // be asked for. Widgets without a rectInTab are left out and keep their rectangle.
    const inTabs = widgets.filter(({ rectInTab }) => rectInTab).map(widget => ({ widget, seen: widget.seenRect, before: widget.rect, rules: rulesOf(widget) }));
    // The change and the corrected rectangles belong to one group, so that undoing doesn't leave
    // new rules with an old place. There must be at least one widget.
    getProjectStore(widgets[0]!).undoManager.inGroup(() => {
        change();
        for (const { widget, seen, before, rules } of inTabs) {
            // Say rules went from "0 0" to "1 0" and the rectangle from A to B. The entry then
            // holds "0 0", A and B. If the rules return to "0 0" while the rectangle is still B, A
            // is restored exactly. If the widget was moved in between, the comparison with B fails
            // and its place is calculated anew.
            const last = changed.get(widget);
            // Calculated back and forth, whole pixels would come to others.
            const isBack = last?.rules === rulesOf(widget) && rectEqual(last.since, before);
            // One that fills its tab does so whatever it says.
            if (isBack) widget.setRect(last.before);
            else if (!rectEqual(widget.seenRect, seen)) widget.setRect(widget.fromSeenRect(seen));
            // Also stored after a restore, with the roles exchanged: the entry then holds "1 0", B
            // and A, so switching to and fro alternates between the same two rectangles without
            // drifting.
            changed.set(widget, { rules, before, since: widget.rect });
        }
    });
}

interface HandleProps {
    name: string;
    isOn: boolean;
    isAllowed: boolean;
    onClick(): void;
    children: React.ReactNode;
}

/**
 * An SVG group has no behaviour of a checkbox, so role, focus and the space key are provided here.
 * A handle that isn't allowed leaves the tab order and ignores both click and key.
 */
function Handle({ name, isOn, isAllowed, onClick, children }: HandleProps) {
    return (
        <g
            role="checkbox"
            aria-label={name}
            aria-checked={isOn}
            aria-disabled={!isAllowed}
            tabIndex={isAllowed ? 0 : -1}
            onClick={() => isAllowed && onClick()}
            onKeyDown={event => {
                if (event.key !== ' ' || !isAllowed) return;
                // Otherwise the space key would also scroll.
                event.preventDefault();
                onClick();
            }}
        >
            <title>{name}</title>
            {children}
        </g>
    );
}

/**
 * The small container and the large one, between which the preview moves.
 */
const CONTAINER: [ObjectRect, ObjectRect] = [
    { left: 5, top: 5, width: 20, height: 20 },
    { left: 5, top: 5, width: 70, height: 50 }
];
/**
 * Relative to the container, whose left and top are added when it is drawn: the widget starts at 5
 * + 6 = 11.
 */
const WIDGET: ObjectRect = { left: 6, top: 6, width: 8, height: 8 };
/** In milliseconds; the container stays large for twice as long as it grows. */
const GROWING = 500;

/** Shows how the widget follows its container, whenever the rules change or the pointer comes. */
function Preview({ pinToEdge, fixSize }: Required<Resizing>) {
    // 0 is the small container, 1 the large one.
    const [part, setPart] = useState(0);
    // The pending animation frame; 0 means that nothing plays, which lets the pointer start a new
    // run.
    const frame = useRef(0);
    const play = () => {
        // A change of rules during a run starts it over; without this, two loops would set the
        // size in turn.
        cancelAnimationFrame(frame.current);
        const start = performance.now();
        const step = (now: number) => {
            const time = (now - start) / GROWING;
            // Time counts in units of GROWING. After 250 ms it is 0.5 and the size 0.5; from 500
            // to 1500 ms the size stays 1; at 1750 ms time is 3.5 and the size 0.5 again; at 2000
            // ms it is 0.
            const size = time <= 1 ? time : time <= 3 ? 1 : 4 - time;
            // A late last frame would give a negative size, such as -0.1 at time 4.1.
            setPart(Math.max(0, size));
            // The size can be 0 or less in the first frame too, whose timestamp may lie before
            // start. The check of the time keeps the run from ending there.
            if (size > 0 || time < 1) frame.current = requestAnimationFrame(step);
            else frame.current = 0;
        };
        frame.current = requestAnimationFrame(step);
    };
    // Keeps the preview still when it first appears; later changes of the rules play it.
    const isFirst = useRef(true);
    useEffect(() => {
        if (!isFirst.current) play();
        isFirst.current = false;
    }, [pinToEdge, fixSize]);
    // Without this a pending frame would still set state after the preview is gone.
    useEffect(() => () => cancelAnimationFrame(frame.current), []);
    const container = between(...CONTAINER, part);
    // The rules are applied once, for the large container; places in between are interpolated, so
    // a whole run needs no other calculation.
    const widget = between(WIDGET, resizeWidget(WIDGET, ...CONTAINER, { pinToEdge, fixSize }), part);
    return (
        <figure onPointerEnter={() => !frame.current && play()}>
            <svg viewBox="0 0 80 60" className="resizing-preview">
                <rect x={container.left} y={container.top} width={container.width} height={container.height} />
                <rect className="resizing-widget" x={container.left + widget.left} y={container.top + widget.top} width={widget.width} height={widget.height} />
            </svg>
            <figcaption>Preview</figcaption>
        </figure>
    );
}

function between(from: ObjectRect, to: ObjectRect, part: number): ObjectRect {
    // Linear: a width from 20 to 70 is 45 at part 0.5.
    const at = (side: keyof ObjectRect) => from[side] + part * (to[side] - from[side]);
    return { left: at('left'), top: at('top'), width: at('width'), height: at('height') };
}

registerNamedPropertyEditor('resizing', ResizingProperty);
