/*
 * Shows the widgets and actions of a project and passes what the user takes to the PaletteChoice
 * of its store. A click chooses an entry, while a drag makes a component at once and puts it into
 * the drag data. The search text of each kind is kept in the view state, which is also how one
 * kind hands its text to the other. As long as an entry is chosen, listeners wait for Escape or
 * for the panel to go out of sight, and then clear the choice.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type DragEvent, useEffect, useRef, useState } from 'react';
import { Action } from '../../../../pages/common/pages/action.ts';
import type { PaletteEntry } from '../../../../pages/common/palette/component-palette.ts';
import { objectToClipboardData, PROJECT_EDITOR_DATA_TYPE } from '../../../../project/common/clipboard/clipboard-data.ts';
import { settingsController } from '../../../../ui/browser/settings/settings-controller.ts';
import { readViewText, writeViewText } from '../../../../ui/browser/view-state.ts';
import { useEditorSession } from '../../session/editor-session.ts';
import { registerPanel } from '../../session/layout/panel-registry.ts';
import { TABS } from '../../session/layout/tabs.ts';
import { SubNavigation } from '../../panels/sub-navigation.tsx';
import { getPaletteChoice, type PaletteChoice } from './palette-choice.ts';
import { type PaletteKind, PaletteList } from './palette-list.tsx';

const KINDS_ID = 'components-palette/sub-navigation/selected-item';
const searchKeyOf = (type: PaletteKind) => `ComponentsPaletteSearchText_${type}`;

/** Everything that can be put on the canvas: dragged there, or chosen and then placed with a click. */
export const ComponentsPalette = observer(function ComponentsPalette() {
    const { store, editorsStore, navigationStore } = useEditorSession();
    // Here and for an open Action there is only one kind to show, so there are no tabs and no
    // search among the others.
    if (!store.projectTypeTraits.hasFlowSupport) return <Palette type="widgets" />;
    if (editorsStore.activeEditor?.object instanceof Action) return <Palette type="actions" />;
    const searchIn = (type: PaletteKind, name: string) => (text: string) => {
        // Has to come before the switch: the other palette reads the stored text only once, when
        // it is mounted.
        writeViewText(searchKeyOf(type), text.trim());
        // The name has to match that of an item below.
        runInAction(() => navigationStore.subnavigationSelectedItems.set(KINDS_ID, name));
    };
    // The different keys make React mount a new Palette when one takes the other's place, instead
    // of keeping the old search text.
    return (
        <SubNavigation
            id={KINDS_ID}
            label="Components"
            items={[
                { name: 'Widgets', render: () => <Palette key="widgets" type="widgets" searchOthers={searchIn('actions', 'Actions')} /> },
                { name: 'Actions', render: () => <Palette key="actions" type="actions" searchOthers={searchIn('widgets', 'Widgets')} /> }
            ]}
        />
    );
});

const Palette = observer(function Palette({ type, searchOthers }: { type: PaletteKind; searchOthers?: (text: string) => void }) {
    const { store } = useEditorSession();
    const key = searchKeyOf(type);
    const [searchText, setSearchText] = useState(() => readViewText(key) ?? '');
    const choice = getPaletteChoice(store);
    const search = (text: string) => {
        // The field keeps the text as typed, spaces included; only the stored one is trimmed.
        setSearchText(text);
        writeViewText(key, text.trim());
    };
    const panel = useRef<HTMLDivElement>(null);
    // Listens only while there is an entry. Another entry, or none, first runs the cleanup that
    // the function returned.
    useEffect(() => (choice.entry ? putBackWhenLeft(panel.current!, choice) : undefined), [choice, choice.entry]);
    const startDrag = (event: DragEvent, entry: PaletteEntry) => {
        event.stopPropagation();
        // Dragging drops an earlier choice. The component written here also stays in the choice
        // until the drag ends, whether it was dropped on something or not.
        event.dataTransfer.setData(PROJECT_EDITOR_DATA_TYPE, objectToClipboardData(store, choice.drag(entry)));
        event.dataTransfer.effectAllowed = 'copy';
        // The canvas draws the component itself.
        event.dataTransfer.setDragImage(BLANK, 0, 0);
    };
    return (
        <div ref={panel} className="palette-panel">
            <PaletteList
                projectStore={store}
                type={type}
                searchText={searchText}
                onSearch={search}
                onSearchOthers={searchOthers && (() => searchOthers(searchText))}
                hint={choice.entry && 'Click on the page to place it. Without a mouse, press F6 and Enter. Escape puts it back.'}
                selected={choice.entry}
                onSelect={entry => choice.choose(entry)}
                onDragStart={startDrag}
                onDragEnd={() => choice.clear()}
            />
        </div>
    );
});

/** What was chosen is in the hand as long as the user sees that it is: Escape puts it back, wherever the focus is, and so does another tab. */
function putBackWhenLeft(panel: HTMLElement, choice: PaletteChoice): () => void {
    const onKey = (event: KeyboardEvent) => event.key === 'Escape' && choice.clear();
    // Several changes can arrive together, and the last is the current one. The observer also
    // reports once at the start, so a panel already hidden clears the choice straight away.
    const visibility = new IntersectionObserver(entries => !entries.at(-1)!.isIntersecting && choice.clear());
    visibility.observe(panel);
    // Listening in the capture phase gets Escape before an element with the focus can stop it.
    window.addEventListener('keydown', onKey, true);
    return () => {
        visibility.disconnect();
        window.removeEventListener('keydown', onKey, true);
    };
}

/**
 * Made when the module loads, so that the image is there by the time a drag starts.
 */
const BLANK = new Image(1, 1);
BLANK.src = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

registerPanel('componentsPalette', ComponentsPalette, {
    id: 'COMPONENTS_PALETTE',
    name: 'Components Palette',
    icon: 'svg:components',
    place: TABS.PROPERTIES,
    // A function, so the setting is read whenever it is asked for.
    isWanted: () => settingsController.showComponentsPaletteInProjectEditor
});
