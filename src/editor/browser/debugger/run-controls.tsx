/*
 * Draws the buttons that resume, pause and step a run. Each is enabled from the state of the
 * runtime, and a click calls the runtime directly, so the component keeps no state. The titles
 * name keys, but only clicks are handled here.
 */
import { observer } from 'mobx-react-lite';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { draw } from '../../../ui/browser/icon/named-icons.tsx';

const dot = (y: number) => <circle cx="12" cy={y} r="1.6" fill="currentColor" />;
/**
 * The three icons are drawn once as the module loads and shared by all renders.
 */
const STEP_OVER = draw(<><path d="M4 12.5a8 8 0 0 1 15-2.5M19.5 5v5h-5" />{dot(18)}</>);
const STEP_INTO = draw(<><path d="M12 3.5v9.5M7.5 9l4.5 4.5L16.5 9" />{dot(18.5)}</>);
const STEP_OUT = draw(<><path d="M12 13.5V4M7.5 8 12 3.5 16.5 8" />{dot(18.5)}</>);

/** Lets a run go on, holds it, and takes single steps. */
export const RunControls = observer(function RunControls({ runtime }: { runtime: RuntimeBase }) {
    // A stopped run can still be marked as paused. Both Resume and Pause are then off.
    const isHeld = runtime.isPaused && !runtime.isStopped;
    // A step needs a waiting task. With an empty queue a paused run can't step, but it can still
    // be resumed.
    const canStep = isHeld && runtime.queue.length > 0;
    return (
        <>
            <IconAction icon="material:play_arrow" iconSize={16} title="Resume (F5)" enabled={isHeld} onClick={() => runtime.resume()} />
            <IconAction icon="material:pause" iconSize={16} title="Pause (F6)" enabled={!runtime.isPaused && !runtime.isStopped} onClick={() => runtime.pause()} />
            <IconAction icon={STEP_OVER} iconSize={16} title="Step over (F10)" enabled={canStep} onClick={() => runtime.runSingleStep('step-over')} />
            <IconAction icon={STEP_INTO} iconSize={16} title="Step into (F11)" enabled={canStep} onClick={() => runtime.runSingleStep('step-into')} />
            <IconAction icon={STEP_OUT} iconSize={16} title="Step out (Shift + F11)" enabled={canStep} onClick={() => runtime.runSingleStep('step-out')} />
        </>
    );
});
