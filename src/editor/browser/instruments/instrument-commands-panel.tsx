/*
 * Registers the list of instrument commands on the left, with a button that compares them with the
 * help folder.
 */
import { registerList } from '../lists/register-list.tsx';
import { showImportCommandsDocDialog } from './import-documentation.ts';
import { RefreshButton } from './refresh-button.tsx';
import './command-help.tsx';

/** The commands of an instrument that doesn't speak SCPI. */
registerList('instrument-commands', {
    name: 'Instrument Commands',
    icon: 'material:navigate_next',
    place: 'left',
    layouts: ['rootEditor', 'rootEditorForZIDI'],
    // The object that holds the commands decides, so the panel is there before the first command
    // is added.
    isWanted: project => project.instrumentCommands,
    empty: 'Add what the instrument understands.',
    list: project => project.instrumentCommands?.commands,
    selectedObject: 'selectedInstrumentCommandsObject',
    additionalButtons: <RefreshButton title="Refresh with content from commands help folder" onClick={showImportCommandsDocDialog} />
});
