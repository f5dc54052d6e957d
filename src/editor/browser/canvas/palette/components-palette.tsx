import { observer } from 'mobx-react-lite';
import { type DragEvent, useState } from 'react';
import { Action } from '../../../../pages/common/pages/action.ts';
import type { PaletteEntry } from '../../../../pages/common/palette/component-palette.ts';
import { objectToClipboardData } from '../../../../project/common/clipboard/clipboard-data.ts';
import { readViewText, writeViewText } from '../../../../ui/browser/view-state.ts';
import { useEditorSession } from '../../editor-session.ts';
import { registerPanel } from '../../panels/panel-registry.ts';
import { getPaletteChoice } from './palette-choice.ts';
import { type PaletteKind, PaletteList } from './palette-list.tsx';
import './components-palette.css';

export const PROJECT_EDITOR_DATA_TYPE = 'application/brivon-project-editor-data';

/** Everything that can be put on the canvas: dragged there, or chosen and then placed with a click. */
export const ComponentsPalette = observer(function ComponentsPalette() {
    const { store, editorsStore, navigationStore } = useEditorSession();
    if (!store.projectTypeTraits.hasFlowSupport) return <Palette type="widgets" />;
    if (editorsStore.activeEditor?.object instanceof Action) return <Palette type="actions" />;
    const chosen = navigationStore.subnavigationSelectedItems.get(SUB_NAVIGATION) === 'Actions' ? 'Actions' : 'Widgets';
    return (
        <div className="palette-tabs">
            <div role="tablist" className="palette-kinds" aria-label="Components">
                {['Widgets', 'Actions'].map(name => (
                    <button key={name} type="button" role="tab" aria-selected={name === chosen} onClick={() => navigationStore.subnavigationSelectedItems.set(SUB_NAVIGATION, name)}>
                        {name}
                    </button>
                ))}
            </div>
            <Palette key={chosen} type={chosen === 'Actions' ? 'actions' : 'widgets'} />
        </div>
    );
});

const SUB_NAVIGATION = 'components-palette';

const Palette = observer(function Palette({ type }: { type: PaletteKind }) {
    const { store } = useEditorSession();
    const key = `ComponentsPaletteSearchText_${type}`;
    const [searchText, setSearchText] = useState(() => readViewText(key) ?? '');
    const choice = getPaletteChoice(store);
    const search = (text: string) => {
        setSearchText(text);
        writeViewText(key, text.trim());
    };
    const startDrag = (event: DragEvent, entry: PaletteEntry) => {
        event.stopPropagation();
        event.dataTransfer.setData(PROJECT_EDITOR_DATA_TYPE, objectToClipboardData(store, choice.drag(entry)));
        event.dataTransfer.effectAllowed = 'copy';
        // The canvas draws the component itself.
        event.dataTransfer.setDragImage(BLANK, 0, 0);
    };
    return (
        <PaletteList
            projectStore={store}
            type={type}
            searchText={searchText}
            onSearch={search}
            selected={choice.entry}
            onSelect={entry => choice.choose(entry)}
            onDragStart={startDrag}
            onDragEnd={() => choice.clear()}
        />
    );
});

const BLANK = new Image(1, 1);
BLANK.src = 'data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==';

registerPanel('componentsPalette', ComponentsPalette);
