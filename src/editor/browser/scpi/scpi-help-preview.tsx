/*
 * Gives the parts of the SCPI object tabs of their own and shows the help page of the part that is
 * open or selected. The registration at the end decides which tab an object leads to and what its
 * title says. The view takes the help link of the part: an address on the web becomes a link to
 * follow, anything else is looked up in the documentation folder.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Scpi, ScpiSubsystem } from '../../../assets/common/scpi/scpi.ts';
import { ScpiCommand } from '../../../assets/common/scpi/scpi-command.ts';
import { ScpiEnum } from '../../../assets/common/scpi/scpi-enum.ts';
import { objectToString } from '../../../project/common/model/labels.ts';
import { getAncestorOfType, getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { HelpPage } from '../../../ui/browser/help-page/help-page.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import { findHelpPage, getWebAddress } from './help-address.ts';
import './scpi-help-preview.css';

/** The page that explains a subsystem or a command. */
const ScpiHelpPreview = observer(function ScpiHelpPreview({ editor }: { editor: Editor }) {
    const { store, navigationStore } = useEditorSession();
    const { selectedScpiCommandObject, selectedScpiSubsystemObject } = navigationStore.selectedObjects;
    // The part that the tab was opened for comes first; the selection counts only in a tab without
    // one, and there a command goes before a subsystem.
    const object = editor.subObject ?? selectedScpiCommandObject.get() ?? selectedScpiSubsystemObject.get();
    const helpLink = (object as { helpLink?: string } | undefined)?.helpLink;
    const { commandsDocFolder } = store.project!.settings.general;
    if (!helpLink || !commandsDocFolder) return <p className="scpi-help-note">No help page defined!</p>;
    const webAddress = getWebAddress(helpLink);
    if (!webAddress) return <LocalHelp docFolder={commandsDocFolder} helpLink={helpLink} />;
    return (
        <p className="scpi-help-note">
            The help page is on the web: <a href={webAddress}>{webAddress}</a>
        </p>
    );
});

/**
 * A component of its own, because its hooks couldn't stand after the early returns of the preview.
 */
function LocalHelp({ docFolder, helpLink }: { docFolder: string; helpLink: string }) {
    const { store } = useEditorSession();
    // Undefined while the search goes on; an object without an address once it has ended and found
    // no page. Only the second case brings the note.
    const [found, setFound] = useState<{ address: string | undefined }>();
    useEffect(() => {
        // Cleared when the link, the folder or the store changes, or the tab closes, so that a
        // late answer to an older search is ignored.
        let isCurrent = true;
        void findHelpPage(store, docFolder, helpLink).then(address => isCurrent && setFound({ address }));
        return () => void (isCurrent = false);
    }, [store, docFolder, helpLink]);
    if (!found) return null;
    if (found.address) return <HelpPage address={found.address} />;
    return (
        <p className="scpi-help-note">
            The help page "{helpLink}" is not in the folder "{docFolder}".
        </p>
    );
}

/** Every subsystem, command and enumeration has a tab of its own. */
registerEditorKind({
    find: object => {
        const scpi = getAncestorOfType(object, Scpi.classInfo);
        // The order matters: a command lies inside a subsystem, so asking for the subsystem first
        // would lead every such command to the tab of its subsystem.
        const part =
            getAncestorOfType(object, ScpiCommand.classInfo) ??
            getAncestorOfType(object, ScpiSubsystem.classInfo) ??
            getAncestorOfType(object, ScpiEnum.classInfo);
        // The key is left out rather than set to undefined when the object lies in none of the
        // three. Outside of SCPI the result is undefined.
        return scpi && { object: scpi, ...(part && { subObject: part }) };
    },
    View: ScpiHelpPreview,
    createState: () => ({ getTitle })
});

/** All that leads to the part: "SCPI / Subsystems / MEASure / Commands / MEASure:VOLTage?". */
function getTitle({ object, subObject }: Editor): string {
    const names: string[] = [];
    // Climbs from the part to the edited object, which is named separately, and puts each name
    // before those found so far. Without a part the title is just the name of the object.
    for (let node: QelNode | undefined = subObject; node && node !== object; node = getParent(node)) names.unshift(objectToString(node));
    return [objectToString(object), ...names].join(' / ');
}
