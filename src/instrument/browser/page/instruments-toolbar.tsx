/*
 * Draws the buttons above the cards, for what isn't about a single instrument. They come from
 * three sources: fixed ones for adding and for the trash, those that features have put into
 * `toolbarAdditions`, and one for each registered tab of the fitting category. The store is handed
 * on, so that an instrument added or restored from here becomes the selected one.
 */
import { observer } from 'mobx-react-lite';
import { Fragment } from 'react';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import { tabDefinitions } from '../../../ui/browser/tabs/tab-registry.ts';
import { getTabs } from '../../../ui/browser/tabs/window-tabs.ts';
import { showAddInstrumentDialog } from '../add/add-instrument-dialog.tsx';
import { deletedInstruments } from './deleted-instruments.ts';
import { showDeletedInstrumentsDialog } from './deleted-instruments-dialog.tsx';
import type { InstrumentsStore } from './instruments-store.ts';
import { toolbarAdditions } from './toolbar-additions.ts';

/** What concerns all instruments. Tabs of the category "instrument" have a button here. */
export const InstrumentsToolbar = observer(function InstrumentsToolbar({ store }: { store: InstrumentsStore }) {
    // In a dialog for choosing there are no buttons for tabs, as they would lead away from the
    // choice.
    const tabs = store.selectInstrument ? [] : tabDefinitions.filter(({ category }) => category === 'instrument');
    // The button for the trash is there only while something is in it. The additions can use their
    // index as key, because they are only ever appended.
    return (
        <Toolbar className="instruments-toolbar">
            <ButtonAction
                text="Add Instrument"
                title="Add instrument"
                icon="material:add"
                onClick={() => showAddInstrumentDialog(id => store.select(id))}
            />
            {deletedInstruments.size > 0 && (
                <ButtonAction
                    text="Deleted Instruments"
                    title="Show deleted instruments"
                    icon="material:delete"
                    onClick={() => showDeletedInstrumentsDialog(store)}
                />
            )}
            {toolbarAdditions.map((render, index) => (
                <Fragment key={index}>{render(store)}</Fragment>
            ))}
            {tabs.map(({ id, title, tooltipTitle, icon }) => (
                <ButtonAction
                    key={id}
                    text={title}
                    title={tooltipTitle ?? `Show ${title} Tab`}
                    icon={icon}
                    onClick={() => getTabs().openTabById(id, true)}
                />
            ))}
        </Toolbar>
    );
});
