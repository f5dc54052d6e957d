import { action, computed, makeObservable, observable, observableRef } from 'mobx';
import { stringCompare } from '../../../base/common/text.ts';
import type { ConnectionParameters } from '../../common/connection-parameters.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { instruments } from '../instruments.ts';

/** What one view of the instruments shows: those that the search leaves, and the selected one. */
export class InstrumentsStore {
    /** The view only serves to choose an instrument; none can be opened from it. */
    readonly selectInstrument: boolean;
    /** What the user chose last. It stays chosen when a search hides it, and even when it is deleted. */
    chosenInstrumentId: string | undefined = undefined;
    searchText = '';
    /** How the dialog around wants the selected instrument to be connected. */
    connectionParameters: ConnectionParameters | undefined = undefined;
    /** What the user has typed into the forms beside the list, to go on with in the next step of a dialog. */
    readonly typedParameters = new WeakMap<InstrumentObject, ConnectionParameters>();
    /** A double click has chosen an instrument. */
    onSelectInstrument: (() => void) | undefined = undefined;

    constructor(selectInstrument: boolean) {
        this.selectInstrument = selectInstrument;
        makeObservable(this, {
            chosenInstrumentId: observable,
            searchText: observable,
            connectionParameters: observableRef,
            instruments: computed,
            selectedInstrumentId: computed,
            select: action,
            search: action
        });
    }

    get instruments(): InstrumentObject[] {
        const text = this.searchText.trim().toLowerCase();
        return [...instruments.values()]
            .filter(({ name }) => name.toLowerCase().includes(text))
            .sort((a, b) => stringCompare(a.name, b.name) || Number(a.id) - Number(b.id));
    }

    /** The first one listed, until there was a choice. */
    get selectedInstrumentId(): string | undefined {
        return this.chosenInstrumentId ?? this.instruments[0]?.id;
    }

    set selectedInstrumentId(id: string | undefined) {
        this.select(id);
    }

    get selectedInstrument(): InstrumentObject | undefined {
        const { selectedInstrumentId: id } = this;
        return id === undefined ? undefined : instruments.get(id);
    }

    select(id: string | undefined): void {
        this.chosenInstrumentId = id;
    }

    search(text: string): void {
        this.searchText = text;
    }

    /** The first hit is selected at once. */
    onSearchChange = action((event: { currentTarget: { value: string } }): void => {
        this.search(event.currentTarget.value);
        this.select(this.instruments[0]?.id);
    });

    /** Connects as the dialog around says, or else as last time, or for the first time. */
    selectedInstrumentConnect = action(async (): Promise<void> => {
        const { selectedInstrument: instrument, connectionParameters } = this;
        if (!instrument) return;
        this.connectionParameters = undefined;
        await instrument.connection.connect(connectionParameters ?? instrument.lastConnection ?? instrument.defaultConnectionParameters);
    });
}

/** The one of the Home tab. */
export const defaultInstrumentsStore = new InstrumentsStore(false);
