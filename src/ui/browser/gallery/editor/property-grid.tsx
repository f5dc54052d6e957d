/*
 * Draws a property grid from a constant description of groups and rows, narrowed by a search.
 * PropertyGrid holds the search text and hands it in lower case to drawGroup, which skips groups
 * without a match and calls itself for nested ones. GridRow picks the control for a row's kind and
 * keeps the edited value in its own state, so GROUPS is never written to. A row that the search
 * hides is unmounted, and starts again from its description when it returns.
 */
import { type ReactNode, useState } from 'react';
import { IconAction } from '../../action/actions.tsx';
import { Checkbox } from '../../property/check-controls.tsx';
import { BooleanProperty, SelectProperty } from '../../property/choice-properties.tsx';
import { ColorInputProperty, MultilineTextProperty, NumberInputProperty, RangeProperty, TextInputProperty } from '../../property/input-property.tsx';
import { PropertyForm, PropertySection } from '../../property/property-form.tsx';
import { LabelledRow, PropertyList } from '../../property/property-list.tsx';
import { SearchInput } from '../../property/search-input.tsx';
import { StaticProperty } from '../../property/static-property.tsx';
import { KeybindingProperty } from '../../property/keybinding-property.tsx';

interface Row {
    name: string;
    /**
     * Without a kind, a row is a text field.
     */
    kind?: 'text' | 'code' | 'number' | 'range' | 'color' | 'choice' | 'flag' | 'switch' | 'keys' | 'static';
    /**
     * Text for each kind, so that one state in GridRow serves all controls. For a flag or a
     * switch, any text that isn't empty means on.
     */
    value?: string;
    state?: 'readOnly' | 'disabled' | 'mixed';
    error?: string;
    help?: string;
    placeholder?: string;
}

interface Group {
    title: string;
    rows: Row[];
    groups?: Group[];
}

/**
 * Values go up in threes: three rows get 0, 3 and 6. Made as flags, all of them start checked,
 * because even the text 0 isn't empty.
 */
const numbered = (name: string, count: number, kind: Row['kind']): Row[] =>
    Array.from({ length: count }, (_, index) => ({ name: `${name} ${index + 1}`, kind, value: String(index * 3) }));

/**
 * Titles must differ among sibling groups, and names among the rows of a group, since they serve
 * as React keys.
 */
const GROUPS: Group[] = [
    {
        title: 'General',
        rows: [
            { name: 'Name', value: 'output_button', placeholder: 'None' },
            { name: 'Description', value: '', placeholder: 'What the next person should know' },
            { name: 'Identification', kind: 'static', value: '7c0e2f11-84ab-4c7e-9a55-0d6c0f5b3f7e' },
            { name: 'Hide "Widget is outside of its parent" warning', kind: 'flag', value: '1' }
        ]
    },
    {
        title: 'Position and size',
        rows: [
            { name: 'Left', kind: 'number', value: '320' },
            { name: 'Top', kind: 'number', value: '344', state: 'mixed' },
            { name: 'Width', kind: 'number', value: '96' },
            { name: 'Height', kind: 'number', value: '40', state: 'disabled' }
        ]
    },
    {
        title: 'Specific',
        rows: [
            { name: 'Label', kind: 'code', value: '"Output on"' },
            { name: 'Enabled', kind: 'code', value: 'set_voltage > 0 && armd', error: "Identifier 'armd' is neither input or local or global variable" },
            { name: 'Visible', kind: 'code', value: 'mode == Mode.Advanced &&\nchannels[selected].isOn' },
            { name: 'Shortcut', kind: 'keys', value: 'ctrl+shift+o' },
            { name: 'Repeat', kind: 'switch', value: '1' },
            { name: 'Locked by its user widget', value: 'Inherited text', state: 'readOnly' },
            { name: 'Locked choice', kind: 'choice', value: 'Center', state: 'readOnly' },
            { name: 'Locked flag', kind: 'flag', value: '1', state: 'readOnly' }
        ]
    },
    {
        title: 'Style',
        rows: [
            { name: 'Use style', kind: 'choice', value: 'Center' },
            { name: 'Align horizontal', kind: 'choice', state: 'mixed' },
            { name: 'Color', kind: 'color', value: '#ffffff' },
            { name: 'Background color', kind: 'color', value: '#1d7a46' },
            { name: 'Border color', kind: 'color', state: 'mixed' },
            { name: 'Opacity', kind: 'range', value: '80', help: 'Of the widget with all that it holds.' },
            { name: 'Blink', kind: 'flag', state: 'mixed' }
        ],
        groups: [
            { title: 'Font', rows: [{ name: 'Font family', value: 'Inter' }, { name: 'Size', kind: 'number', value: '14' }], groups: [{ title: 'Fallback', rows: numbered('Font', 3, 'text') }] },
            { title: 'Shadow', rows: numbered('Shadow', 6, 'number') }
        ]
    },
    { title: 'Flow', rows: numbered('Catch error in output', 25, 'flag') }
];

