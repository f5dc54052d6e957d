import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { PROJECT_EDITOR_SCRAPBOOK } from '../../../../ui/browser/icon/named-icons.tsx';

/** Where users keep parts of projects for other projects. */
export interface ScrapbookManager {
    /** Observed. */
    readonly isVisible: boolean;
    /** The user works there: what the menu does with selected things isn't meant for the project. */
    readonly isFocused: boolean;
    /** Shows it, or hides it again. */
    toggle(): void;
}

const manager = observable.box<ScrapbookManager | undefined>(undefined, { deep: false });

/** Called by the scrapbook's module while it loads: its button appears with it. */
export const provideScrapbookManager = (provided: ScrapbookManager): void => manager.set(provided);

export const isScrapbookFocused = (): boolean => manager.get()?.isFocused ?? false;

export const ScrapbookButton = observer(function ScrapbookButton() {
    const scrapbook = manager.get();
    return scrapbook && <IconAction icon={PROJECT_EDITOR_SCRAPBOOK} iconSize={18} title="Scrapbook" selected={scrapbook.isVisible} onClick={() => scrapbook.toggle()} />;
});
