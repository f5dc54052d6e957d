/*
 * Provides the property editor for the keyframes of the selected widgets that end exactly at the
 * timeline's position. Values that the keyframes share are shown, differing ones appear as mixed,
 * and a change goes to all of them as one undo step. Which keyframes are found depends on the
 * position, so moving their end has to move the position too. Widgets and keyframes travel to the
 * rows as parallel lists that are matched by index.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { easingFunctions } from '../../../../base/common/easing.ts';
import { humanize } from '../../../../base/common/text.ts';
import { getKeyframesValue } from '../../../../pages/common/timeline/interpolation.ts';
import type { KeyframeProperty, KeyframeSetting, TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { getTimelineEditorState } from '../../../../pages/common/timeline/timeline-editor-state.ts';
import { getTimelineProperty } from '../../../../pages/common/widgets/widget-timeline.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import { openLink } from '../../../../platform/browser/windows/current-window.ts';
import type { ProjectTypeTraits } from '../../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { Checkbox } from '../../../../ui/browser/property/check-controls.tsx';
import { SelectField } from '../../../../ui/browser/property/fields.tsx';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../../grid/property-editors.ts';
import { ControlPointRows } from './control-point-rows.tsx';
import { getFromValue, getKeyframeAt, insertKeyframes } from './keyframe-edits.ts';
import { KeyframeNumber, type Range } from './keyframe-number.tsx';
import { getMaxDelta, getMinDelta, type KeyframeDragMode, roundPosition } from './keyframe-times.ts';
import type { PageTimelineEditorState } from './page-timeline-state.ts';
import './keyframe-editor.css';

/** The properties that keyframes of the project's type can change, with their limits. */
function getProperties({ isLVGL, isDashboard }: ProjectTypeTraits): [KeyframeProperty, Range][] {
    // The order here is the order of the rows. An empty range sets no limits, and one with only
    // `min` has no upper limit. Scaling is one property for LVGL but two for dashboards, and the
    // limits of `rotate` differ by a factor of ten between them.
    return [
        ...(['left', 'top', 'width', 'height'] as const).map((name): [KeyframeProperty, Range] => [name, {}]),
        ...(isLVGL ? [['scale', { min: 0 }] as [KeyframeProperty, Range]] : []),
        ...(isDashboard ? (['scaleX', 'scaleY'] as const).map((name): [KeyframeProperty, Range] => [name, { min: 0 }]) : []),
        ...(isDashboard ? [['rotate', { min: -360, max: 360 }] as [KeyframeProperty, Range]] : []),
        ...(isLVGL ? [['rotate', { min: -3600, max: 3600 }] as [KeyframeProperty, Range]] : []),
        ['opacity', { min: 0, max: 1 }]
    ];
}

const EASING_HELP = 'https://easings.net/';

/** The keyframes of the selected widgets that end where the timeline stands. */
const TimelineKeyframePropertyUI = observer(function TimelineKeyframePropertyUI({ objects, readOnly, step }: PropertyEditorProps) {
    const widgets = objects as readonly Widget[];
    const timeline = getTimelineEditorState(widgets[0]!) as PageTimelineEditorState | undefined;
    // Without this state there is no position at which to look for keyframes, so nothing is drawn.
    if (!timeline) return null;
    const { position } = timeline;
    const store = getProjectStore(widgets[0]!);
    // Keeps a gap for each widget without a keyframe, so that indexes still match the widgets.
    // With keyframes only at A and C of A, B, C this is [a, undefined, c]; `keyframes` becomes [a,
    // c], and the rows get the widgets [A, C].
    const found = widgets.map(widget => getKeyframeAt(widget, position));
    const keyframes = found.filter(keyframe => keyframe !== undefined);
    // True as soon as one widget lacks a keyframe here. Both buttons can therefore show at once:
    // inserting skips the widgets that already have one, deleting takes those that were found.
    const isMissing = keyframes.length < widgets.length;
    return (
        <div className="keyframe-editor" onFocusCapture={() => step.renew()}>
            {keyframes.length > 0 && (
                <>
                    <Times timeline={timeline} keyframes={keyframes} />
                    <table>
                        <thead>
                            <tr>
                                {['Property', 'From Value', 'To Value'].map(title => (
                                    <th key={title}>{title}</th>
                                ))}
                                <th>
                                    Easing{' '}
                                    <IconAction icon="material:info" iconSize={14} title="Open easing functions help page in the system browser" onClick={() => void openLink(EASING_HELP)} />
                                </th>
                            </tr>
                        </thead>
                        <tbody>
                            {getProperties(store.projectTypeTraits).map(([name, range]) => (
                                <SettingRow key={name} name={name} range={range} widgets={widgets.filter((_, index) => found[index])} keyframes={keyframes} position={position} />
                            ))}
                            {widgets.length === 1 && keyframes[0]!.left.enabled && keyframes[0]!.top.enabled && (
                                <ControlPointRows widget={widgets[0]!} keyframe={keyframes[0]!} />
                            )}
                        </tbody>
                    </table>
                </>
            )}
            {!readOnly && (
                <div className="keyframe-buttons">
                    {keyframes.length > 0 && <Button onClick={() => store.deleteObjects(keyframes)}>{keyframes.length > 1 ? 'Delete Keyframes' : 'Delete Keyframe'}</Button>}
                    {isMissing && <Button onClick={() => insertKeyframes(widgets, position)}>{widgets.length > 1 ? 'Insert Keyframes' : 'Insert Keyframe'}</Button>}
                </div>
            )}
        </div>
    );
});
registerNamedPropertyEditor('timeline-keyframe', TimelineKeyframePropertyUI);

