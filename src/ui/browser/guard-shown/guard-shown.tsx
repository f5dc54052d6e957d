import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { HUNG_THINGS_KEY } from '../../../platform/common/settings/kept-view-state.ts';
import { type ShownStage, shownThingEvent } from '../../../platform/common/windows/shown-things.ts';
import { Button } from '../action/button.tsx';
import { type Check, readViewState, writeViewState } from '../view-state.ts';
import './guard-shown.css';

const isList: Check<string[]> = (value): value is string[] => Array.isArray(value);

/** What a window stood still or crashed with. */
const hung = new Set(readViewState(HUNG_THINGS_KEY, isList, []));

interface GuardShownProps {
    /** The same at each start. */
    id: string;
    /** Names the thing where it isn't shown. */
    name: string;
    /** Puts what takes its place where a table or list wants it. */
    frame?: ((passedOver: ReactNode) => ReactNode) | undefined;
    children: ReactNode;
}

/**
 * Shows something that others may have made, or that is large. If the window stands still or crashes with it, for whatever reason, there is
 * a button in its place from then on: nothing that is merely shown may keep the user from his work, or from deleting it.
 */
export function GuardShown({ id, name, frame = passedOver => passedOver, children }: GuardShownProps) {
    const [, redraw] = useState({});
    if (!hung.has(id)) return <Watched id={id}>{children}</Watched>;
    const show = () => {
        hung.delete(id);
        writeViewState(HUNG_THINGS_KEY, hung.size > 0 ? [...hung] : undefined);
        redraw({});
    };
    return frame(<PassedOver name={name} onShow={show} />);
}

export const PassedOver = ({ name, onShow }: { name: string; onShow: () => void }) => (
    <div className="passed-over">
        <span>{name} is not shown: the window stood still, or crashed, with it.</span>
        <Button size="small" onClick={onShow}>
            Show
        </Button>
    </div>
);

/** The main process is told before anything is drawn. Afterwards it may be too late. */
function Watched({ id, children }: Pick<GuardShownProps, 'id' | 'children'>) {
    const tell = useMemo(() => {
        let isGone = false;
        return (stage: ShownStage) => {
            if (!isGone) mainProcess.emit(shownThingEvent, { id, stage });
            isGone = stage === 'gone';
        };
    }, [id]);
    useMemo(() => tell('shown'), [tell]);
    useEffect(() => () => tell('gone'), [tell]);
    return <TellStage value={tell}>{children}</TellStage>;
}

const TellStage = createContext((_stage: ShownStage) => {});

/** For views that draw much in one go, later than React does. Of several things that come at the same time, it is known then which one is drawn. */
export function useDrawing(): <Result>(draw: () => Result) => Result {
    const tell = useContext(TellStage);
    return draw => {
        tell('drawing');
        const result = draw();
        tell('drawn');
        // A frame later it is on the screen.
        requestAnimationFrame(() => requestAnimationFrame(() => tell('shown')));
        return result;
    };
}
