/*
 * Lets the user type a command, complete it, bring back earlier ones and send it to the
 * instrument. The text lives in the TerminalState, not in a component: typing, recalling and
 * sending change state.command, and the field shows it. Enter and the run button end in the same
 * send(), which passes the line to the queue. The field's keys go through act(), which decides by
 * the open completions and the pending question what a key means.
 */
import { observer } from 'mobx-react-lite';
import { type ClipboardEvent, type KeyboardEvent, type MouseEvent, type RefObject, useId, useLayoutEffect, useState } from 'react';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import type { CommandLineEnding } from '../../../instrument/common/instrument-record.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { CommandCompletions } from './command-completions.tsx';
import { CommandHistory } from './command-history.ts';
import { joinLines } from './join-lines.ts';
import type { LineQueue } from './line-queue.ts';
import type { TerminalState } from './terminal-state.ts';
import { useCompletions } from './use-completions.ts';
import { useTyping } from './use-typing.ts';

/**
 * The keys are the values that the instrument stores, the texts are what the user reads. The
 * Record type demands a text for each ending.
 */
const LINE_ENDINGS: Record<CommandLineEnding, string> = {
    'no-line-ending': 'No line ending',
    newline: 'Newline',
    'carriage-return': 'Carriage return',
    'both-nl-and-cr': 'Both NL & CR'
};

export interface CommandInputProps {
    instrument: InstrumentObject;
    state: TerminalState;
    queue: LineQueue;
    field: RefObject<HTMLInputElement | null>;
    /** A line is about to be sent. */
    onSend: () => void;
    /** Shows and hides the commands catalog; absent where there is none. */
    onToggleHelp?: (() => void) | undefined;
    isHelpVisible?: boolean;
}

/** The line in which commands are typed and sent. */
export const CommandInput = observer(function CommandInput(props: CommandInputProps) {
    const { instrument, state, queue, field, onToggleHelp, isHelpVisible } = props;
    // Created once for the mounted input, because the history remembers how far back the user has
    // gone; a new one at each render would forget it.
    const [history] = useState(() => new CommandHistory(instrument));
    const send = () => {
        const line = state.command;
        // An empty line or a missing connection changes nothing: the text stays in the field and
        // the history isn't touched.
        if (line === '' || !instrument.isConnected) return;
        history.add(line);
        props.onSend();
        // The line was read above, so the field can be emptied for the next command before the
        // queue gets it.
        state.command = '';
        queue.send(line);
    };
    const press = () => {
        // The click has moved the focus to the button; it goes back so that typing can continue.
        field.current?.focus();
        send();
    };
    // The press took the focus from the field, where the next command is typed.
    const toggleHelp = ({ detail }: MouseEvent) => {
        // detail counts the clicks of a pointer and is 0 when the button was pressed from the
        // keyboard; then the focus stays on the button.
        if (detail > 0) field.current?.focus();
        onToggleHelp?.();
    };
    return (
        <div className="command-input">
            {onToggleHelp && <IconAction icon="material:help" title="Show/hide commands catalog" selected={isHelpVisible} onClick={toggleHelp} />}
            <CommandField instrument={instrument} state={state} queue={queue} field={field} history={history} onEnter={send} />
            {instrument.commandsProtocol !== 'SCPI' && <LineEnding instrument={instrument} />}
            <IconAction icon="material:play_arrow" title="Run command" enabled={instrument.isConnected} onClick={press} />
        </div>
    );
});

interface CommandFieldProps extends Pick<CommandInputProps, 'instrument' | 'state' | 'queue' | 'field'> {
    history: CommandHistory;
    onEnter: () => void;
}