/** Changes all keyframes in one undo step. */
function updateAll(keyframes: readonly TimelineKeyframe[], getValues: (keyframe: TimelineKeyframe, index: number) => Partial<TimelineKeyframe>): void {
    // The store is taken from the first keyframe, so the list must not be empty. The components
    // that call this are drawn only when at least one keyframe was found.
    const store = getProjectStore(keyframes[0]!);
    store.undoManager.inGroup(() => keyframes.forEach((keyframe, index) => store.updateObject<TimelineKeyframe>(keyframe, getValues(keyframe, index))));
}

const Times = observer(function Times({ timeline, keyframes }: { timeline: PageTimelineEditorState; keyframes: readonly TimelineKeyframe[] }) {
    // Undefined when the keyframes start at different times. The field is then mixed and has no
    // limits, but a number typed into it is still given to all of them.
    const start = getKeyframesValue(keyframes, ({ start }) => start);
    const end = getKeyframesValue(keyframes, ({ end }) => end);
    // Turns the distances that the keyframes may move into limits for the typed number. For a
    // keyframe from 1 to 2 behind one that ends at 0.5, the start may move by -0.5 to 1, which
    // gives a `min` of 0.5 and a `max` of 2.
    const rangeOf = (value: number | undefined, mode: KeyframeDragMode): Range =>
        value === undefined
            ? {}
            : { min: roundPosition(value + getMinDelta(keyframes, mode)), max: roundPosition(value + getMaxDelta(keyframes, mode, timeline.duration)) };
    // Keyframes are found by exact equality of their end and the position, so both must get the
    // very same number. If the position stayed behind, the edited keyframes would drop out of this
    // editor.
    const setEnd = (value: number) => {
        updateAll(keyframes, () => ({ end: value }));
        // The same keyframes stay in view.
        runInAction(() => (timeline.position = value));
    };
    // The duration appears only when both times are common to all keyframes. It is rounded because
    // subtracting decimals leaves a tail: 0.3 - 0.1 is 0.19999999999999998 and shows as 0.2.
    return (
        <div className="keyframe-times">
            <KeyframeNumber label="Start" keyframe={keyframes[0]!} value={start} {...rangeOf(start, 'keyframe-start')} onChange={value => updateAll(keyframes, () => ({ start: value }))} />
            <KeyframeNumber label="End" keyframe={keyframes[0]!} value={end} {...rangeOf(end, 'keyframe-end')} onChange={setEnd} />
            <span>{start !== undefined && end !== undefined && `Duration ${roundPosition(end - start)} s`}</span>
        </div>
    );
});

interface SettingRowProps {
    name: KeyframeProperty;
    /**
     * Limits for the value that the keyframe leads to. The value it comes from is only displayed.
     */
    range: Range;
    /** One for each keyframe. */
    widgets: readonly Widget[];
    keyframes: readonly TimelineKeyframe[];
    /**
     * The common end of the keyframes, where a widget's value is read when a property is switched
     * on.
     */
    position: number;
}

const SettingRow = observer(function SettingRow({ name, range, widgets, keyframes, position }: SettingRowProps) {
    const common = <Value,>(valueOf: (setting: KeyframeSetting) => Value) => getKeyframesValue(keyframes, keyframe => valueOf(keyframe[name]));
    // Has three states: undefined means that the keyframes differ. The checkbox is then mixed, and
    // the other cells stay away as they do for false.
    const isEnabled = common(({ enabled }) => enabled);
    // A setting is replaced as a whole, so the old one is spread first. Without that, changing the
    // easing would lose the value.
    const set = (getSetting: (setting: KeyframeSetting, index: number) => Partial<KeyframeSetting>) =>
        updateAll(keyframes, (keyframe, index) => ({ [name]: { ...keyframe[name], ...getSetting(keyframe[name], index) } }));
    // Switching off keeps the value, and switching on again brings it back, even if it is 0. Only
    // a setting without a value takes what the widget has at the position, so that enabling it
    // causes no jump there.
    const enable = (enabled: boolean) =>
        set(({ value }, index) => (enabled ? { enabled, value: value ?? getTimelineProperty(widgets[index]!, position, name) } : { enabled }));
    // The callback gets only the keyframe, so its widget is found through the index in the
    // parallel list. Rounding comes before the comparison: 10.001 and 10.002 both count as 10 and
    // don't make the cell empty.
    const from = getKeyframesValue(keyframes, keyframe => roundPosition(getFromValue(widgets[keyframes.indexOf(keyframe)]!, keyframe, name)));
    const easing = common(({ easingFunction }) => easingFunction);
    return (
        <tr>
            <td>
                <Checkbox checked={isEnabled ?? false} mixed={isEnabled === undefined} onChange={enable}>
                    {humanize(name)}
                </Checkbox>
            </td>
            {isEnabled && (
                <>
                    <td className="keyframe-from">{from}</td>
                    <td>
                        <KeyframeNumber
                            label={`${humanize(name)} to`}
                            isLabelHidden
                            keyframe={keyframes[0]!}
                            value={common(({ value }) => value)}
                            {...range}
                            onChange={value => set(() => ({ enabled: true, value }))}
                        />
                    </td>
                    <td>
                        <SelectField label={`Easing of ${humanize(name)}`} value={easing} mixed={easing === undefined} onChange={easingFunction => set(() => ({ enabled: true, easingFunction }))}>
                            {[...easingFunctions.keys()].map(name => (
                                <option key={name}>{name}</option>
                            ))}
                        </SelectField>
                    </td>
                </>
            )}
        </tr>
    );
});
