/*
 * Draws a searchable list of the widgets or actions a project can place, split into groups. The
 * caller owns the search text: typing sends it out through onSearch, it comes back as searchText,
 * and the groups are worked out again from it. Props that the list doesn't take by name travel in
 * one bundle through the groups to the buttons. Whether onDragStart is given decides both if
 * entries can be dragged and which one is highlighted: the caller's selection, or the entry that
 * Enter would choose.
 */
import { observer } from 'mobx-react-lite';
import type { DragEvent, KeyboardEvent } from 'react';
import { ActionComponent } from '../../../../pages/common/components/action-component.ts';
import {
    getAllComponentClasses,
    getComponentGroupDisplayName,
    getComponentVisualData,
    getGroups,
    type PaletteEntry
} from '../../../../pages/common/palette/component-palette.ts';
import { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { QelObjectClass } from '../../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { type EmptyStateProps, nothingCalled, showEmpty } from '../../../../ui/browser/empty-state/empty-state.tsx';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { useDrawnCount } from '../../../../ui/browser/list/use-drawn-count.ts';
import { SearchInput } from '../../../../ui/browser/property/search-input.tsx';
import './palette-list.css';

export type PaletteKind = 'widgets' | 'actions';

interface Props {
    projectStore: ProjectStore;
    type: PaletteKind;
    /**
     * Held as typed, spaces included; it is trimmed where it is used for finding, so a text of
     * blanks counts as no search.
     */
    searchText: string;
    onSearch(text: string): void;
    /** Searches those of the other kind, where they can be reached. */
    onSearchOthers?: (() => void) | undefined;
    /** What to do now. */
    hint?: string | undefined;
    /** The entry that is highlighted; where entries can't be dragged, that is the one which Enter chooses. */
    selected?: PaletteEntry | undefined;
    /**
     * Called by a click on an entry and also by Enter in the search field.
     */
    onSelect(entry: PaletteEntry): void;
    /** Without these entries can't be dragged. */
    onDragStart?: (event: DragEvent, entry: PaletteEntry) => void;
    onDragEnd?: () => void;
}

/** Everything of one kind that can be placed in the project, by groups. */
export const PaletteList = observer(function PaletteList({ projectStore, type, searchText, onSearch, onSearchOthers, hint, ...item }: Props) {
    // Takes the kind as a parameter that hides the outer one, so the same search can also be run
    // for the other kind.
    const find = (type: PaletteKind) => {
        const baseClass = (type === 'widgets' ? Widget : ActionComponent) as unknown as QelObjectClass;
        return getGroups(getAllComponentClasses(projectStore, baseClass), projectStore, searchText.trim());
    };
    const groups = find(type);
    // Sorts by group key, not by the name shown. Keys of a map are unique, so the comparison needs
    // no case for equal ones.
    const keys = [...groups.keys()].sort((a, b) => (a < b ? -1 : 1));
    // Looks through the entries in the order they are drawn, so the last resort is the first entry
    // on screen. Without a search there is no nearest entry, and Enter is left alone.
    const nearest = searchText.trim() ? findNearest(keys.flatMap(key => groups.get(key)!), searchText.trim(), projectStore) : undefined;
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key !== 'Enter' || !nearest) return;
        event.preventDefault();
        item.onSelect(nearest);
    };
    // Called when a search has found nothing. The other kind is searched only if the caller can
    // switch to it; a find there puts its button before those that nothingCalled gives. With
    // nothing among the widgets but two groups among the actions, "Look in Actions" comes first.
    const describeNothing = (): EmptyStateProps => {
        const nothing = nothingCalled(searchText, () => onSearch(''));
        const isAmongOthers = onSearchOthers && find(type === 'widgets' ? 'actions' : 'widgets').size > 0;
        return isAmongOthers ? { ...nothing, buttons: [{ text: type === 'widgets' ? 'Look in Actions' : 'Look in Widgets', onClick: onSearchOthers }, ...nothing.buttons!] } : nothing;
    };
    return (
        <div className="palette">
            <div className="palette-search">
                <SearchInput searchText={searchText} onChange={event => onSearch(event.currentTarget.value)} onKeyDown={onKeyDown} onClear={() => onSearch('')} />
                {hint && <p className="palette-hint">{hint}</p>}
            </div>
            <div className="palette-groups">
                {keys.map(key => (
                    <PaletteGroup key={key} name={getComponentGroupDisplayName(key)} entries={groups.get(key)!} projectStore={projectStore} {...item} selected={item.onDragStart ? item.selected : nearest} />
                ))}
                {!keys.length && searchText.trim() && showEmpty(describeNothing())}
            </div>
        </div>
    );
});

/** What Enter chooses: the entry that is called so, else one that begins so, else the first. */
function findNearest(entries: readonly PaletteEntry[], searchText: string, projectStore: ProjectStore): PaletteEntry | undefined {
    // Both sides are compared in lower case; the caller has already trimmed the text.
    const searched = searchText.toLowerCase();
    const labelOf = (entry: PaletteEntry) => getComponentVisualData(entry, projectStore).label.toLowerCase();
    // Three passes, so a better match wins over an earlier place. With "Button Matrix" listed
    // before "Button", the text "button" finds "Button", while "butt" finds "Button Matrix". An
    // empty list gives undefined.
    return entries.find(entry => labelOf(entry) === searched) ?? entries.find(entry => labelOf(entry).startsWith(searched)) ?? entries[0];
}

/**
 * What passes unchanged from the list through a group to its items.
 */
type Choice = Pick<Props, 'projectStore' | 'selected' | 'onSelect' | 'onDragStart' | 'onDragEnd'>;

/** A project may have a thousand actions of its own: those come in pieces. */
function PaletteGroup({ name, entries, ...choice }: Choice & { name: string; entries: readonly PaletteEntry[] }) {
    // Limits only what is drawn. The nearest entry was found in the whole list before, so Enter
    // can choose one that has no button yet.
    const drawn = useDrawnCount(entries.length);
    return (
        <section className="qel-component-palette-group" aria-label={name}>
            <h3 className="qel-component-palette-header">{name}</h3>
            <div className="qel-component-palette-body">
                {entries.slice(0, drawn).map(entry => (
                    <PaletteItem key={entry.id} entry={entry} {...choice} />
                ))}
            </div>
        </section>
    );
}

const PaletteItem = observer(function PaletteItem({ entry, projectStore, selected, onSelect, onDragStart, onDragEnd }: Choice & { entry: PaletteEntry }) {
    const { icon, label, titleStyle } = getComponentVisualData(entry, projectStore);
    // Compared by id, so the highlight holds even when a new search yields other objects for the
    // same entries.
    const isSelected = entry.id === selected?.id;
    return (
        <button
            type="button"
            className={classNames('qel-component-palette-item', isSelected && 'selected', !onDragStart && 'no-drag')}
            aria-pressed={onDragStart && isSelected}
            title={label}
            draggable={onDragStart !== undefined}
            onClick={() => onSelect(entry)}
            onDragStart={event => onDragStart?.(event, entry)}
            onDragEnd={onDragEnd}
        >
            <span className="palette-icon" style={titleStyle}>
                {icon && <Icon icon={icon} size={16} />}
            </span>
            <span className="palette-label">{label}</span>
        </button>
    );
});
