/*
 * Draws a checkbox for each filter group and two buttons that set them all at once. Both read and
 * change `appStore.filters`, while the numbers come from the history's `filterStats`, so the
 * switches work even before there is a history.
 */
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Checkbox } from '../../../ui/browser/property/check-controls.tsx';
import { FILTER_GROUP_NAMES, FILTER_GROUPS, type FilterGroup } from '../../common/filter-groups.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import './filters-panel.css';

/** The switches that narrow a history, each with the number of its items. */
export const FiltersComponent = observer(function FiltersComponent({ appStore }: { appStore: HistoryAppStore }) {
    const { filters, instrument } = appStore;
    // The switch for lists is left out unless the instrument has a `listsProperty` or the id '0'.
    // Its filter keeps its value while hidden, and the two buttons below still go by all filters.
    const hasLists = instrument.id === '0' || Boolean(instrument.listsProperty);
    return (
        <div className="history-filters">
            {FILTER_GROUP_NAMES.filter(name => name !== 'lists' || hasLists).map(name => (
                <Filter key={name} appStore={appStore} name={name} />
            ))}
            <div className="history-filters-all">
                <Button size="small" disabled={filters.allSelected} onClick={() => filters.setAll(true)}>
                    Select All
                </Button>
                <Button size="small" disabled={filters.allDeselected} onClick={() => filters.setAll(false)}>
                    Deselect All
                </Button>
            </div>
        </div>
    );
});

/** By itself, because its number changes with every new row. */
const Filter = observer(function Filter({ appStore: { filters, history }, name }: { appStore: HistoryAppStore; name: FilterGroup }) {
    // Without a history, or without a number for this group, it shows 0.
    return (
        <Checkbox checked={filters[name]} onChange={isOn => filters.set(name, isOn)}>
            {FILTER_GROUPS[name].label} ({history?.filterStats[name] ?? 0})
        </Checkbox>
    );
});
