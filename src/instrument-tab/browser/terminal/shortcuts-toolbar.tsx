/*
 * Draws a bar of buttons for the shortcuts that ask for one and tells the registry which element,
 * store and handler belong together. The shortcuts are filtered and sorted from the store on each
 * render, then passed to the inner bar, which registers itself after mounting. A click on a button
 * ends in `executeShortcut`, which the owner supplies.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useRef } from 'react';
import { mostReadable } from '../../../base/common/readable-colors.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { DEFAULT_TOOLBAR_BUTTON_COLOR } from '../../../shortcuts/common/toolbar-button-colors.ts';
import { TextAction } from '../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { GuardShown } from '../../../ui/browser/guard-shown/guard-shown.tsx';
import { formatKeybinding } from '../../../ui/browser/property/keybinding-property.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import type { ShortcutsStore } from '../shortcuts/shortcuts-store.ts';
import { shortcutsToolbarRegistry } from '../shortcuts/shortcuts-toolbar-registry.ts';

/**
 * The candidates for the text on a button; `mostReadable` picks between them for the button's
 * colour.
 */
const TEXT_COLORS = ['#ffffff', '#1c2330'];

interface ShortcutsToolbarProps {
    appStore: InstrumentAppStore;
    executeShortcut: (shortcut: IShortcut) => void;
    className?: string;
}

/**
 * Asks the same function that the bar draws from, so the answer and the bar can't disagree.
 */
export const hasToolbarShortcuts = ({ shortcutsStore }: InstrumentAppStore): boolean => toolbarShortcuts(shortcutsStore).length > 0;

/** A button for each shortcut that wants one. Nothing is drawn when there is none. */
export const ShortcutsToolbar = observer(function ShortcutsToolbar(props: ShortcutsToolbarProps) {
    const shortcuts = toolbarShortcuts(props.appStore.shortcutsStore);
    return (
        shortcuts.length > 0 && (
            <GuardShown id={`shortcuts/bar ${props.appStore.instrument.uuid}`} name="The shortcuts bar">
                <Bar {...props} shortcuts={shortcuts} />
            </GuardShown>
        )
    );
});

/**
 * Sorts by position, then by name without regard to case; a missing position counts as 0. With "b"
 * at 2, "Run" without a position and "abort" at 0, the order is abort, Run, b. The lowercase name
 * is made once per shortcut and not at each comparison.
 */
function toolbarShortcuts({ shortcuts }: ShortcutsStore): IShortcut[] {
    return [...shortcuts.values()]
        .filter(({ showInToolbar }) => showInToolbar)
        .map(shortcut => ({ shortcut, position: shortcut.toolbarButtonPosition ?? 0, name: shortcut.name.toLowerCase() }))
        .sort((a, b) => a.position - b.position || (a.name < b.name ? -1 : a.name > b.name ? 1 : 0))
        .map(({ shortcut }) => shortcut);
}

const Bar = observer(function Bar({ appStore, executeShortcut, className, shortcuts }: ShortcutsToolbarProps & { shortcuts: IShortcut[] }) {
    const { shortcutsStore, instrument } = appStore;
    const bar = useRef<HTMLDivElement>(null);
    // Effects run after mounting, so the ref holds the element by then. What the registration
    // returns serves React as the cleanup, which runs on unmounting and before registering again.
    // A new `executeShortcut` on each render would register the bar anew each time, so owners do
    // well to pass a stable function.
    useEffect(() => shortcutsToolbarRegistry.registerShortcutsToolbar(bar.current!, shortcutsStore, executeShortcut), [shortcutsStore, executeShortcut]);
    // Compares with the very element that the effect registered, so the class marks the bar that
    // the registry holds as the active one.
    const areKeysBound = shortcutsToolbarRegistry.activeShortcutsToolbar === bar.current;
    return (
        <div ref={bar} role="toolbar" aria-label="Shortcuts" className={classNames('shortcuts-toolbar', areKeysBound && 'shortcuts-toolbar-active', className)}>
            {shortcuts.map(shortcut => (
                <ShortcutButton key={shortcut.id} shortcut={shortcut} enabled={instrument.isConnected} onClick={() => executeShortcut(shortcut)} />
            ))}
            {shortcutsStore.isAnyMissingShortcuts && (
                <TextAction
                    text="Add missing shortcuts"
                    title="Add the shortcuts of the instrument extension that are missing"
                    onClick={() => void tellFailure(() => shortcutsStore.addMissingShortcuts())}
                />
            )}
        </div>
    );
});

function ShortcutButton({ shortcut, enabled, onClick }: { shortcut: IShortcut; enabled: boolean; onClick: () => void }) {
    const { name, toolbarButtonColor } = shortcut;
    // Without a keybinding this stays empty, and both the key label and the prefix of the title
    // are left out.
    const keybinding = shortcut.keybinding && formatKeybinding(shortcut.keybinding);
    // An empty colour falls back to the default too, which `??` would not do.
    const color = toolbarButtonColor || DEFAULT_TOOLBAR_BUTTON_COLOR;
    return (
        <button
            type="button"
            className="shortcut-button"
            title={keybinding ? `${keybinding}: ${name}` : name}
            disabled={!enabled}
            style={{ '--shortcut': color, '--on-shortcut': mostReadable(color, TEXT_COLORS) } as CSSProperties}
            // The command line keeps the focus.
            onMouseDown={event => event.preventDefault()}
            onClick={onClick}
        >
            {keybinding && <kbd>{keybinding}</kbd>}
            {name}
        </button>
    );
}
