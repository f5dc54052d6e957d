/*
 * Shows the export dialog and starts the export. An ExportForm holds the choices, one tab for each
 * mode, and the observers redraw as it changes. On OK the form is checked first; only options that
 * pass lead on to the save dialog and then to exportDatabase. The folder chosen there is
 * remembered for the next export.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useId } from 'react';
import { getFolderName } from '../../../base/common/file-names.ts';
import { historySessions } from '../../../history/browser/model/history-sessions.ts';
import { getDistinctName } from '../../../instrument/browser/instruments.ts';
import { InstrumentPicture } from '../../../instrument/browser/page/instrument-card.tsx';
import type { InstrumentsStore } from '../../../instrument/browser/page/instruments-store.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { showSaveDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { Checkbox } from '../../../ui/browser/property/check-controls.tsx';
import { MultilineField, NumberField } from '../../../ui/browser/property/fields.tsx';
import { TabsView } from '../../../ui/browser/tab-row/tabs-view.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { ViewText } from '../../../ui/browser/view-state.ts';
import type { ExportOptions } from '../../common/database-transfer.ts';
import { DATABASE_FILTERS } from '../settings/database-settings.ts';
import { type Age, ExportForm, type ExportMode } from './export-form.ts';
import { listShortcuts } from './list-shortcuts.ts';
import { exportDatabase } from './run-transfer.ts';
import './transfer.css';

/**
 * The tabs in their order. The dialog also looks up the title of the current mode here and relies
 * on finding it, so a new mode needs an entry.
 */
const MODES: [mode: ExportMode, title: string][] = [
    ['instruments', 'Export Instruments'],
    ['sessions', 'Export Sessions'],
    ['shortcuts', 'Export Shortcuts'],
    ['archive', 'Archive History']
];

/**
 * The keys must match the fields of ExportModel letter for letter, because they are used to read
 * the typed text and to write it back through setAge.
 */
const AGES: [age: Age, name: string][] = [
    ['historyOdlerThenYears', 'Years'],
    ['historyOdlerThenMonths', 'Months'],
    ['historyOdlerThenDays', 'Days']
];

/**
 * The folder of the last chosen export file, under the key that identifies it in the view state.
 */
const lastFolder = new ViewText('lastExportDatabasePath');

/** Asks what to copy out of the application database, and where to. */
export function showExportDialog(instrumentsStore: InstrumentsStore): void {
    // A new form for each dialog, so choices and description start afresh; only the folder carries
    // over.
    showDialog(<ExportDialog store={instrumentsStore} form={new ExportForm()} />);
}

/**
 * Asks for the file and then exports to it. The options have been checked by now.
 */
async function saveExport(options: ExportOptions): Promise<void> {
    // One separator at the end is removed before the file name is joined on, so "/data/" and
    // "/data" both give "/data/export.db", and the root "/" gives "/export.db". Without a
    // remembered folder, the bare file name is proposed.
    const defaultPath = lastFolder.value ? `${lastFolder.value.replace(/[/\\]$/, '')}/export.db` : 'export.db';
    const { filePath } = await showSaveDialog({ filters: DATABASE_FILTERS, defaultPath, extension: 'db' });
    // The user has cancelled: nothing is exported, and the remembered folder stays as it was.
    if (filePath === undefined) return;
    // Stored before the export runs, so the folder is remembered even if the export fails.
    lastFolder.value = getFolderName(filePath);
    await exportDatabase(filePath, options);
}

/**
 * Frames the tabs, the choices of the current mode and the description, which the modes share.
 */
const ExportDialog = observer(function ExportDialog({ store, form }: { store: InstrumentsStore; form: ExportForm }) {
    const description = useId();
    // Tells the dialog whether the form is in order. It answers at once, without waiting for the
    // save dialog or the export; their failures go to tellFailure. When the check fails, it has
    // set form.error, which the footer then shows.
    const accept = () => {
        const options = form.check();
        if (options) void tellFailure(() => saveExport(options));
        return options !== undefined;
    };
    // Rebuilt at each rendering, so the active tab follows form.mode. The tabs are fixed in number
    // and order, which is why the moveTab handler below does nothing.
    const tabs = MODES.map(([mode, title]) => ({
        id: mode,
        title,
        active: mode === form.mode,
        permanent: true,
        dragDisabled: true,
        makeActive: () => form.setMode(mode)
    }));
    return (
        <Dialog
            modal
            size="large"
            title="Export"
            className="transfer-dialog"
            onOk={accept}
            additionalFooterControl={form.error !== undefined && <span role="alert" className="transfer-error">{form.error}</span>}
        >
            <TabsView tabs={tabs} moveTab={() => {}} />
            <div role="tabpanel" aria-label={MODES.find(([mode]) => mode === form.mode)![1]} className="transfer-choices">
                <Choices store={store} form={form} />
            </div>
            <label htmlFor={description}>Description:</label>
            <MultilineField id={description} value={form.description} onChange={text => form.setDescription(text)} />
        </Dialog>
    );
});

/** Instead of an empty area. */
const orNothing = (rows: readonly ReactNode[], things: string) => (rows.length > 0 ? rows : <EmptyState text={`There are no ${things} to export.`} />);

/**
 * Draws the choices of the current mode. It reads the sets and fields itself, so ticking a box
 * redraws it as an observer in its own right.
 */
const Choices = observer(function Choices({ store, form }: { store: InstrumentsStore; form: ExportForm }) {
    const { mode, model } = form;
    // One checkbox whose state is the presence of the id in the given set. The set must be the one
    // that check() looks at for this mode, or a tick wouldn't count.
    const row = (chosen: Set<string>, id: string, content: ReactNode) => (
        <Checkbox key={id} checked={chosen.has(id)} onChange={() => form.toggle(chosen, id)}>
            {content}
        </Checkbox>
    );
    switch (mode) {
        case 'instruments':
            return orNothing(
                store.instruments.map(instrument =>
                    row(
                        model.selectedInstruments,
                        instrument.id,
                        <>
                            <InstrumentPicture instrument={instrument} size={32} />
                            {getDistinctName(instrument)}
                        </>
                    )
                ),
                'instruments'
            );
        // The first session of the list isn't offered, so a list with nothing but that one shows
        // the empty state.
        case 'sessions':
            return orNothing(
                historySessions.sessions.slice(1).map(({ id, name }) => row(model.selectedSessions, id, name)),
                'sessions'
            );
        // The owner is shown beside the name, which tells shortcuts of the same name apart.
        case 'shortcuts':
            return orNothing(
                listShortcuts().map(({ id, name, owner }) =>
                    row(
                        model.selectedShortcuts,
                        id,
                        <span>
                            <b>{name}</b> / <i>{owner}</i>
                        </span>
                    )
                ),
                'shortcuts'
            );
        // The ages are kept as typed, even when empty or unusable; form.check() judges them on OK.
        case 'archive':
            return (
                <>
                    <span>Archive history items older than:</span>
                    <div className="transfer-ages">
                        {AGES.map(([age, name]) => (
                            <label key={age}>
                                <NumberField min={0} value={model[age]} onChange={text => model.setAge(age, text)} />
                                {name}
                            </label>
                        ))}
                    </div>
                    <Checkbox checked={model.removeHistoryAfterExport} onChange={removes => model.setRemoveHistoryAfterExport(removes)}>
                        Delete history after export
                    </Checkbox>
                </>
            );
    }
});
