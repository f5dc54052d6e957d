/*
 * Shows the editable charts of an envelope list and adds a menu that resets its curves. The charts
 * controller is built from the list, the owner and the shared display option, then passed to the
 * common charts view, which places the menu among its tools. Clearing goes through `editListData`
 * with just the curves that change.
 */
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import { globalViewOptions } from '../../../charts/browser/options/global-view-options.ts';
import { DropdownButtonAction, DropdownItem } from '../../../ui/browser/action/dropdown-actions.tsx';
import { displayOption } from '../charts/display-option.ts';
import { createListCharts } from '../charts/list-charts.tsx';
import { editListData, type ListOwner } from '../model/edit-list.ts';
import type { EnvelopeList } from '../model/instrument-list.ts';
import { createEmptyCurve } from '../model/list-contents.ts';
import { getMaxCurrent, getMaxVoltage } from '../model/list-instrument.ts';
import { ListChartsView } from './list-charts-view.tsx';

interface EditorProps {
    owner: ListOwner;
    list: EnvelopeList;
}

/** The curves of an envelope, which the user shapes with the pointer. */
export const EnvelopeDetailsView = observer(function EnvelopeDetailsView({ owner, list }: EditorProps) {
    // Read during rendering, so that the observer draws again and the memo below sees the new
    // option.
    const option = displayOption.value;
    // Not passed to `createListCharts`, but named as a dependency below: switching it builds a new
    // controller.
    const { showSampledData } = globalViewOptions;
    const charts = useMemo(
        () => createListCharts(list, { instrument: owner.instrument, displayOption: option, mode: 'editable', owner }),
        [owner, list, option, showSampledData]
    );
    return (
        <ListChartsView owner={owner} list={list} charts={charts}>
            <ClearPoints owner={owner} list={list} />
        </ListChartsView>
    );
});

const ClearPoints = observer(function ClearPoints({ owner, list }: EditorProps) {
    const { duration, voltage, current } = list.data;
    // A curve counts as cleared when it has two points and the second lies at the full duration.
    // With a duration of 10, points at 0 and 10 are unshaped, while points at 0, 4 and 10 are
    // shaped. Values are not compared. The length is tested first, so `curve[1]` exists when it is
    // read.
    const isShaped = (curve: typeof voltage) => curve.length !== 2 || curve[1]!.time !== duration;
    // Each entry is either `false`, for nothing to clear, or a partial change of one curve.
    // Spreading `false` adds no keys, so "Clear All Points" leaves out a curve that is not shaped.
    const cleared = {
        voltage: isShaped(voltage) && { voltage: createEmptyCurve(getMaxVoltage(owner.instrument), duration) },
        current: isShaped(current) && { current: createEmptyCurve(getMaxCurrent(owner.instrument), duration) }
    };
    const item = (text: string, isEnabled: boolean, changes: object) => (
        <DropdownItem text={text} disabled={!isEnabled} onClick={() => editListData(owner, list, { ...changes })} />
    );
    return (
        <DropdownButtonAction text="Clear Points" title="Clear points">
            {item('Clear All Voltage Points', cleared.voltage !== false, cleared.voltage || {})}
            {item('Clear All Current Points', cleared.current !== false, cleared.current || {})}
            {item('Clear All Points', cleared.voltage !== false || cleared.current !== false, { ...cleared.voltage, ...cleared.current })}
        </DropdownButtonAction>
    );
});
