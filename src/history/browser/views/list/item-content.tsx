import { observer } from 'mobx-react-lite';
import { memo } from 'react';
import { formatDateTimeLong } from '../../../../base/common/dates.ts';
import { GuardShown } from '../../../../ui/browser/guard-shown/guard-shown.tsx';
import type { HistoryItem, HistoryItemView } from '../../model/history-item.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';

interface ItemContentProps {
    item: HistoryItem;
    appStore: HistoryAppStore;
    viewType: HistoryItemView;
}

/** An item as its kind shows it, or a button if that has stopped a window. Drawn anew only when the item itself changes, not when it moves in the list. */
export const ItemContent = memo(
    observer(function ItemContent(props: ItemContentProps) {
        const { store, id, date, isShortText } = props.item;
        if (isShortText) return <DrawnItem {...props} />;
        // The id alone may be given again.
        const thing = `${store.storeName} ${id} ${date.getTime()}`;
        return (
            <GuardShown key={thing} id={thing} name={`The item of ${formatDateTimeLong(date)}`}>
                <DrawnItem {...props} />
            </GuardShown>
        );
    })
);

const DrawnItem = observer(function DrawnItem({ item, appStore, viewType }: ItemContentProps) {
    return item.getListItemElement(appStore, viewType) ?? <>{item.info}</>;
});
