/*
 * Shows the instruments of a store as a grid of cards that can be walked through, opened and
 * right-clicked. The width of the list gives the number of columns, the columns give the lines,
 * and only lines in view are drawn. Pointer and keyboard both write the selection to the store,
 * and the cards are redrawn from there. What opening means depends on the store: in a dialog for
 * choosing it confirms the choice, elsewhere it opens the editor.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type MouseEvent, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { classNames } from '../../../ui/browser/class-names.ts';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { GuardShown } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { drawRows } from '../../../ui/browser/list/draw-rows.tsx';
import { useVirtualRows } from '../../../ui/browser/list/use-virtual-rows.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { deleteInstruments } from '../delete-instruments.ts';
import { installMissingExtension } from '../details/install-missing-extension.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { openEditor } from '../open-editor.ts';
import { InstrumentContent } from './instrument-card.tsx';
import type { InstrumentsStore } from './instruments-store.ts';

interface InstrumentCardsProps {
    store: InstrumentsStore;
    size: 'M' | 'S';
}

/**
 * The empty case is split off here, so the hooks of `CardList` run only while there are cards to
 * measure and draw.
 */
export const InstrumentCards = observer(function InstrumentCards(props: InstrumentCardsProps) {
    return props.store.instruments.length === 0 ? <EmptyState text="No instrument found" /> : <CardList {...props} />;
});

