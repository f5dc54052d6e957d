/*
 * Draws the plain text rows of the history: requests, answers, and rows of unknown type. Loading
 * the module registers three item classes. The type of a row picks the class, the class hands
 * itself to its observer component, and that one puts a MessageText into an ItemLine. The
 * components keep no state of their own: whether a long text is open is a field of the item,
 * inherited from TextHistoryItem.
 */
import { observer } from 'mobx-react-lite';
import { readableText } from '../../../instrument/common/readable-text.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import { ItemLine, type ItemViewProps } from './item-head.tsx';
import { MessageText, TextHistoryItem } from './message-text.tsx';
import './exchange-items.css';

// What was said: requests at the left, answers a little further in.

/** Instruments and connections begin their errors with it. */
const ERROR_MARK = '**ERROR';

export class RequestHistoryItem extends TextHistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <RequestHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

/**
 * The message is passed on untrimmed, so a request shows just what was sent: ' *IDN? ' keeps both
 * of its blanks.
 */
export const RequestHistoryItemComponent = observer(function RequestHistoryItemComponent(props: ItemViewProps<RequestHistoryItem>) {
    return (
        <ItemLine {...props} className="request-item">
            <div className="item-text message-bubble">
                <MessageText item={props.historyItem} text={props.historyItem.message} />
            </div>
        </ItemLine>
    );
});

export class AnswerHistoryItem extends TextHistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <AnswerHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const AnswerHistoryItemComponent = observer(function AnswerHistoryItemComponent(props: ItemViewProps<AnswerHistoryItem>) {
    // Blanks and line ends around an answer are dropped, so ' 5.02\n' is shown as '5.02'.
    // MessageText folds and searches this prepared text, not the stored message.
    const text = readableText(props.historyItem.message.trim());
    // The mark counts anywhere in the text, as one answer can hold several results: '1;**ERROR: 5'
    // is an error, a bare 'ERROR' is not.
    const isError = text.includes(ERROR_MARK);
    return (
        <ItemLine {...props} className="answer-item">
            <div className={classNames('item-text message-bubble', isError && 'message-bubble-error')}>
                {isError && <Icon icon="material:error" size={16} title="Error" />}
                <MessageText item={props.historyItem} text={text} />
            </div>
        </ItemLine>
    );
});

/** A row of a type that nothing here knows. It is never lost: it may be of another version, or of a script's own type. */
export class UnknownHistoryItem extends TextHistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <UnknownHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const UnknownHistoryItemComponent = observer(function UnknownHistoryItemComponent(props: ItemViewProps<UnknownHistoryItem>) {
    return (
        <ItemLine {...props} className="unknown-item">
            <div className="item-text message-bubble">
                <MessageText item={props.historyItem} text={`Unknown history item: ${props.historyItem.message.trim()}`} />
            </div>
        </ItemLine>
    );
});

registerHistoryItem({ accepts: ['instrument/request'], create: (...row) => new RequestHistoryItem(...row) });
registerHistoryItem({ accepts: ['instrument/answer'], create: (...row) => new AnswerHistoryItem(...row) });
// This accepts the two types above as well, so it must rank behind them: a request has to stay a
// request, and only what no other class claims ends here.
registerHistoryItem({ accepts: () => true, rank: -1, create: (...row) => new UnknownHistoryItem(...row) });