/**
 * The kinds whose controls take the same props, with text going in and coming out. The others are
 * missing here, so GridRow has to return for them before it looks a kind up.
 */
const COMPONENTS = { text: TextInputProperty, code: MultilineTextProperty, number: NumberInputProperty, range: RangeProperty, color: ColorInputProperty, keys: KeybindingProperty };

function GridRow({ row }: { row: Row }) {
    const { name, kind = 'text', state, error, help, placeholder } = row;
    const [value, setValue] = useState(row.value ?? '');
    // Mixed stands for several objects with differing values. The first edit gives them one value,
    // so change clears it, and nothing sets it again while the row is mounted.
    const [mixed, setMixed] = useState(state === 'mixed');
    const common = { name, readOnly: state === 'readOnly', disabled: state === 'disabled', mixed, errors: error ? [error] : undefined, formText: help };
    const change = (text: string) => {
        setValue(text);
        setMixed(false);
    };
    if (kind === 'static') return <StaticProperty name={name} value={value} />;
    // The checkbox carries its own label, so the row around it is given none.
    if (kind === 'flag')
        return (
            <LabelledRow>
                <Checkbox {...common} checked={value !== ''} title={name} onChange={on => change(on ? '1' : '')}>
                    {name}
                </Checkbox>
            </LabelledRow>
        );
    if (kind === 'switch') return <BooleanProperty {...common} checkboxStyleSwitch value={value !== ''} onChange={on => change(on ? '1' : '')} />;
    // The options have no value attribute, so their text is their value and has to match the row's
    // value exactly, as Center does.
    if (kind === 'choice')
        return (
            <SelectProperty {...common} value={value} onChange={change}>
                {['Left', 'Center', 'Right'].map(each => (
                    <option key={each}>{each}</option>
                ))}
            </SelectProperty>
        );
    // Static, flag, switch and choice have returned by now, which also lets TypeScript accept the
    // remaining kinds as keys.
    const Component = COMPONENTS[kind];
    const button = kind === 'code' && <IconAction icon="material:more_horiz" iconSize={16} title="Select" />;
    return <Component {...common} value={value} onChange={change} placeholder={placeholder} code={kind === 'code'} inputGroupButton={button} />;
}

/**
 * Expects the text in lower case, as only the names are converted here. Titles aren't searched,
 * but a match deep down keeps all groups above it: "font 2" is found in Fallback, so Style and
 * Font are drawn too, with none of their own rows. An empty text is part of every name and so
 * shows everything.
 */
const matches = (group: Group, text: string): boolean =>
    group.rows.some(row => row.name.toLowerCase().includes(text)) || (group.groups ?? []).some(each => matches(each, text));

/**
 * The path collects the titles of the groups above, which gives each section an id of its own even
 * where a title occurs again in another branch. The innermost font group gets
 * gallery/Style/Font/Fallback. A group without a match yields false, which React doesn't draw.
 */
const drawGroup = (group: Group, text: string, path: string): ReactNode =>
    matches(group, text) && (
        <PropertySection key={group.title} title={group.title} id={`gallery${path}/${group.title}`}>
            <PropertyList>
                {group.rows.filter(row => row.name.toLowerCase().includes(text)).map(row => <GridRow key={row.name} row={row} />)}
            </PropertyList>
            {group.groups?.map(each => drawGroup(each, text, `${path}/${group.title}`))}
        </PropertySection>
    );

/** 60 rows of every kind and state, in nested sections, with a search. */
export function PropertyGrid() {
    // Kept as typed, so that the search field shows the user's own capitals; the lower case is
    // made only for the comparison.
    const [text, setText] = useState('');
    return (
        <PropertyForm dense>
            <div style={{ padding: '3px 6px' }}>
                <SearchInput searchText={text} onChange={event => setText(event.target.value)} onClear={() => setText('')} />
            </div>
            {GROUPS.map(group => drawGroup(group, text.toLowerCase(), ''))}
        </PropertyForm>
    );
}
