/*
 * Draws the shown lines of a `LineQueue` as a list, each with an icon, its text, a note and
 * buttons. It keeps no state of its own: it follows the queue's observable array and each line's
 * `state` and `isShown`, and every button acts through the queue, with `onEdit` also handing a
 * failed text back to the field. A line that is taken up again is given up first, so the failed
 * entry is gone before the same text is queued anew.
 */
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { LineQueue, QueuedLine } from './line-queue.ts';

interface QueuedLinesProps {
    queue: LineQueue;
    /** Takes a line back into the field. */
    onEdit: (line: string) => void;
}

/** What was typed and isn't done yet, and what could not be sent. */
export const QueuedLines = observer(function QueuedLines({ queue, onEdit }: QueuedLinesProps) {
    // A line is shown once its delay has passed or it has failed, so one that is answered quickly
    // never flickers through the list.
    const lines = queue.lines.filter(({ isShown }) => isShown);
    if (!lines.length) return null;
    // Looked up among all lines of the queue, also those not shown yet, so that the notes of
    // waiting lines tell the right reason.
    const isAsked = queue.asked !== undefined;
    return (
        <ul className="queued-lines" aria-label="Lines on their way">
            {lines.map((line, index) => (
                <li key={index} className={`queued-line queued-line-${line.state}`}>
                    {line.state === 'sent' ? <Loader size={16} /> : <Icon icon={`material:${line.state === 'failed' ? 'error' : 'schedule'}`} size={16} />}
                    <code title={line.text}>{line.text}</code>
                    <span className="queued-line-note">{describe(line, isAsked)}</span>
                    {line.state === 'failed' && (
                        <>
                            <Button size="small" onClick={() => (queue.giveUp(line), queue.send(line.text))}>
                                Send
                            </Button>
                            <Button size="small" onClick={() => (queue.giveUp(line), onEdit(line.text))}>
                                Edit
                            </Button>
                        </>
                    )}
                    {line.state === 'sent' ? (
                        <Button size="small" title="Don't wait for the answer (Esc)" onClick={() => queue.giveUp(line)}>
                            Give up
                        </Button>
                    ) : (
                        <IconAction icon="material:close" iconSize={16} title={line.state === 'failed' ? 'Dismiss' : "Don't send"} onClick={() => queue.giveUp(line)} />
                    )}
                </li>
            ))}
        </ul>
    );
});

function describe({ state, error }: QueuedLine, isAsked: boolean): string {
    // `error` is not observable. The queue fills it in before it sets `state` to failed, and that
    // change brings the render that reads it.
    if (state === 'failed') return error;
    if (state === 'sent') return 'The instrument has not answered yet';
    return isAsked ? 'Waits for the answer before it' : 'Waits for its turn';
}
