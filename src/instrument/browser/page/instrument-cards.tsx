import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type MouseEvent, useEffect, useRef } from 'react';
import { classNames } from '../../../ui/browser/class-names.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../ui/browser/menu/context-menu.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { deleteInstruments } from '../delete-instruments.ts';
import { installExtension } from '../details/install-extension.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { openEditor } from '../open-editor.ts';
import { InstrumentContent } from './instrument-card.tsx';
import type { InstrumentsStore } from './instruments-store.ts';

interface InstrumentCardsProps {
    store: InstrumentsStore;
    size: 'M' | 'S';
}

export const InstrumentCards = observer(function InstrumentCards({ store, size }: InstrumentCardsProps) {
    const { instruments, selectedInstrumentId } = store;
    const selected = instruments.findIndex(({ id }) => id === selectedInstrumentId);
    const open = ({ id }: InstrumentObject) => {
        store.select(id);
        if (store.selectInstrument) store.onSelectInstrument?.();
        else void tellFailure(() => openEditor({ id }, 'default'));
    };
    const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
        const next = instruments[selected + stepOf(event.key, event.currentTarget)];
        if (event.key === 'Enter' && next) open(next);
        else if (next && next.id !== selectedInstrumentId) store.select(next.id);
        else return;
        event.preventDefault();
        event.stopPropagation();
    };
    const onContextMenu = (event: MouseEvent) => {
        // From the keyboard the event comes to the list, not to a card.
        const instrument = instruments[selected];
        if (instrument) showContextMenu(event, createContextMenu(instrument));
    };
    if (instruments.length === 0) return <p className="instruments-none">No instrument found</p>;
    return (
        <div
            role="listbox"
            aria-label="Instruments"
            tabIndex={0}
            aria-activedescendant={selected < 0 ? undefined : cardId(instruments[selected]!)}
            className={classNames('instrument-cards', size === 'S' && 'instrument-cards-small')}
            onKeyDown={onKeyDown}
            onContextMenu={onContextMenu}
        >
            {instruments.map((instrument, index) => (
                <Card key={instrument.id} instrument={instrument} size={size} isSelected={index === selected} store={store} onOpen={() => open(instrument)} />
            ))}
        </div>
    );
});

const cardId = ({ id }: InstrumentObject) => `instrument-card-${id}`;

/** How many cards an arrow key moves on; the cards stand in lines as long as the list is wide. */
function stepOf(key: string, list: HTMLElement): number {
    const columns = getComputedStyle(list).gridTemplateColumns.split(' ').length;
    return { ArrowLeft: -1, ArrowRight: 1, ArrowUp: -columns, ArrowDown: columns }[key] ?? 0;
}

interface CardProps extends InstrumentCardsProps {
    instrument: InstrumentObject;
    isSelected: boolean;
    onOpen: () => void;
}

const Card = observer(function Card({ instrument, size, isSelected, store, onOpen }: CardProps) {
    const element = useRef<HTMLDivElement>(null);
    useEffect(() => {
        if (isSelected) element.current!.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
    }, [isSelected]);
    const onContextMenu = (event: MouseEvent) => {
        store.select(instrument.id);
        showContextMenu(event, createContextMenu(instrument));
    };
    return (
        <div
            ref={element}
            id={cardId(instrument)}
            role="option"
            aria-selected={isSelected}
            className="instrument-card"
            onClick={() => store.select(instrument.id)}
            onDoubleClick={onOpen}
            onContextMenu={onContextMenu}
        >
            <InstrumentContent instrument={instrument} size={size} />
        </div>
    );
});

function createContextMenu(instrument: InstrumentObject): ContextMenuEntry[] {
    const install: ContextMenuEntry[] = [{ text: 'Install Extension', onClick: () => void installExtension(instrument) }, 'separator'];
    return [
        ...(instrument.isUnknownExtension ? install : []),
        { text: 'Open in Tab', onClick: () => void tellFailure(() => openEditor(instrument, 'tab')) },
        { text: 'Open in New Window', onClick: () => void tellFailure(() => openEditor(instrument, 'window')) },
        'separator',
        { text: 'Delete', onClick: () => void tellFailure(() => deleteInstruments([instrument])) }
    ];
}
