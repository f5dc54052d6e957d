/*
 * Shows the code editor in the situations it has to cope with, as gallery states that the browser
 * tests also drive. Each sample that can be edited at length keeps the text in React state: a
 * change goes out through onChange, into the state, and comes back as value. Operated adds buttons
 * that reach the editor through its handle, and Late delays the way back. The tests find the
 * samples by label, button text and element id, so renaming one of these breaks them.
 */
import { useRef, useState } from 'react';
import { Button } from '../action/button.tsx';
import { Dialog } from '../dialog/dialog.tsx';
import { showDialog } from '../dialog/show-dialog.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { TextInputProperty } from '../property/input-property.tsx';
import { PropertyList } from '../property/property-list.tsx';
import { CodeEditor, type CodeEditorHandle, type CodeEditorMode, type CodeEditorProps } from './code-editor.tsx';
import { CodeEditorProperty } from './code-editor-property.tsx';

/**
 * The Record type makes a new mode fail to compile until it has a sample here, and "Every mode"
 * then shows it by itself. The JSON sample has plain \n line ends, ends in "}" and contains no
 * "x"; tests rely on all three.
 */
const TEXTS: Record<CodeEditorMode, string> = {
    text: 'Warm up for half an hour before the first measurement, and keep the cover closed. The display says "Ready" then.',
    scpi: '*IDN?\nSOUR1:VOLT 2.5 V; OUTP ON, (@1)\nreading = MEAS:VOLT? "CH1"\nDISP:TEXT {message}',
    json: '{\n    "name": "Bench supply",\n    "channels": [1, 2],\n    "on": true\n}',
    javascript: '// Ramps the output up.\nfor (let level = 0; level < 5; level++) {\n    await connection.command(`VOLT ${level}`);\n}',
    python: 'def ramp(levels):\n    """Sets each level."""\n    return [set_voltage(level) for level in levels]',
    c_cpp: '#include <stdint.h>\n\nstatic int32_t gain = 42;   // raw value\nvoid tick(void) { gain += 1; }',
    css: '.reading {\n    color: #1f5fd0;\n    margin: 0 auto;\n}'
};

/**
 * The given properties are spread last, so they win over the defaults: label="read-only" replaces
 * the mode as label.
 */
const Code = ({ mode, ...props }: Pick<CodeEditorProps, 'mode'> & Partial<CodeEditorProps>) => {
    // Read at the first render only; a later change of mode would keep the old text.
    const [value, setValue] = useState(TEXTS[mode]);
    return (
        <div style={{ width: 500, border: '1px solid var(--border)' }}>
            <CodeEditor value={value} onChange={setValue} mode={mode} minLines={4} maxLines={8} label={mode} {...props} />
        </div>
    );
};

/**
 * The output shows the text as JSON, so that line ends stay visible as \r\n or \n. The given line
 * number makes the editor take the focus once it is created.
 */
function Operated() {
    // Set on mounting, before a button can be clicked. Until the editor itself is loaded, calls
    // through it do nothing.
    const editor = useRef<CodeEditorHandle>(null);
    const [value, setValue] = useState(TEXTS.json);
    return (
        <>
            <div className="gallery-row">
                <Button onClick={() => editor.current!.insertText('[]')}>Insert</Button>
                <Button onClick={() => editor.current!.undo()}>Undo</Button>
                <Button onClick={() => editor.current!.openSearchbox()}>Find</Button>
                <Button onClick={() => setValue('{}\r\n[1]\r\n')}>Replace from outside</Button>
            </div>
            <div style={{ width: 500, height: 200, border: '1px solid var(--border)' }}>
                <CodeEditor ref={editor} value={value} onChange={setValue} mode="json" label="operated" lineNumber={2} columnNumber={5} />
            </div>
            <output>{JSON.stringify(value)}</output>
        </>
    );
}

/** Its owner answers late, as one does that stores the text elsewhere. */
function Late() {
    const [value, setValue] = useState('');
    // With keys at 0, 15 and 30 ms, the answer to the first one arrives at 40 ms, when the editor
    // already holds three characters. It must not be taken for a new text.
    return (
        <div style={{ width: 500, height: 80, border: '1px solid var(--border)' }}>
            <CodeEditor value={value} onChange={text => setTimeout(() => setValue(text), 40)} mode="javascript" label="late" />
            <small id="late-value">{value}</small>
        </div>
    );
}

/**
 * Neither a field nor read-only, so the editor handles Escape before the dialog does.
 */
const CodeDialog = () => (
    <Dialog title="Script" onOk={() => true}>
        <Code mode="javascript" label="script" />
    </Dialog>
);

// Tests look up text boxes across the whole section, and a name matches as a part, ignoring case.
// A new label that contains an existing one can make such a lookup ambiguous.
addToGallery({
    title: 'Code editors',
    states: {
        'Every mode': () => (
            <div style={{ display: 'grid', gridTemplateColumns: 'auto auto', gap: 'var(--space-3)', justifyContent: 'start' }}>
                {(Object.keys(TEXTS) as CodeEditorMode[]).map(mode => (
                    <Code key={mode} mode={mode} />
                ))}
            </div>
        ),
        'Read-only': () => <Code mode="python" readOnly label="read-only" />,
        'Operated by its owner': Operated,
        'Of an owner that answers late': Late,
        'In a property list': () => (
            <PropertyList>
                <TextInputProperty name="Name" value="Ramp" />
                <CodeEditorProperty name="Action code" mode="scpi" value={TEXTS.scpi} onChange={() => {}} height={90} errors={['Please fill out this field.']} />
                <TextInputProperty name="Group" value="Measure" />
            </PropertyList>
        ),
        'In a dialog': () => <Opener text="Edit" onClick={() => showDialog(<CodeDialog />)} />
    }
});
