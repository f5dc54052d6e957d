/*
 * Draws the page of an instrument's lists: the names on the left, the editor of the selected list
 * on the right, and the buttons for the app bar. The selection is an id in the navigation store;
 * `selectedListOf` turns it into a list for both the editor and the buttons, which are drawn in
 * different places and share nothing but the store. Presses start the functions of the list
 * actions, and what these store or select comes back as a redraw. Unsaved changes belong to the
 * store's undo manager, which Save commits.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { stringCompare } from '../../../base/common/text.ts';
import { EnvelopeDetailsView } from '../../../instrument-lists/browser/editor/envelope-details-view.tsx';
import { TableDetailsView } from '../../../instrument-lists/browser/editor/table-details-view.tsx';
import { type BaseList, EnvelopeList, TableList } from '../../../instrument-lists/browser/model/instrument-list.ts';
import { getTableListData } from '../../../instrument-lists/browser/model/list-contents.ts';
import { saveTableListData } from '../../../instrument-lists/browser/save-list.ts';
import { ButtonAction, IconAction } from '../../../ui/browser/action/actions.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { ErrorBoundary } from '../../../ui/browser/error-boundary.tsx';
import { GuardShown } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { Body, Header, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { addList, getListFromInstrument, importList, removeList, sendListToInstrument } from './list-actions.ts';
import { offerUnsavedList } from './unsaved-list.ts';
import './lists-page.css';

interface PageProps {
    appStore: InstrumentAppStore;
}

/**
 * Undefined when nothing is selected or the id matches none of the lists. Callers then show the
 * empty state and disable what needs a list.
 */
const selectedListOf = ({ instrumentLists, navigationStore }: InstrumentAppStore): BaseList | undefined =>
    instrumentLists.find(({ id }) => id === navigationStore.selectedListId);

/** The lists of an instrument beside the editor of the selected one. */
export const ListsEditor = observer(function ListsEditor({ appStore }: PageProps) {
    const selected = selectedListOf(appStore);
    // The key is the list's id, so another selection mounts a new details view. Without it, an
    // error shown for one list would stay for the next, and the offer of unsaved changes, made
    // once on mounting, would be skipped.
    return (
        <Splitter type="horizontal" sizes="240px|100%" persistId="instrument/lists/splitter" childrenOverflow="hidden|hidden">
            <MasterView appStore={appStore} selected={selected} />
            {selected ? <SafeDetailsView key={selected.id} appStore={appStore} list={selected} /> : <EmptyState text="A list makes an output go through steps of voltage and current." />}
        </Splitter>
    );
});

const MasterView = observer(function MasterView({ appStore, selected }: PageProps & { selected: BaseList | undefined }) {
    // `toSorted` makes a new array. Sorting in place would reorder the store's own lists while
    // drawing.
    const lists = appStore.instrumentLists.toSorted((a, b) => stringCompare(a.name, b.name));
    // Comparing the objects is enough, since `selected` was found in the same `instrumentLists`.
    // Two lists of equal name still differ, as rows are told apart by id.
    const nodes = lists.map(list => ({ id: list.id, label: list.name, selected: list === selected }));
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader>
                <IconAction icon="material:add" title="Add list" onClick={() => void tellFailure(() => addList(appStore))} />
                <IconAction icon="material:delete" title="Remove list" enabled={selected !== undefined} onClick={() => void tellFailure(() => removeList(appStore, selected!))} />
            </ToolbarHeader>
            <Body>
                <List nodes={nodes} label="Lists" selectNode={({ id }) => void appStore.navigationStore.changeSelectedListId(id)} />
            </Body>
        </VerticalHeaderWithBody>
    );
});

/** One out of a file can hold anything. Whatever becomes of it, the others can be used, and it can be removed. */
const SafeDetailsView = observer(function SafeDetailsView({ appStore, list }: PageProps & { list: BaseList }) {
    const name = `The list "${list.name}"`;
    // The boundary catches what the views below throw while drawing and puts the message in their
    // place. It encloses the details alone, so the names on the left and the button for removing
    // stay in use.
    return (
        <GuardShown id={`instrument/lists ${list.id} ${list.name}`} name={name}>
            <ErrorBoundary fallback={({ message }) => <EmptyState text={`${name} can't be shown: ${message}`} />}>
                <DetailsView appStore={appStore} list={list} />
            </ErrorBoundary>
        </GuardShown>
    );
});

const DetailsView = observer(function DetailsView({ appStore, list }: PageProps & { list: BaseList }) {
    const { description, modifiedAt } = list;
    // The empty dependencies make the offer once for each mounted view, which the key in
    // `ListsEditor` turns into once for each selection of a list. It isn't awaited: the editor is
    // drawn at once, and accepted changes arrive later as an edit.
    useEffect(() => void offerUnsavedList(appStore, list), []);
    // Missing parts are dropped before joining. A description "Ramp" with a date gives "Ramp -
    // Modified at …", a date alone gives no dash, and with neither the text is empty and the
    // header is left out.
    const about = [description, modifiedAt && `Modified at ${formatDateTimeLong(modifiedAt)}`].filter(Boolean).join(' - ');
    return (
        <VerticalHeaderWithBody>
            {about && (
                <Header className="list-about">
                    <Icon icon="material:comment" size={16} />
                    <span className="selectable">{about}</span>
                </Header>
            )}
            <Body className="list-details">
                {list instanceof TableList && <TableDetailsView owner={appStore} list={list} />}
                {list instanceof EnvelopeList && <EnvelopeDetailsView owner={appStore} list={list} />}
            </Body>
        </VerticalHeaderWithBody>
    );
});

export const ListsButtons = observer(function ListsButtons({ appStore }: PageProps) {
    const { instrument, undoManager } = appStore;
    const list = selectedListOf(appStore);
    // Turns an action into a click handler that tells the user if it fails. The work starts on the
    // press, not while drawing.
    const run = (work: () => Promise<void>) => () => void tellFailure(work);
    // Save is there only while something is modified and a list is selected. Export and Send are
    // disabled without a list, which is what the `list!` in their handlers relies on; Get and Send
    // also need an open connection.
    return (
        <>
            {undoManager.modified && list && <ButtonAction text="Save" title="Save changes" icon="material:save" onClick={() => void undoManager.commit()} />}
            <ButtonAction text="Import" title="Import list from file" onClick={run(() => importList(appStore))} />
            <ButtonAction
                text="Export"
                title="Export list to file"
                enabled={list !== undefined}
                onClick={run(() => saveTableListData(instrument, list!.name, getTableListData(list!, instrument)))}
            />
            <ButtonAction text="Get" title="Get list from instrument channel" enabled={instrument.isConnected} onClick={run(() => getListFromInstrument(appStore))} />
            <ButtonAction
                text="Send"
                title="Send list to instrument channel"
                enabled={instrument.isConnected && list !== undefined}
                onClick={run(() => sendListToInstrument(appStore, list!))}
            />
        </>
    );
});
