import type { KeyboardEvent } from 'react';
import { isDeleteKey } from '../../../ui/browser/keys-and-buttons.ts';
import { duplicateObjects } from './clipboard.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowPanel } from './flow-panel.ts';
import type { MoveDirection } from './view/view-state.ts';

type Act = (context: EditorFlowContext, panel: FlowPanel) => void;

/** Pixels for which an arrow key moves the view while nothing is selected. */
const PAN = 50;

const move =
    (direction: MoveDirection, x = 0, y = 0): Act =>
    ({ viewState, tabState }) => {
        // What comes from the palette follows the pointer alone.
        if (tabState.selectedObjects.length) viewState.moveSelection(direction);
        else viewState.transform.translateBy({ x: x * PAN, y: y * PAN });
    };

const zoom =
    (which: 'nextScale' | 'previousScale'): Act =>
    ({ viewState: { transform } }) => {
        const { left, top, width, height } = transform.clientRect;
        transform.zoomAt({ x: left + width / 2, y: top + height / 2 }, transform[which]);
    };

/** What the keys do while the canvas has the focus. Letters and signs count as typed, whatever makes them. */
const KEYS: Record<string, Act> = {
    Delete: (_, panel) => panel.deleteSelection(),
    Escape: ({ viewState }) => viewState.deselectAllObjects(),
    ArrowLeft: move('left', 1),
    ArrowUp: move('up', 0, 1),
    ArrowRight: move('right', -1),
    ArrowDown: move('down', 0, -1),
    Home: move('home-x'),
    End: move('end-x'),
    'Shift+Home': move('home-y'),
    'Shift+End': move('end-y'),
    'Ctrl+x': (_, panel) => panel.cutSelection(),
    'Ctrl+c': (_, panel) => panel.copySelection(),
    'Ctrl+v': (_, panel) => panel.pasteSelection(),
    'Ctrl+d': context => duplicateObjects(context),
    'Ctrl+a': (_, panel) => panel.selectAll(),
    'Ctrl++': zoom('nextScale'),
    'Ctrl+=': zoom('nextScale'),
    'Ctrl+-': zoom('previousScale'),
    'Ctrl+0': ({ tabState }) => tabState.resetTransform()
};

export function onCanvasKey(event: KeyboardEvent, context: EditorFlowContext, panel: FlowPanel): void {
    // Some components have editors of their own.
    if (event.altKey || (event.target as Element).closest('.qel-flow-editor-capture-pointers')) return;
    const isCtrl = event.ctrlKey || event.metaKey;
    const name = event.key.length === 1 ? event.key.toLowerCase() : event.key;
    const act = KEYS[isDeleteKey(event) ? 'Delete' : isCtrl ? `Ctrl+${name}` : event.shiftKey ? `Shift+${name}` : name];
    if (!act) return;
    event.preventDefault();
    event.stopPropagation();
    act(context, panel);
}
