import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useEditorSession } from '../session/editor-session.ts';
import './sub-navigation.css';

interface Item {
    name: string;
    /** Shown beside the name, unless it is 0. */
    numItems?: number;
    render(): ReactNode;
}

/** Parts of one panel, of which the user sees one. The choice is kept by the id, also while its part isn't offered. */
export const SubNavigation = observer(function SubNavigation({ id, label, items }: { id: string; label: string; items: readonly [Item, ...Item[]] }) {
    const { subnavigationSelectedItems } = useEditorSession().navigationStore;
    const chosen = items.find(({ name }) => name === subnavigationSelectedItems.get(id)) ?? items[0];
    return (
        <div className="sub-navigation">
            <div role="tablist" aria-label={label} onContextMenu={event => event.preventDefault()}>
                {items.map(({ name, numItems }) => (
                    <button key={name} type="button" role="tab" aria-selected={name === chosen.name} onClick={() => runInAction(() => subnavigationSelectedItems.set(id, name))}>
                        {name}
                        {numItems ? <span className="sub-navigation-count">{numItems}</span> : null}
                    </button>
                ))}
            </div>
            {chosen.render()}
        </div>
    );
});
