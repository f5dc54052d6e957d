/*
 * Draws a search field whose text belongs to the owner, with a button to clear it that exists only
 * while there is text.
 */
import { type ChangeEvent, type KeyboardEvent, useRef } from 'react';
import { IconAction } from '../action/actions.tsx';
import './property.css';

/** The magnifying glass of the icon font. */
const SEARCH_GLYPH = '\ue8b6';

export interface SearchInputProps {
    searchText: string;
    onChange: (event: ChangeEvent<HTMLInputElement>) => void;
    onKeyDown?: ((event: KeyboardEvent<HTMLInputElement>) => void) | undefined;
    /**
     * Has to empty searchText; the field doesn't change its text by itself.
     */
    onClear: () => void;
}

export function SearchInput({ searchText, onChange, onKeyDown, onClear }: SearchInputProps) {
    const field = useRef<HTMLInputElement>(null);
    // Clearing removes the clicked button, and the focus would be lost with it, so it goes back to
    // the field.
    const clear = () => {
        onClear();
        // The button goes with the text.
        field.current?.focus();
    };
    return (
        <div className="search-input">
            <input ref={field} type="text" aria-label="Search" placeholder={SEARCH_GLYPH} value={searchText} onChange={onChange} onKeyDown={onKeyDown} />
            {searchText && <IconAction icon="material:close" iconSize={16} title="Clear Search" onClick={clear} />}
        </div>
    );
}
