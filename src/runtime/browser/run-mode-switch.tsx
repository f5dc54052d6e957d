/*
 * Draws one button for each mode in which a project can be seen or run, and nothing if it can't
 * run. RunModes holds the state: a click calls its handler, and the changed mode then comes back
 * as the pressed button.
 */
import { observer } from 'mobx-react-lite';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { showKeys } from '../../ui/browser/keys-and-buttons.ts';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import type { RunModes } from '../common/run-modes.ts';
import './run-mode-switch.css';

/** Lets the user choose between editing the project, running it, looking into its run, and seeing it as its device shows it. */
export const RunModeSwitch = observer(function RunModeSwitch({ modes }: { modes: RunModes }) {
    if (!modes.canRun) return null;
    const { mode, runtime, hasFullSimulator } = modes;
    // The ids must equal the values of mode, since the pressed button is found by comparing them.
    // The handlers are passed on without their object and get the click event, so they must not
    // depend on how they are called.
    const choices = [
        { id: 'editor', text: 'Edit', title: `Enter edit mode (${showKeys('Shift+F5')})`, icon: 'material:mode_edit', choose: modes.onSetEditorMode },
        { id: 'runtime', text: 'Run', title: 'Enter run mode (F5)', icon: 'material:play_arrow', choose: modes.onSetRuntimeMode },
        { id: 'debugger', text: 'Debug', title: `Enter debug mode (${showKeys('Ctrl+F5')})`, icon: 'material:bug_report', choose: modes.onSetDebuggerMode },
        ...(hasFullSimulator ? [{ id: 'full-simulator', text: 'Full Sim', title: 'Run in Full Simulator (F7)', icon: 'material:devices', choose: modes.onSetFullSimulatorMode }] : [])
    ];
    // An error of the run marks the Debug button in whichever mode the user is.
    return (
        <div className="run-modes" role="group" aria-label="Mode">
            {choices.map(({ id, text, title, icon, choose }) => (
                <button key={id} type="button" title={title} aria-pressed={id === mode} onClick={choose}>
                    <Icon icon={icon} size={16} attention={id === 'debugger' && runtime?.error !== undefined} />
                    {text}
                    {id === 'full-simulator' && modes.isFullSimulatorBuilding && <Loader size={14} />}
                </button>
            ))}
        </div>
    );
});
