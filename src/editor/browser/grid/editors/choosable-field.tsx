/*
 * Joins a text field with a button that opens a searchable list of names. Typed text and a chosen
 * name both go to the field's `onChange`, and choosing closes the list as well. The list is
 * mounted only while it is open, so its search text and its marked entry begin anew each time. It
 * is an observer that calls `getNames` whenever it renders, and so follows changes in the
 * observable data read there.
 */
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { List } from '../../../../ui/browser/list/list.tsx';
import { Dropdown } from '../../../../ui/browser/popover/dropdown.tsx';
import { InputField, type InputFieldProps } from '../../../../ui/browser/property/fields.tsx';
import { SearchInput } from '../../../../ui/browser/property/search-input.tsx';

export interface NameToChoose {
    name: string;
    /** What is shown and searched, where it isn't the name. */
    label?: string | undefined;
    /** Stands above the first of those that have the same one. */
    caption?: string | undefined;
}

interface Props extends InputFieldProps {
    onChange: (name: string) => void;
    /** Asked when the list opens. */
    getNames: () => readonly NameToChoose[];
    /**
     * Draws an entry from its name. Where it is absent, or gives null or undefined, the label is
     * shown as plain text.
     */
    renderName?: ((name: string) => ReactNode) | undefined;
    /** Buttons between the text and the one that opens the list. */
    children?: ReactNode;
}

/** Of the list, in pixels: it is as wide as its field, but some fields are narrower than their names. */
const NARROWEST = 212;

/** A name that can be typed, or chosen from a list that is searched. */
export function ChoosableField({ getNames, renderName, children, ...field }: Props) {
    const [isOpen, setOpen] = useState(false);
    // The list hangs from the whole group, buttons included, and takes its width from it.
    const group = useRef<HTMLSpanElement>(null);
    const choose = (name: string) => {
        setOpen(false);
        field.onChange(name);
    };
    return (
        <span ref={group} className="input-group">
            <InputField {...field} />
            {children}
            {!field.readOnly && (
                // The arrow keys offer the texts of a "datalist".
                <IconAction icon="material:expand_more" iconSize={16} title="Choose" tabIndex={field.list ? -1 : undefined} onClick={() => setOpen(!isOpen)} />
            )}
            {isOpen && (
                <Dropdown anchor={group} placement="below-start" label="Names" className="name-choice" onClose={() => setOpen(false)}>
                    <NameChoice value={field.value ?? ''} width={Math.max(group.current!.offsetWidth, NARROWEST)} getNames={getNames} renderName={renderName} onChoose={choose} />
                </Dropdown>
            )}
        </span>
    );
}

interface ChoiceProps extends Pick<Props, 'getNames' | 'renderName'> {
    /**
     * The entry that is marked when the list opens.
     */
    value: string;
    width: number;
    onChoose(name: string): void;
}

const NameChoice = observer(function NameChoice({ value, width, getNames, renderName, onChoose }: ChoiceProps) {
    const [searchText, setSearchText] = useState('');
    const wanted = searchText.trim().toLowerCase();
    // Looks in the label, or in the name where there is no label, without regard to case or outer
    // blanks: ' FO ' finds "Font". An empty search text is contained in each label and so keeps
    // the whole list.
    const found = getNames().filter(({ name, label = name }) => label.toLowerCase().includes(wanted));
    // The marked entry is kept by name and not by index, so it stays the same one while the search
    // shortens the list around it.
    const [chosen, setChosen] = useState(value);
    // A marked name that the search has filtered out gives -1, which becomes 0. The first hit is
    // then marked, and Enter takes it.
    const place = Math.max(0, found.findIndex(({ name }) => name === chosen));
    // Focus stays in the search input, which passes its keys here, so one can type and move
    // through the list without leaving it.
    const onKeyDown = (event: KeyboardEvent) => {
        const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
        // The step stops at both ends: with three entries and place 2, ArrowDown gives min(2, 3) =
        // 2. With nothing found the index becomes 0, there is no entry, and the marked name
        // becomes empty.
        if (step) setChosen(found[Math.max(0, Math.min(found.length - 1, place + step))]?.name ?? '');
        else if (event.key === 'Enter' && found[place]) onChoose(found[place].name);
        else return;
        // Reached only for a key that was used above. The others have returned and keep their
        // normal effect in the input.
        event.preventDefault();
    };
    // A caption becomes a node of its own before an entry whose caption differs from that of the
    // entry before it. This is worked out on what was found, so a caption without hits vanishes.
    // Its `isCaption` keeps a click on it from choosing anything.
    return (
        <>
            <SearchInput searchText={searchText} onChange={event => setSearchText(event.currentTarget.value)} onClear={() => setSearchText('')} onKeyDown={onKeyDown} />
            {found.length > 0 ? (
                <List
                    label="Names"
                    tabIndex={-1}
                    style={{ width }}
                    nodes={found.flatMap(({ name, label = name, caption }, index) => [
                        ...(caption && caption !== found[index - 1]?.caption ? [{ id: caption, label: caption, isCaption: true }] : []),
                        { id: name, label, selected: index === place, isCaption: false }
                    ])}
                    selectNode={({ id, isCaption }) => isCaption || onChoose(id)}
                    renderNode={({ id, label, isCaption }) => (isCaption ? <small>{label}</small> : (renderName?.(id) ?? <span className="row-text">{label}</span>))}
                />
            ) : (
                <p className="name-choice-none">{wanted ? 'Nothing found' : 'There is nothing to choose yet'}</p>
            )}
        </>
    );
});
