/*
 * Turns the life and connection events of an instrument into single lines of the history. Loading
 * the module registers an item class for each group of row types; the item returns its observer
 * component, which reads the message and fills the shared EventLine with icon, colour and text.
 * Repeated failures are kept in one row and told by a count and an end time.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { formatDuration } from '../../../base/common/durations.ts';
import { getConnectionParametersInfo } from '../../../instrument/common/connection-parameters.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { HistoryItem } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { ItemLine, type ItemViewProps } from './item-head.tsx';
import { PreventDraggable } from './prevent-draggable.tsx';
import './event-items.css';

// What happened with an instrument and its connection, each in one quiet line.

interface EventLineProps extends ItemViewProps {
    /**
     * The name without its "material:" prefix, which EventLine adds.
     */
    icon: string;
    /**
     * Picks the class for the colour, such as "event-danger"; without it the line stays neutral.
     */
    kind?: 'success' | 'warning' | 'danger';
    children: ReactNode;
}

const EventLine = ({ icon, kind, children, ...props }: EventLineProps) => (
    <ItemLine {...props} className="event-item">
        <PreventDraggable className={`item-text event-text selectable ${kind ? `event-${kind}` : ''}`}>
            <Icon icon={`material:${icon}`} size={16} />
            <span>{children}</span>
        </PreventDraggable>
    </ItemLine>
);

export class CreatedHistoryItem extends HistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <CreatedHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

/**
 * The keys are the accepted types without "instrument/". A type added to the registration of
 * CreatedHistoryItem needs an icon here too, as the lookup asserts that there is one.
 */
const LIFE_ICONS: Record<string, string> = { created: 'add_circle', deleted: 'delete', restored: 'restore_from_trash' };

export const CreatedHistoryItemComponent = observer(function CreatedHistoryItemComponent(props: ItemViewProps<CreatedHistoryItem>) {
    // The type "instrument/restored" gives "restored", which serves both as the key of the icon
    // and as the word in the text.
    const event = props.historyItem.type.slice('instrument/'.length);
    return (
        <EventLine {...props} icon={LIFE_ICONS[event]!}>
            Instrument {event}!
        </EventLine>
    );
});

export class ConnectedHistoryItem extends HistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <ConnectedHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const ConnectedHistoryItemComponent = observer(function ConnectedHistoryItemComponent(props: ItemViewProps<ConnectedHistoryItem>) {
    const { connectionParameters } = props.historyItem.messageObject;
    return (
        <EventLine {...props} icon="link" kind="success">
            CONNECTED{describeTarget(connectionParameters)}
        </EventLine>
    );
});

export class ConnectFailedHistoryItem extends HistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <ConnectFailedHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const ConnectFailedHistoryItemComponent = observer(function ConnectFailedHistoryItemComponent(
    props: ItemViewProps<ConnectFailedHistoryItem>
) {
    // What remains after the parameters and the error goes to Repetitions, which uses count and
    // until from it.
    const { connectionParameters, error, ...failures } = props.historyItem.messageObject;
    return (
        <EventLine {...props} icon="error" kind="danger">
            CONNECT{describeTarget(connectionParameters)} failed{error && `: ${error}`}
            <Repetitions {...failures} />
        </EventLine>
    );
});

export class DisconnectedHistoryItem extends HistoryItem {
    override getListItemElement(appStore: HistoryAppStore) {
        return <DisconnectedHistoryItemComponent appStore={appStore} historyItem={this} />;
    }
}

export const DisconnectedHistoryItemComponent = observer(function DisconnectedHistoryItemComponent(
    props: ItemViewProps<DisconnectedHistoryItem>
) {
    // Read from the raw message rather than from messageObject, because an old row may hold plain
    // text that isn't JSON.
    const { duration, error, ...failures } = readDisconnection(props.historyItem.message);
    // An error changes the icon and is added to the text, but the line keeps its warning colour.
    // The duration is tested by its type, so that one of 0 is still shown.
    return (
        <EventLine {...props} icon={error ? 'error' : 'link_off'} kind="warning">
            DISCONNECTED
            {typeof duration === 'number' && (
                <>
                    {' '}
                    after <bdi>{formatDuration(duration)}</bdi>
                </>
            )}
            {error && <span className="event-danger"> / {error}</span>}
            <Repetitions {...failures} />
        </EventLine>
    );
});

/** Of the same failure, which was tried again and again. */
interface Failures {
    /**
     * Both fields are needed for the addition to appear; a failure that happened once can do
     * without them.
     */
    count?: number;
    until?: number;
}

/**
 * With a count of 3 it reads "(3 times until …)". The bdi element keeps the direction of the date
 * from disturbing the text around it.
 */
const Repetitions = ({ count, until }: Failures) =>
    count !== undefined && until !== undefined && (
        <span>
            {' '}
            ({count} times until <bdi>{formatDateTimeLong(until)}</bdi>)
        </span>
    );

/**
 * Begins with a space because it directly follows the verb: "CONNECTED" becomes "CONNECTED to …",
 * and stays as it is without parameters.
 */
const describeTarget = (parameters: Parameters<typeof getConnectionParametersInfo>[0]) =>
    parameters ? ` to ${getConnectionParametersInfo(parameters)}` : '';

/** In old rows the message is the error itself. */
function readDisconnection(message: string): Failures & { duration?: number; error?: string } {
    try {
        // An empty message skips the parser, which would throw on it. Object() turns that empty
        // text, or a parsed null, into an object without these fields, so the caller can take it
        // apart and shows a plain "DISCONNECTED".
        return Object(message && JSON.parse(message));
    } catch {
        return { error: message };
    }
}

// The three types share a class because they differ only in word and icon. The arguments are
// passed on unchanged to the constructor, here and in the registrations below.
registerHistoryItem({
    accepts: ['instrument/created', 'instrument/deleted', 'instrument/restored'],
    create: (...row) => new CreatedHistoryItem(...row)
});
registerHistoryItem({ accepts: ['instrument/connected'], create: (...row) => new ConnectedHistoryItem(...row) });
registerHistoryItem({ accepts: ['instrument/connect-failed'], create: (...row) => new ConnectFailedHistoryItem(...row) });
registerHistoryItem({ accepts: ['instrument/disconnected'], create: (...row) => new DisconnectedHistoryItem(...row) });
