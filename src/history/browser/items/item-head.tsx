import { observer } from 'mobx-react-lite';
import type { ComponentProps, ReactNode } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { getDistinctName, instruments } from '../../../instrument/browser/instruments.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Icon, type IconDescription } from '../../../ui/browser/icon/icon.tsx';
import type { HistoryItem } from '../model/history-item.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import './item-head.css';

export interface ItemViewProps<Item extends HistoryItem = HistoryItem> {
    appStore: HistoryAppStore;
    historyItem: Item;
}

interface InstrumentInfoProps {
    appStore: HistoryAppStore;
    historyItem: Pick<HistoryItem, 'oid'>;
}

/** Names the item's instrument in a history that spans several. */
export const HistoryItemInstrumentInfo = observer(function HistoryItemInstrumentInfo({ appStore, historyItem }: InstrumentInfoProps) {
    const instrument = appStore.oids && instruments.get(historyItem.oid ?? '');
    if (!instrument) return null;
    const name = getDistinctName(instrument);
    // The id that tells it from another one stands in brackets already.
    return <span className="item-instrument">{name === instrument.name ? `[${name}]` : name}</span>;
});

/** Whose item it is and when it was. */
const ItemHead = (props: ItemViewProps) => (
    <div className="item-head">
        <HistoryItemInstrumentInfo {...props} /> <bdi className="item-date">{formatDateTimeLong(props.historyItem.date)}</bdi>
    </div>
);

/** The head, and below it where the item was copied from, in stores whose items are copies. */
export const ItemMargin = observer(function ItemMargin(props: ItemViewProps) {
    const { sid } = props.historyItem;
    const getSourceDescription = sid === null ? undefined : props.appStore.history?.options.store.getSourceDescription;
    const head = <ItemHead {...props} />;
    if (!getSourceDescription) return head;
    return (
        <div className="item-margin">
            {head}
            <ItemSource describe={() => getSourceDescription(sid!)} />
        </div>
    );
});

/** The description may come after the item. */
const ItemSource = observer(function ItemSource({ describe }: { describe: () => string | null }) {
    const source = describe();
    return source ? <div className="item-source">Source: {source}</div> : null;
});

/** An item whose head stands in the right margin, or above where there is little room. */
export const ItemLine = ({ className, children, ...props }: ItemViewProps & { className?: string; children: ReactNode }) => (
    <div className={classNames('item-line', className)}>
        <ItemMargin {...props} />
        <div className="item-content">{children}</div>
    </div>
);

/** The same for items that show more than a line of text. */
export const ItemWithIcon = ({ icon, ...line }: ComponentProps<typeof ItemLine> & { icon: IconDescription }) => (
    <div className="item-with-icon">
        <Icon icon={icon} size={48} />
        <ItemLine {...line} />
    </div>
);
