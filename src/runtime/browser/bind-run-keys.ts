import { isWindowFree } from '../../ui/browser/popover/modality.ts';
import { keybindingOf } from '../../ui/browser/property/keybinding-property.tsx';
import type { RunModes } from '../common/run-modes.ts';
import { getPageKey } from './page-keys.ts';

/** What each key does; nothing where it means nothing at this moment. */
function findAction(key: string, modes: RunModes): (() => void) | undefined {
    const { runtime, mode, canRun } = modes;
    const paused = mode === 'debugger' && runtime!.isPaused ? runtime : undefined;
    switch (key) {
        case 'f5':
            if (paused) return () => paused.resume();
            return canRun && mode !== 'runtime' ? modes.onSetRuntimeMode : undefined;
        case 'shift+f5':
            return runtime && modes.onSetEditorMode;
        case 'ctrl+f5':
            return canRun && mode !== 'debugger' ? modes.onSetDebuggerMode : undefined;
        case 'f6':
            return mode === 'debugger' && !paused ? () => runtime!.pause() : undefined;
        case 'f7':
            if (mode === 'full-simulator') return modes.onSetEditorMode;
            return modes.hasFullSimulator ? modes.onSetFullSimulatorMode : undefined;
        case 'f10':
            return paused && (() => paused.runSingleStep('step-over'));
        case 'f11':
            return paused && (() => paused.runSingleStep('step-into'));
        case 'shift+f11':
            return paused && (() => paused.runSingleStep('step-out'));
        default:
            return undefined;
    }
}

/**
 * Binds the function keys of a project that is in front, wherever the focus is, and gives all others to its flows, until the returned
 * function is called. While a dialog has the window for itself, none of them does anything.
 */
export function bindRunKeys(getModes: () => RunModes | undefined): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        const modes = getModes();
        const act = modes && findAction(keybindingOf(event), modes);
        const isFree = isWindowFree();
        if (!act) {
            const key = isFree && modes?.runtime && getPageKey(event);
            if (key) modes.runtime!.onKeyDown(key);
            return;
        }
        // A browser would load the page again at F5.
        event.preventDefault();
        event.stopPropagation();
        if (isFree && !event.repeat) act();
    };
    addEventListener('keydown', onKeyDown, true);
    return () => removeEventListener('keydown', onKeyDown, true);
}
