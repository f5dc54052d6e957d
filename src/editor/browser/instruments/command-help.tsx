/*
 * Provides the editor tabs that show help for SCPI parts and for instrument commands. Each
 * registered kind maps an object to an editor, and its view looks for a help link on what the
 * editor stands for or on the current selection. A web link is shown directly; other links are
 * looked up in the project's documentation folder, which may first need the user's consent. The
 * kinds are registered when the module is loaded.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { InstrumentCommand, InstrumentCommands } from '../../../assets/common/instruments/instrument-commands.ts';
import { Scpi, ScpiSubsystem } from '../../../assets/common/scpi/scpi.ts';
import { ScpiCommand } from '../../../assets/common/scpi/scpi-command.ts';
import { ScpiEnum } from '../../../assets/common/scpi/scpi-enum.ts';
import { getWebAddress } from '../../../instrument/common/extension/help-links.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import { getAncestorOfType, getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { HelpPage } from '../../../ui/browser/help-page/help-page.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { agreeToHelp, findHelpPage, type HelpPlace } from './help-address.ts';

/** The page that explains what the editor stands for or, when that is the whole part, what is selected in these lists. */
const helpOf = (...lists: SelectedObjectName[]) =>
    observer(function CommandHelp({ editor }: { editor: Editor }) {
        const { store, navigationStore } = useEditorSession();
        // The order of the lists is their priority: with both a command and a subsystem selected,
        // the command's help is shown. An editor with a part of its own doesn't follow the
        // selection.
        const object = editor.subObject ?? lists.map(list => navigationStore.selectedObjects[list].get()).find(selected => selected);
        const helpLink = (object as { helpLink?: string } | undefined)?.helpLink;
        const { commandsDocFolder } = store.project!.settings.general;
        if (!helpLink || !commandsDocFolder) return <p className="help-page-note">No help page defined!</p>;
        const webAddress = getWebAddress(helpLink);
        return webAddress ? <HelpPage address={webAddress} /> : <LocalHelp docFolder={commandsDocFolder} helpLink={helpLink} />;
    });

function LocalHelp({ docFolder, helpLink }: { docFolder: string; helpLink: string }) {
    const { store } = useEditorSession();
    // Undefined means that the lookup is still running, and nothing is drawn then. An empty object
    // means that it found no page.
    const [found, setFound] = useState<HelpPlace>();
    const [timesAgreed, setTimesAgreed] = useState(0);
    useEffect(() => {
        // Lookups can finish out of order. The cleanup clears this flag, so a late answer for an
        // earlier link can't replace the page of the current one.
        let isCurrent = true;
        // A failed lookup becomes an empty place and ends in the note at the bottom, the same as a
        // page that isn't there.
        const find = () => findHelpPage(store, docFolder, helpLink).catch(() => ({}));
        void find().then(place => isCurrent && setFound(place));
        return () => void (isCurrent = false);
    }, [store, docFolder, helpLink, timesAgreed]);
    if (!found) return null;
    if (found.address) return <HelpPage address={found.address} />;
    const { foreignFolder } = found;
    if (foreignFolder !== undefined) {
        // The counter is shown nowhere; it is a dependency of the effect, so raising it repeats
        // the lookup after the consent. If agreeToHelp fails, the counter stays as it is, the
        // question remains and tellFailure gets the error.
        const agree = async () => {
            await agreeToHelp(store, foreignFolder);
            setTimesAgreed(timesAgreed + 1);
        };
        return (
            <EmptyState
                text={`This project has its help in "${foreignFolder}", which is not a folder of its own. Pages of the help can read the scripts there. Show it only when you expect that.`}
                buttons={[{ text: 'Show the Help', onClick: () => void tellFailure(agree) }]}
            />
        );
    }
    return (
        <p className="help-page-note">
            The help page "{helpLink}" is not in the folder "{docFolder}".
        </p>
    );
}

/** Every subsystem, command and enumeration has a tab of its own. */
registerEditorKind({
    find: object => {
        const scpi = getAncestorOfType(object, Scpi.classInfo);
        // A command lies inside a subsystem, so it has to be asked for first; the other way round
        // every command would open the tab of its subsystem.
        const part =
            getAncestorOfType(object, ScpiCommand.classInfo) ??
            getAncestorOfType(object, ScpiSubsystem.classInfo) ??
            getAncestorOfType(object, ScpiEnum.classInfo);
        // An object outside any Scpi gives undefined, so this kind doesn't claim it. For the Scpi
        // object itself subObject is left out, and the view then follows the selection.
        return scpi && { object: scpi, ...(part && { subObject: part }) };
    },
    View: helpOf('selectedScpiCommandObject', 'selectedScpiSubsystemObject'),
    // Only this kind brings its own title, since its parts can lie several levels deep.
    createState: () => ({ getTitle })
});

// The same arrangement for instrument commands, with a single list to follow and one level of
// parts.
registerEditorKind({
    find: object => {
        const commands = getAncestorOfType(object, InstrumentCommands.classInfo);
        const command = getAncestorOfType(object, InstrumentCommand.classInfo);
        return commands && { object: commands, ...(command && { subObject: command }) };
    },
    View: helpOf('selectedInstrumentCommandsObject'),
    // Each command has a tab of its own.
    createState: () => ({})
});

/** All that leads to the part: "SCPI / Subsystems / MEASure / Commands / MEASure:VOLTage?". */
function getTitle({ object, subObject }: Editor): string {
    const names: string[] = [];
    // Walks from the part up to the editor's object, which is added separately below. Putting each
    // label in front leaves the outermost first. Without a part the loop doesn't run and the title
    // is just the object's label.
    for (let node: QelNode | undefined = subObject; node && node !== object; node = getParent(node)) names.unshift(objectToString(node));
    return [objectToString(object), ...names].join(' / ');
}
