import { observer } from 'mobx-react-lite';
import { useEditorSession } from '../session/editor-session.ts';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { showImportCommandsDocDialog } from './import-documentation.ts';
import { RefreshButton } from './refresh-button.tsx';
import './command-help.tsx';

/** The commands of an instrument that doesn't speak SCPI. */
const InstrumentCommandsList = observer(function InstrumentCommandsList() {
    const { store } = useEditorSession();
    return (
        <ListNavigation
            id="instrument-commands"
            label="Instrument commands"
            empty="Add what the instrument understands."
            navigationObject={store.project!.instrumentCommands?.commands}
            selectedObject="selectedInstrumentCommandsObject"
            additionalButtons={<RefreshButton title="Refresh with content from commands help folder" onClick={showImportCommandsDocDialog} />}
        />
    );
});
registerPanel('instrument-commands', InstrumentCommandsList, {
    name: 'Instrument Commands',
    icon: 'material:navigate_next',
    place: 'left',
    layouts: ['rootEditor', 'rootEditorForZIDI'],
    isWanted: project => project.instrumentCommands
});
