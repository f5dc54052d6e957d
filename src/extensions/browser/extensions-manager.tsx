/*
 * Draws the extensions page from the shared store: search field and section buttons on top, filter
 * pills and the actions menu below, then the list with its details. The components hold no state
 * of their own. Clicks call the store or one of the manager actions, and since the components that
 * read the store are observers, they render again when the values they read change. Counts and
 * marks are taken from the same lists that fill the page, so they follow searches and
 * installations.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { INSTRUMENT_EXTENSION_TYPE, MEASUREMENT_FUNCTIONS, PROJECT_EXTENSION } from '../../platform/common/extensions/extension-descriptor.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { DropdownIconAction, DropdownItem } from '../../ui/browser/action/dropdown-actions.tsx';
import { AttentionMark, CountBadge } from '../../ui/browser/badge/badge.tsx';
import { SearchInput } from '../../ui/browser/property/search-input.tsx';
import { ViewFilter } from '../common/extensions-versions.ts';
import { MasterAndDetails, NoExtensionFound } from './extensions-list.tsx';
import { extensionsManagerStore as store } from './extensions-manager-store.ts';
import { chooseCatalog, installExtensionFromFile, installExtensionFromFolder, isUpdatingAll, updateAll, updateCatalog } from './manager-actions.ts';
import './extensions.css';

/** The page on which extensions are found, installed and kept up to date. */
export const ExtensionsManager = observer(function ExtensionsManager() {
    // The choice between list and message depends on store.all, which obeys section and search but
    // not the filter. A filter that matches nothing therefore still shows the list view, while a
    // search without a match in the section shows the message. Clearing the field resets the text
    // only; the filter stays at what typing set it to.
    return (
        <div className="extensions">
            <div className="extensions-top">
                <SearchInput searchText={store.searchText} onChange={store.onSearchChange} onClear={() => store.setSearchText('')} />
                <nav aria-label="Kinds of extensions">
                    <Section section={PROJECT_EXTENSION} label="Project Editor Extensions" onClick={store.switchToProjectExtensions} />
                    <Section section={INSTRUMENT_EXTENSION_TYPE} label="Instrument Extensions" onClick={store.switchToInstrumentExtensions} />
                    <Section section={MEASUREMENT_FUNCTIONS} label="Measurement Extensions" onClick={store.switchToMeasurementExtensions} />
                </nav>
            </div>
            <ExtensionsManagerSubNavigation />
            <div className="extensions-body">{store.all.length > 0 ? <MasterAndDetails /> : <NoExtensionFound />}</div>
        </div>
    );
});

const Section = observer(function Section({ section, label, onClick }: { section: string; label: string; onClick: () => void }) {
    // The count appears only during a search, and then also as 0, so the user sees which section
    // holds matches. The mark ignores the search text: a section with a new version keeps it even
    // when the search finds nothing there.
    const builder = store.extensionsVersionsCatalogBuilder;
    // With undefined React omits aria-current, whereas false would be written out as an attribute
    // value.
    return (
        <button type="button" aria-current={store.section === section || undefined} onClick={onClick}>
            <Count
                label={label}
                count={store.searchText ? builder.get(section, ViewFilter.ALL, store.searchText).length : undefined}
                attention={builder.get(section, ViewFilter.NEW_VERSIONS).length > 0}
            />
        </button>
    );
});

/** A label with how many there are, and a mark when the user should look. */
const Count = ({ label, count, attention }: { label: ReactNode; count?: number | undefined; attention?: boolean }) => (
    <>
        {label}
        {count !== undefined && <CountBadge count={count} />}
        {attention && <AttentionMark title="There are new versions" />}
    </>
);

const ExtensionsManagerSubNavigation = observer(function ExtensionsManagerSubNavigation() {
    // extensionNodes obeys the search, and updateAll works on the same nodes, so the button covers
    // just what is listed. It disappears while an update of all runs.
    const isUpdateOffered = store.viewFilter === ViewFilter.NEW_VERSIONS && store.extensionNodes.length > 0 && !isUpdatingAll();
    // The update button is hidden by visibility and keeps its space, so the menu beside it does
    // not move. Project extensions are installed from a folder, the other sections from a zip
    // file, hence the two variants of the last menu item.
    return (
        <div className="extensions-filters">
            <Pill filter={ViewFilter.ALL} label="All" count={store.all.length} />
            <Pill filter={ViewFilter.INSTALLED} label="Installed" count={store.installed.length} />
            <Pill filter={ViewFilter.NOT_INSTALLED} label="Not installed" count={store.notInstalled.length} />
            <Pill filter={ViewFilter.NEW_VERSIONS} label="New versions" count={store.newVersions.length} attention />
            <span className="extensions-update" style={{ visibility: isUpdateOffered ? 'visible' : 'hidden' }}>
                <Button color="primary" size="small" onClick={() => void updateAll()}>
                    Update All
                </Button>
            </span>
            <DropdownIconAction icon="material:menu" title="Actions">
                <DropdownItem text="Update Catalog" onClick={() => void updateCatalog()} />
                <DropdownItem text="Choose Catalog..." title="Choose the online catalog" onClick={() => void chooseCatalog()} />
                {store.section === PROJECT_EXTENSION ? (
                    <DropdownItem text="Install Extension" title="Install extension from local folder" onClick={() => void installExtensionFromFolder()} />
                ) : (
                    <DropdownItem text="Install Extension" title="Install extension from local file" onClick={() => void installExtensionFromFile()} />
                )}
            </DropdownIconAction>
        </div>
    );
});

interface PillProps {
    filter: ViewFilter;
    label: string;
    count: number;
    attention?: boolean;
}

const Pill = observer(function Pill({ filter, label, count, attention = false }: PillProps) {
    // A filter that would list nothing gets no pill. This is also why "New versions" can always
    // ask for attention: with a count of 0 its mark is never drawn.
    if (count === 0) return null;
    // Compared with viewFilter and not with chosenFilter, so the pill of the default filter is
    // shown as pressed before the user has picked one.
    return (
        <button type="button" className="extensions-pill" aria-pressed={store.viewFilter === filter} onClick={() => (store.viewFilter = filter)}>
            <Count label={label} count={count} attention={attention} />
        </button>
    );
});
