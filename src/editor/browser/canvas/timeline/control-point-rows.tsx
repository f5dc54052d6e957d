/*
 * Draws two table rows that edit the control points of one keyframe. The points are read as a flat
 * list of numbers and written back as one formatted string through the project store. Ticking a
 * row adds default points, unticking cuts the list, and typing replaces a single number.
 */
import { observer } from 'mobx-react-lite';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { Checkbox } from '../../../../ui/browser/property/check-controls.tsx';
import { formatControlPoints, getFromValue } from './keyframe-edits.ts';
import { KeyframeNumber } from './keyframe-number.tsx';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';

/** What pulls the path of a widget: nothing, one point or two. */
export const ControlPointRows = observer(function ControlPointRows({ widget, keyframe }: { widget: Widget; keyframe: TimelineKeyframe }) {
    const numbers = keyframe.controlPointsArray;
    const set = (changed: readonly number[]) => getProjectStore(keyframe).updateObject<TimelineKeyframe>(keyframe, { controlPoints: formatControlPoints(changed) });
    // Keeps a first point that exists. Otherwise it begins 20 right of and 20 above where the
    // widget comes from: (100, 50) gives (120, 30).
    const first = () => (numbers.length ? numbers.slice(0, 2) : [getFromValue(widget, keyframe, 'left') + 20, getFromValue(widget, keyframe, 'top') - 20]);
    // Mirrors that offset at the other end: a target of (200, 80) gives (180, 100). A missing
    // value counts as 0.
    const second = () => [(keyframe.left.value ?? 0) - 20, (keyframe.top.value ?? 0) + 20];
    const row = (index: number, toggle: (on: boolean) => void, isFixed: boolean) => {
        // Each point takes two numbers, so with two of them row 0 is on (2 > 0) and row 1 is off
        // (2 > 2 fails).
        const isOn = numbers.length > index * 2;
        return (
            <tr>
                <td>
                    <Checkbox checked={isOn} disabled={isFixed} onChange={toggle}>{`Control pt ${index + 1}`}</Checkbox>
                </td>
                {isOn &&
                    ['X', 'Y'].map((axis, offset) => (
                        <td key={axis}>
                            <KeyframeNumber
                                label={`${axis} of control point ${index + 1}`}
                                isLabelHidden
                                keyframe={keyframe}
                                value={numbers[index * 2 + offset]}
                                onChange={value => set(numbers.with(index * 2 + offset, value))}
                            />
                        </td>
                    ))}
            </tr>
        );
    };
    // The first checkbox is fixed while there are four numbers, because a second point can't exist
    // without the first. Ticking the second alone adds both.
    return (
        <>
            <tr>
                <th />
                <th>X</th>
                <th>Y</th>
                <th />
            </tr>
            {row(0, on => set(on ? first() : []), numbers.length === 4)}
            {row(1, on => set(on ? [...first(), ...second()] : first()), false)}
        </>
    );
});
