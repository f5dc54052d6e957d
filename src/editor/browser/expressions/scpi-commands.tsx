/*
 * Places the command browser of an instrument beside a text field and keeps the two in step. The
 * line at the selection is copied into a TerminalState, which the browser works on; a command that
 * the browser sets on the host goes back into the field as an edit. The field must be mounted, and
 * lie inside the expression builder, before the effects run.
 */
import { observer } from 'mobx-react-lite';
import { type RefObject, useEffect, useMemo, useState } from 'react';
import { instruments } from '../../../instrument/browser/instruments.ts';
import { CommandsBrowser } from '../../../instrument-tab/browser/commands/commands-browser.tsx';
import { getEditor } from '../../../instrument-tab/browser/instrument-app-store.ts';
import { TerminalState } from '../../../instrument-tab/browser/terminal/terminal-state.ts';
import type { PropertyInfo } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { findEditorSession } from '../session/editor-session.ts';

export interface ScpiCommandsProps {
    object: QelObject;
    propertyInfo: PropertyInfo;
    field: RefObject<HTMLTextAreaElement | null>;
    text: string;
}

/** The commands of an instrument, looked up by the line that is being written. */
export const ScpiCommands = observer(function ScpiCommands({ object, propertyInfo, field, text }: ScpiCommandsProps) {
    const uiState = findEditorSession(getProjectStore(object))?.uiState;
    const [chosenId, setChosenId] = useState<string>();
    // A choice made here wins over the instrument of the property, and that over the one
    // remembered from last time.
    const id = chosenId ?? propertyInfo.getInstrumentId?.(object) ?? uiState?.expressionBuilderInstrumentId;
    // An unknown or missing id falls back to the first instrument; it stays undefined if there are
    // none.
    const instrument = instruments.get(id ?? '') ?? [...instruments.values()][0];
    const state = useMemo(() => new TerminalState(instrument), [instrument]);
    // The text isn't read in here but stands in the dependencies, so that typing, and not just
    // selecting, updates the command.
    useEffect(() => {
        const update = () => (state.command = lineOf(field.current!));
        update();
        const element = field.current!;
        element.addEventListener('select', update);
        return () => element.removeEventListener('select', update);
    }, [state, field, text]);
    useEffect(() => {
        // Listening on the whole dialog lets F3 work wherever the focus is inside it.
        const dialog = field.current!.closest<HTMLElement>('.expression-builder')!;
        const step = (event: KeyboardEvent) => {
            if (event.key !== 'F3') return;
            // Keeps the browser's own search from opening, and handlers further out from seeing
            // the key.
            event.preventDefault();
            event.stopPropagation();
            if (event.shiftKey) state.selectPreviousNode();
            else state.selectNextNode();
        };
        dialog.addEventListener('keydown', step);
        return () => dialog.removeEventListener('keydown', step);
    }, [state, field]);
    const choose = (chosen: string) => {
        setChosenId(chosen);
        // Remembered for the next time, when it counts if the property names no instrument.
        if (uiState) uiState.expressionBuilderInstrumentId = chosen;
    };
    // Reading gives the line being written, but setting doesn't replace it: it inserts a command
    // into the field.
    const host = {
        get command() {
            return state.command;
        },
        set command(command: string) {
            insertCommand(field.current!, command);
        }
    };
    // Has to stay below the hooks, since React expects the same ones in each render.
    if (!instrument) return <p className="scpi-no-instrument">The commands of your instruments appear here. Add one on the Home tab, under "Instruments".</p>;
    return (
        <>
            <label className="scpi-instrument">
                Instrument
                <select value={instrument.id} onChange={event => choose(event.currentTarget.value)}>
                    {[...instruments.values()].map(({ id, name }) => (
                        <option key={id} value={id}>
                            {name}
                        </option>
                    ))}
                </select>
            </label>
            <CommandsBrowser
                appStore={getEditor(instrument)}
                host={host}
                terminalState={state}
                persistId="project-editor/expression-builder/commands-browser/splitter1"
                className="scpi-commands"
            />
        </>
    );
});

/** The line of the selection; nothing when it spans several. */
function lineOf({ value, selectionStart, selectionEnd }: HTMLTextAreaElement): string {
    const start = value.lastIndexOf('\n', selectionStart - 1) + 1;
    const end = value.indexOf('\n', selectionEnd);
    // With the caret at 0, the search above starts at -1, which counts as 0 and would find a line
    // break that opens the text; hence the case of its own. In "A\nB C" with the caret at 4, start
    // is 2, there is no later break, and the line is "B C".
    const line = value.slice(selectionStart === 0 ? 0 : start, end < 0 ? undefined : end);
    return line.includes('\n') ? '' : line;
}

/** In place of the selection, or on a line of its own. */
function insertCommand(field: HTMLTextAreaElement, command: string): void {
    // Taken before the insertion, which moves the selection.
    const { value, selectionStart: start, selectionEnd } = field;
    // Goes through the browser's editing, so that undo works and the field reports its input. It
    // acts on what has the focus, which is why focus comes first.
    const insert = (text: string) => document.execCommand('insertText', false, text);
    field.focus();
    if (start !== selectionEnd) {
        insert(command);
        // The command stays selected, so choosing another one replaces it.
        field.setSelectionRange(start, start + command.length);
    } else if (!value) insert(command);
    else if (start === value.length || value[start] === '\n') insert(`\n${command}`);
    else {
        // Inside a line the command goes above it: "AB" with the caret at 1 becomes the command, a
        // line break and "AB". At the end of a line it goes below instead.
        const lineStart = start === 0 ? 0 : value.lastIndexOf('\n', start - 1) + 1;
        field.setSelectionRange(lineStart, lineStart);
        insert(`${command}\n`);
        // Back before the new line break, so the caret stands on the command's line and not on the
        // old one.
        field.setSelectionRange(lineStart + command.length, lineStart + command.length);
    }
}