/** The cards stand in lines, of which those are drawn that can be seen. */
const CardList = observer(function CardList({ store, size }: InstrumentCardsProps) {
    const { instruments, selectedInstrumentId } = store;
    // It is -1 when the search hides the selected instrument; the code below has to bear that.
    const selected = instruments.findIndex(({ id }) => id === selectedInstrumentId);
    // These least widths belong to the row heights of 190 and 134 below; change them together with
    // the size of the cards.
    const { list, columns } = useColumns(size === 'M' ? 180 : 124);
    // Rows are lines of cards, not cards: 10 cards in 4 columns make 3 lines. While `columns` is
    // still 0, the count is 0 too, which avoids a division by zero.
    const { rows, holder } = useVirtualRows({
        count: columns && Math.ceil(instruments.length / columns),
        keyAt: line => line,
        rowHeight: size === 'M' ? 190 : 134,
        anchor: 'position'
    });
    const point = usePointer(store, columns > 0, () => rows.scrollTo(Math.floor(selected / columns)));
    const open = ({ id }: InstrumentObject) => {
        // Selecting comes first, because the handler called next takes the chosen instrument from
        // the store.
        store.select(id);
        if (store.selectInstrument) store.onSelectInstrument?.();
        else void tellFailure(() => openEditor({ id }, 'default'));
    };
    const onKeyDown = (event: KeyboardEvent) => {
        // Up and down move by a whole line. With 10 cards in 4 columns, down from card 7 leads to
        // 11, where there is none, so the selection stays and the key is left to others. Keys not
        // listed give 0, which lets Enter act on the selected card itself. With nothing selected
        // in the list, the right arrow goes from -1 to the first card.
        const step = { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[event.key] ?? 0;
        const next = instruments[selected + step];
        if (event.key === 'Enter' && next) open(next);
        else if (next && next.id !== selectedInstrumentId) store.select(next.id);
        else return;
        // Reached only when the key did something; any other goes on to the browser and the
        // elements around.
        event.preventDefault();
        event.stopPropagation();
    };
    const onContextMenu = (event: MouseEvent) => {
        // From the keyboard the event comes to the list, not to a card.
        const instrument = instruments[selected];
        if (instrument) showContextMenu(event, createContextMenu(instrument));
    };
    const renderCard = (instrument: InstrumentObject, index: number) => (
        <Card
            key={instrument.id}
            instrument={instrument}
            size={size}
            place={index + 1}
            isSelected={index === selected}
            store={store}
            onPoint={() => point(instrument.id)}
            onOpen={() => open(instrument)}
        />
    );
    // The focus stays on the list, and `aria-activedescendant` names the selected card by the same
    // `cardId` that the card carries. So scrolling a card out of the drawn lines can't take the
    // focus away.
    return (
        <div
            ref={list}
            role="listbox"
            aria-label="Instruments"
            data-first-focus
            tabIndex={0}
            aria-activedescendant={selected < 0 ? undefined : cardId(instruments[selected]!)}
            className={classNames('instrument-cards', size === 'S' && 'instrument-cards-small')}
            onKeyDown={onKeyDown}
            onContextMenu={onContextMenu}
        >
            <div ref={holder} role="presentation">
                {drawRows(rows, line => {
                    const start = line * columns;
                    return (
                        <div key={line} data-row={line} role="presentation" style={{ gridTemplateColumns: `repeat(${columns}, minmax(0, 1fr))` }}>
                            {instruments.slice(start, start + columns).map((instrument, index) => renderCard(instrument, start + index))}
                        </div>
                    );
                })}
            </div>
        </div>
    );
});

/**
 * Brings a newly selected card into view, but leaves one that the pointer has selected where it is: the second click would
 * miss it. Answers how the pointer selects.
 */
function usePointer(store: InstrumentsStore, isDrawn: boolean, reveal: () => void): (id: string) => void {
    // The id that the pointer selected just now. It is a ref, because setting it must not redraw
    // anything.
    const pointedAt = useRef<string>(undefined);
    const { selectedInstrumentId: id } = store;
    // Runs when the selection changes, and once more when the columns become known, which brings
    // the first selection into view. `reveal` is new with each drawing; if it were a dependency,
    // the list would jump back to the selected card whenever it is redrawn.
    useEffect(() => {
        if (isDrawn && pointedAt.current !== id) reveal();
        // Forgotten after one use, so that a later return to the same card by keyboard scrolls to
        // it again.
        pointedAt.current = undefined;
    }, [id, isDrawn]);
    return id => {
        // Must be set before the store changes, for the effect compares it with the new id.
        pointedAt.current = id;
        store.select(id);
    };
}

/** How many cards of at least this width stand side by side in the list; 0 until it is known. */
function useColumns(leastWidth: number) {
    const list = useRef<HTMLDivElement>(null);
    const [columns, setColumns] = useState(0);
    // The observer reports once as soon as it begins to observe, which gives the first number of
    // columns. Another least width starts it anew.
    useLayoutEffect(() => {
        const observer = new ResizeObserver(([entry]) => {
            // At 800 pixels and a least width of 180 there are 4 columns; at 100 pixels there is
            // still 1. `flushSync` draws the new columns within the callback, before the browser
            // paints the old ones at the new width.
            const { width } = entry!.contentRect;
            // It is 0 while another tab covers the list.
            if (width > 0) flushSync(() => setColumns(Math.max(1, Math.floor(width / leastWidth))));
        });
        observer.observe(list.current!);
        return () => observer.disconnect();
    }, [leastWidth]);
    return { list, columns };
}

const cardId = ({ id }: InstrumentObject) => `instrument-card-${id}`;

interface CardProps extends InstrumentCardsProps {
    instrument: InstrumentObject;
    /** Among all, the first being 1. */
    place: number;
    isSelected: boolean;
    onPoint: () => void;
    onOpen: () => void;
}

/**
 * Since only some cards are in the page, place and total are given explicitly; a screen reader
 * couldn't count them.
 */
const Card = observer(function Card({ instrument, size, place, isSelected, store, onPoint, onOpen }: CardProps) {
    const onContextMenu = (event: MouseEvent) => {
        // Selects the card first, so that the side panel shows the instrument the menu is about.
        onPoint();
        showContextMenu(event, createContextMenu(instrument));
    };
    return (
        <div
            id={cardId(instrument)}
            role="option"
            aria-posinset={place}
            aria-setsize={store.instruments.length}
            aria-selected={isSelected}
            className="instrument-card"
            onClick={onPoint}
            onDoubleClick={onOpen}
            onContextMenu={onContextMenu}
        >
            {/* Its name may be what no window can draw. */}
            <GuardShown id={`instrument/card ${instrument.uuid}`} name={`Instrument ${instrument.id}`}>
                <InstrumentContent instrument={instrument} size={size} />
            </GuardShown>
        </div>
    );
});

/**
 * Built anew for each opening, so the entry for installing appears only while the extension is
 * unknown.
 */
function createContextMenu(instrument: InstrumentObject): ContextMenuEntry[] {
    const install: ContextMenuEntry[] = [{ text: 'Install Extension', onClick: () => void installMissingExtension(instrument) }, 'separator'];
    return [
        ...(instrument.isUnknownExtension ? install : []),
        { text: 'Open in Tab', onClick: () => void tellFailure(() => openEditor(instrument, 'tab')) },
        { text: 'Open in New Window', onClick: () => void tellFailure(() => openEditor(instrument, 'window')) },
        'separator',
        { text: 'Delete', onClick: () => void tellFailure(() => deleteInstruments([instrument])) }
    ];
}
