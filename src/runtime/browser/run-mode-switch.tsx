import { observer } from 'mobx-react-lite';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import type { RunModes } from '../common/run-modes.ts';
import './run-mode-switch.css';

/** Lets the user choose between editing the project, running it, and looking into its run. */
export const RunModeSwitch = observer(function RunModeSwitch({ modes }: { modes: RunModes }) {
    if (!modes.canRun) return null;
    const { mode, runtime } = modes;
    const choices = [
        { id: 'editor', text: 'Edit', title: 'Enter edit mode (Shift+F5)', icon: 'material:mode_edit', choose: modes.onSetEditorMode },
        { id: 'runtime', text: 'Run', title: 'Enter run mode (F5)', icon: 'material:play_arrow', choose: modes.onSetRuntimeMode },
        { id: 'debugger', text: 'Debug', title: 'Enter debug mode (Ctrl+F5)', icon: 'material:bug_report', choose: modes.onSetDebuggerMode }
    ] as const;
    return (
        <div className="run-modes" role="group" aria-label="Mode">
            {choices.map(({ id, text, title, icon, choose }) => (
                <button key={id} type="button" title={title} aria-pressed={id === mode} onClick={choose}>
                    <Icon icon={icon} size={16} attention={id === 'debugger' && runtime?.error !== undefined} />
                    {text}
                </button>
            ))}
        </div>
    );
});
