/*
 * Draws the lists as rows with their dates and the buttons that move them between Brivon and the
 * instrument. The section reads the lists from the shared ZarboInstrument and passes each to its
 * own observer row, so a change in one list can redraw its row alone. Transfers of one list are
 * started by the list's own methods, those of the whole set by functions from whole-instrument,
 * and editing is handed back to the owner of the page through a callback.
 */
import { observer } from 'mobx-react-lite';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { List } from '../list.ts';
import { canDownloadAllLists, canUploadAllLists, downloadAllLists, uploadAllLists } from '../whole-instrument.ts';
import type { ZarboInstrument } from '../zarbo-instrument.ts';
import { RowButton } from './row-button.tsx';
import { Section, SectionLoader } from './section.tsx';

interface ListsSectionProps {
    zarboInstrument: ZarboInstrument;
    /**
     * Takes the id of the list's Brivon side, not the key of the row.
     */
    editList: (id: string) => void;
}

/** The lists that are kept here or on the instrument. */
export const ListsSection = observer(function ListsSection({ zarboInstrument, editList }: ListsSectionProps) {
    // A fetch error doesn't replace the rows: the alert stands above them, and whatever lists are
    // still known stay usable.
    const { refreshInProgress, listsOnInstrumentFetchError, lists } = zarboInstrument;
    return (
        <Section title="Lists" titleControls={<TitleControls zarboInstrument={zarboInstrument} />}>
            {refreshInProgress ? (
                <SectionLoader />
            ) : (
                <>
                    {listsOnInstrumentFetchError && <AlertDanger>Failed to get info about lists on the instruments!</AlertDanger>}
                    <ul className="start-rows">
                        {lists.map(list => (
                            <ListsSectionListItem key={list.key} list={list} editList={editList} />
                        ))}
                    </ul>
                </>
            )}
        </Section>
    );
});

/**
 * Each entry ties a label to the test that offers it and the action it starts. The tests run
 * during rendering, so the observer follows the state they read; an action that isn't offered is
 * left out rather than disabled.
 */
const TitleControls = observer(function TitleControls({ zarboInstrument }: { zarboInstrument: ZarboInstrument }) {
    const all = [
        { text: 'Download All', isOffered: canDownloadAllLists, act: downloadAllLists },
        { text: 'Upload All', isOffered: canUploadAllLists, act: uploadAllLists }
    ];
    return all
        .filter(({ isOffered }) => isOffered(zarboInstrument))
        .map(({ text, act }) => (
            <Button key={text} size="small" color="primary" className="button-tinted" onClick={() => void act(zarboInstrument)}>
                {text}
            </Button>
        ));
});

/**
 * While the list is busy a loader stands in place of the transfer buttons, but Edit stays, since
 * it depends just on there being a Brivon side.
 */
const ListsSectionListItem = observer(function ListsSectionListItem({ list, editList }: { list: List; editList: (id: string) => void }) {
    const { baseName, description } = list;
    return (
        <li>
            <div className="start-row-text">
                <b title={baseName}>{baseName}</b> <span title={description}>{description}</span>
                <div>{describeDates(list)}</div>
            </div>
            <div className="start-row-actions">
                {list.busy ? <Loader size={16} /> : <TransferButtons list={list} />}
                {list.brivonList && <RowButton text="Edit" title="Edit list in Brivon" onClick={() => editList(list.brivonList!.id)} />}
            </div>
        </li>
    );
});

/**
 * With a date on one side that date is shown alone, and with none the text is empty. With both,
 * the newer side is named and its date comes first: 10:00 on the instrument and 12:00 in Brivon,
 * flagged as newer in Brivon, gives "Brivon version is newer (12:00 > 10:00)". If neither side is
 * flagged as newer, the instrument's date stands for both.
 */
function describeDates({ instrumentDate, brivonDate, instrumentVersionNewer, brivonVersionNewer }: List): string {
    const [ofInstrument, ofBrivon] = [instrumentDate, brivonDate].map(date => date && formatDateTimeLong(date));
    if (!ofInstrument || !ofBrivon) return ofInstrument ?? ofBrivon ?? '';
    if (instrumentVersionNewer) return `Instrument version is newer (${ofInstrument} > ${ofBrivon})`;
    return brivonVersionNewer ? `Brivon version is newer (${ofBrivon} > ${ofInstrument})` : ofInstrument;
}

/**
 * A side offers its button when it has the list. The button is recommended when that side is newer
 * or is the sole holder, so a list that is on both sides with neither newer gets two plain
 * buttons.
 */
const TransferButtons = observer(function TransferButtons({ list }: { list: List }) {
    // The two methods are taken off the list and later called without it, so they must not rely on
    // being called as list.download() or list.upload().
    const { listOnInstrument, brivonList, instrumentVersionNewer, brivonVersionNewer, download, upload, zarboInstrument } = list;
    // Looks at the whole instrument, not at this row, so work on another row disables these
    // buttons too.
    const disabled = zarboInstrument.busy;
    return (
        <>
            {listOnInstrument && <RowButton isRecommended={instrumentVersionNewer || !brivonList} text="Download" title="Download from Instrument" disabled={disabled} onClick={download} />}
            {brivonList && <RowButton isRecommended={brivonVersionNewer || !listOnInstrument} text="Upload" title="Upload to Instrument" disabled={disabled} onClick={upload} />}
        </>
    );
});
