/*
 * Puts an export and an import button into the instruments toolbar when the module is loaded.
 */
import { addToInstrumentsToolbar } from '../../../instrument/browser/page/toolbar-additions.ts';
import { ButtonAction } from '../../../ui/browser/action/actions.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { showExportDialog } from './export-dialog.tsx';
import { chooseImport } from './import-dialog.tsx';

// Only the export dialog needs the store. `void` drops what tellFailure returns, as a click
// handler has no use for it.
addToInstrumentsToolbar(store => (
    <>
        <ButtonAction text="Export" title="Export to database" icon="material:file_upload" onClick={() => showExportDialog(store)} />
        <ButtonAction text="Import" title="Import from database" icon="material:file_download" onClick={() => void tellFailure(chooseImport)} />
    </>
));