/** Up and Down bring back earlier lines, Tab completes the command, Escape gives up the question that has no answer. */
const CommandField = observer(function CommandField({ instrument, state, queue, field, history, onEnter }: CommandFieldProps) {
    const { isConnected } = instrument;
    const listId = useId();
    const offer = useCompletions(state);
    useTyping(field);
    // An object rather than a number: setting the same position twice still gives a new value, so
    // the effect below runs again.
    const [caret, setCaret] = useState<{ at: number }>();
    // The caret can only be set once the field holds the new text, thus after rendering; a layout
    // effect does it before the browser paints, so the caret isn't seen to jump.
    useLayoutEffect(() => void (caret && field.current!.setSelectionRange(caret.at, caret.at)), [caret]);

    const recall = (line: string) => {
        state.command = line;
        setCaret({ at: line.length });
    };
    // Carries out what a key means here and tells whether it was used. The order counts: with the
    // list open, Escape only closes it, and it takes another press to give up the question.
    const act = ({ key, shiftKey }: KeyboardEvent): boolean => {
        // Without completions Tab ends at the final else and moves the focus as usual. choose()
        // returns the place for the caret.
        if (key === 'Tab' && offer.completions.length) setCaret({ at: offer.choose(shiftKey ? offer.previous : offer.next) });
        else if (key === 'Escape' && offer.completions.length) offer.close();
        else if (key === 'Escape' && queue.asked) queue.giveUp(queue.asked);
        else if (key === 'Enter' || key === 'ArrowUp' || key === 'ArrowDown') {
            // Comes first because the line is about to change, and the completions would no longer
            // fit it.
            offer.close();
            if (key === 'Enter') onEnter();
            else recall(key === 'ArrowUp' ? history.previous() : history.next());
        } else return false;
        return true;
    };
    const onKeyDown = (event: KeyboardEvent) => {
        // While an input method composes a character, Enter accepts that character and must not
        // send the line. Shift is not excluded, since Shift+Tab goes backwards. act() stands last
        // because it already has effects.
        if (event.ctrlKey || event.altKey || event.metaKey || event.nativeEvent.isComposing || !act(event)) return;
        // Only for keys that were used: it keeps Tab from leaving the field and the arrows from
        // moving the caret.
        event.preventDefault();
        event.stopPropagation();
    };
    /** The field has one line: the browser would put blanks between commands, and make them one that nobody understands. */
    const onPaste = (event: ClipboardEvent) => {
        // Trimmed before the test, so a single command copied with its line break, such as "*IDN?"
        // and a newline, counts as one line and is left to the browser.
        const text = event.clipboardData.getData('text/plain').trim();
        if (instrument.commandsProtocol !== 'SCPI' || !/[\r\n]/.test(text)) return;
        event.preventDefault();
        // Inserts at the caret or over the selection and raises an input event, so onChange
        // updates the state and the completions as after typing. The browser's own undo keeps
        // working too.
        document.execCommand('insertText', false, joinLines(text));
    };
    const isOpen = offer.completions.length > 0;
    return (
        <div className="command-field">
            {isOpen && <CommandCompletions id={listId} {...offer} onChoose={index => setCaret({ at: offer.choose(index) })} />}
            <input
                ref={field}
                type="text"
                role="combobox"
                aria-label="Command"
                aria-expanded={isOpen}
                aria-controls={listId}
                aria-activedescendant={isOpen && offer.chosen >= 0 ? `${listId}-${offer.chosen}` : undefined}
                autoComplete="off"
                spellCheck={false}
                data-shortcuts
                data-first-focus
                placeholder={isConnected ? '' : 'Not connected'}
                disabled={!isConnected}
                value={state.command}
                onChange={event => {
                    state.command = event.target.value;
                    // selectionStart can be null by its type; the end of the text then counts as
                    // the caret.
                    offer.update(event.target.selectionStart ?? event.target.value.length);
                }}
                onPaste={onPaste}
                onBlur={offer.close}
                onKeyDown={onKeyDown}
            />
        </div>
    );
});

/**
 * The select is bound to the instrument's value, so it shows another ending only once the
 * instrument has it.
 */
const LineEnding = observer(function LineEnding({ instrument }: { instrument: InstrumentObject }) {
    return (
        <select
            aria-label="Line ending"
            value={instrument.commandLineEnding}
            onChange={event => void tellFailure(() => instrument.setCommandLineEnding(event.target.value as CommandLineEnding))}
        >
            {Object.entries(LINE_ENDINGS).map(([value, name]) => (
                <option key={value} value={value}>
                    {name}
                </option>
            ))}
        </select>
    );
});
