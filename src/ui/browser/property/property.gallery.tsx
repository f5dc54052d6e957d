/*
 * Shows the property rows, search inputs and loose check controls with working state, grouped as
 * one gallery entry. Each demo component owns its values in `useState` and hands them down with
 * their setters, so an edit travels through `onChange` and comes back as the new value. One demo
 * also prints what its rows have reported, which makes the order of values and focus notices
 * visible.
 */
import { useState } from 'react';
import { IconAction } from '../action/actions.tsx';
import { addToGallery } from '../gallery/gallery.ts';
import { Checkbox, Radio } from './check-controls.tsx';
import { BooleanProperty, ButtonProperty, SelectFromListProperty, SelectProperty } from './choice-properties.tsx';
import { ColorInputProperty, NumberInputProperty, PasswordInputProperty, RangeProperty, TextInputProperty } from './input-property.tsx';
import { FileInputProperty } from '../file-dialog/file-property.tsx';
import { KeybindingProperty } from './keybinding-property.tsx';
import { PropertyList } from './property-list.tsx';
import { SearchInput } from './search-input.tsx';
import { StaticProperty } from './static-property.tsx';

/**
 * The id equals the label, so the state of the list below can start with a readable "Sine".
 */
const NODES = ['Ramp', 'Sine', 'Staircase'].map(label => ({ id: label, label }));

/**
 * One row of each kind. Rows without `onChange` show a fixed state, such as the port with its
 * error message. The keybinding test finds its field by the label "Keybinding", so that name must
 * stay in step with it.
 */
function Rows() {
    const [text, setText] = useState('192.168.1.20');
    // A string although it stands for a number, because these rows take and report text.
    const [range, setRange] = useState('40');
    const [color, setColor] = useState('#2e7d32');
    // Matches the `value` of an option, not its text: "b" selects the second port.
    const [choice, setChoice] = useState('b');
    // Shared by both Boolean rows, so switching one moves the other as well.
    const [on, setOn] = useState(true);
    const [keys, setKeys] = useState('ctrl+shift+a');
    const [file, setFile] = useState('/home/notes.txt');
    // Holds the id of the chosen node. The `selected` flags are worked out from it at each render,
    // so just one node carries the flag.
    const [node, setNode] = useState('Sine');
    return (
        <div style={{ width: 480 }}>
            <PropertyList>
                <TextInputProperty name="Address" value={text} onChange={setText} suggestions={['localhost', '192.168.1.20']} />
                <TextInputProperty name="Port" value="99999" errors={['Please enter value between 1 and 65535.']} />
                <PasswordInputProperty name="Password" value="secret" />
                <NumberInputProperty name="Retries" value="3" min={0} formText="How often a lost connection is opened again." />
                <RangeProperty name="Brightness" value={range} onChange={setRange} min={0} max={100} />
                <ColorInputProperty name="Colour" value={color} onChange={setColor} />
                <SelectProperty name="Serial port" value={choice} onChange={setChoice} inputGroupButton={<IconAction icon="material:refresh" iconSize={18} title="Refresh" />}>
                    <option value="a">/dev/ttyACM0</option>
                    <option value="b">/dev/ttyUSB1</option>
                </SelectProperty>
                <BooleanProperty name="Connect at start" value={on} onChange={setOn} />
                <BooleanProperty name="Keep a log" value={on} onChange={setOn} checkboxStyleSwitch />
                <KeybindingProperty name="Keybinding" value={keys} onChange={setKeys} />
                <FileInputProperty name="Definition" value={file} onChange={setFile} />
                <StaticProperty name="Identification" value="Example Instruments,PS-3005,SN00012345,1.0.7, a text that is far too long for one line" />
                <SelectFromListProperty nodes={NODES.map(each => ({ ...each, selected: each.id === node }))} renderNode={each => each.label} onChange={each => setNode(each.id)} />
                <ButtonProperty name="Restore defaults" />
            </PropertyList>
        </div>
    );
}

/**
 * One input starts empty and one filled, so both looks are visible at once. Clearing is reported
 * apart from typing, and here it sets the empty text.
 */
function Search() {
    const [text, setText] = useState('');
    const [other, setOther] = useState('volt');
    return (
        <div style={{ display: 'flex', gap: 16, width: 480 }}>
            <SearchInput searchText={text} onChange={event => setText(event.target.value)} onClear={() => setText('')} />
            <SearchInput searchText={other} onChange={event => setOther(event.target.value)} onClear={() => setOther('')} />
        </div>
    );
}

function Loose() {
    // One flag drives all three controls: true checks the box and the first radio button, false
    // clears the box and checks the second.
    const [checked, setChecked] = useState(true);
    return (
        <div className="gallery-row">
            <Checkbox checked={checked} onChange={setChecked}>
                Show hidden
            </Checkbox>
            <Radio name="gallery-radio" checked={checked} onChange={() => setChecked(true)}>
                First
            </Radio>
            <Radio name="gallery-radio" checked={!checked} onChange={() => setChecked(false)}>
                Second
            </Radio>
        </div>
    );
}

/** What the rows report: values, and when the focus comes and goes. */
function Reports() {
    // Keyed by the row's name. `Level` starts at "2", so the `Unit` row, which depends on it, is
    // there at first.
    const [values, setValues] = useState<Record<string, string>>({ Level: '2', Unit: 'V' });
    // Grows by one entry for each notice and is never cut, so a notice sent twice would show up in
    // the output.
    const [notices, setNotices] = useState<string[]>([]);
    // The only value kept as a number. A reported "2.50" is stored as 2.5 and goes back to the row
    // as "2.5".
    const [gain, setGain] = useState(1);
    // Builds the props of a row from its name, which is also the key in `values` and the word in
    // the notices.
    const row = (name: string) => ({
        name,
        value: values[name],
        // The updater form works on the latest state, so several reports before the next render
        // don't overwrite each other.
        onChange: (value: string) => setValues(values => ({ ...values, [name]: value })),
        onFocus: () => setNotices(notices => [...notices, `${name} +`]),
        // Also runs when a row is removed while it has the focus, since the row's focus notice
        // reports that on unmounting.
        onBlur: () => setNotices(notices => [...notices, `${name} -`])
    });
    // The `Unit` row goes away when `Level` is exactly the text "5"; "5.0" would keep it. Its
    // value stays in `values` meanwhile and is there again when the row returns.
    return (
        <div style={{ width: 320 }}>
            <PropertyList>
                <NumberInputProperty {...row('Level')} min={0} max={5} step={0.1} />
                {/* Kept as a number; what is none changes nothing. */}
                <NumberInputProperty name="Gain" value={String(gain)} onChange={text => text && setGain(Number(text))} />
                {values.Level !== '5' && <TextInputProperty {...row('Unit')} suggestions={['V', 'mV']} />}
            </PropertyList>
            <output>{JSON.stringify({ ...values, Gain: gain, notices: notices.join(', ') })}</output>
        </div>
    );
}

// Each state returns an element instead of calling the component, so the hooks belong to the demo
// itself and its values last as long as it is mounted.
addToGallery({
    title: 'Properties',
    states: {
        'What rows report': () => <Reports />,
        'Property rows': () => <Rows />,
        'Search inputs': () => <Search />,
        'Check box and radio buttons': () => <Loose />
    }
});
