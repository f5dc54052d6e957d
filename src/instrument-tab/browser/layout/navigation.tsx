/*
 * Draws a button for each page of an instrument that isn't marked as hidden, and reports a press
 * through `onChoose`. It keeps no selection itself: the marked button follows from `selected`,
 * which the caller passes in.
 */
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import type { InstrumentPage } from '../navigation/pages.ts';

interface NavigationProps {
    /**
     * May contain pages whose `position` is 'hidden'. They get no button, but the view that draws
     * the bodies receives the same array, so such a page can still be shown when it is selected in
     * another way.
     */
    items: readonly InstrumentPage[];
    selected: InstrumentPage | undefined;
    onChoose: (item: InstrumentPage) => void;
}

/** The menu of an instrument's pages. */
export function Navigation({ items, selected, onChoose }: NavigationProps) {
    return (
        <nav className="instrument-navigation" aria-label="Pages of the instrument">
            {items
                .filter(({ position }) => position !== 'hidden')
                .map(item => (
                    <button
                        key={item.id}
                        type="button"
                        title={item.title}
                        aria-current={item.id === selected?.id ? 'page' : undefined}
                        onClick={() => onChoose(item)}
                    >
                        <Icon icon={item.icon} size={22} attention={item.attention} />
                        <span>{item.title}</span>
                    </button>
                ))}
        </nav>
    );
}
