/*
 * Wraps the palette list in a modal dialog and hands the outcome back as a promise. A chosen entry
 * becomes a new component; cancelling, or a failure of the dialog, gives null. The list gets no
 * drag handlers here, so its entries are chosen by click or Enter.
 */
import { useState } from 'react';
import type { Component } from '../../../../pages/common/components/component.ts';
import type { PaletteEntry } from '../../../../pages/common/palette/component-palette.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { Dialog } from '../../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../../ui/browser/dialog/show-dialog.tsx';
import { newComponent } from '../../../../pages/common/palette/new-component.ts';
import { type PaletteKind, PaletteList } from './palette-list.tsx';

/** Lets the user choose a component; null when the dialog was cancelled. */
export function selectComponentDialog(projectStore: ProjectStore, type: PaletteKind): Promise<Component | null> {
    return new Promise(resolve => {
        // A promise keeps its first result, so a later resolve(null) can't replace a component
        // that was chosen.
        const choose = (entry: PaletteEntry) => resolve(newComponent(projectStore, entry));
        showDialog(<SelectComponent projectStore={projectStore} type={type} onSelect={choose} onCancel={() => resolve(null)} />, { onFailure: () => resolve(null) });
    });
}

interface Props {
    projectStore: ProjectStore;
    type: PaletteKind;
    onSelect(entry: PaletteEntry): void;
    onCancel(): void;
}

function SelectComponent({ projectStore, type, onSelect, onCancel }: Props) {
    // The list keeps no search text of its own, so it lives here and starts empty with each
    // dialog.
    const [searchText, setSearchText] = useState('');
    const [isOpen, setIsOpen] = useState(true);
    const select = (entry: PaletteEntry) => {
        // The choice is handed over before the dialog closes, so it is settled first whatever
        // closing sets off.
        onSelect(entry);
        setIsOpen(false);
    };
    return (
        <Dialog
            modal
            open={isOpen}
            className="Brivon_ProjectEditor_SelectComponentDialog"
            title={type === 'actions' ? 'Add Action' : 'Add Widget'}
            size="medium"
            backdrop="static"
            onCancel={onCancel}
        >
            <PaletteList projectStore={projectStore} type={type} searchText={searchText} onSearch={setSearchText} onSelect={select} />
        </Dialog>
    );
}
