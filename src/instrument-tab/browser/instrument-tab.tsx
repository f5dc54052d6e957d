/*
 * Shows one instrument in a tab of the window, and tells the tab registry how to make such a tab
 * from an id. The tab holds the instrument and the editor that `getEditor` answers for it;
 * drawing, activation, the question before the app closes and the end are all passed on to that
 * editor. A MobX watch started in the constructor removes the tab once its instrument is gone and
 * nothing is unsaved, and `terminate` ends that watch.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import { findInstrumentByUuid, getDistinctName, instruments, instrumentsReady } from '../../instrument/browser/instruments.ts';
import { openEditor } from '../../instrument/browser/open-editor.ts';
import { INSTRUMENT_ICON } from '../../instrument/browser/page/instrument-card.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { ClosableTab } from '../../ui/browser/tabs/base-tab.ts';
import { registerTabKind } from '../../ui/browser/tabs/tab-registry.ts';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { getEditor, type InstrumentAppStore } from './instrument-app-store.ts';
import { ConnectionMark } from './layout/connection-mark.tsx';
import { InstrumentView } from './layout/instrument-view.tsx';

/** An instrument in a tab of its own, for as long as it isn't deleted. What isn't saved keeps the tab. */
export class InstrumentTab extends ClosableTab {
    readonly editor: InstrumentAppStore;
    readonly #instrument: InstrumentObject;
    readonly #stopWatching: () => void;

    constructor(instrument: InstrumentObject) {
        super();
        this.#instrument = instrument;
        this.editor = getEditor(instrument);
        this.editor.onCreate();
        // `when` runs its effect at most once, as soon as both conditions hold. An instrument
        // deleted with unsaved changes keeps its tab until `modified` turns false, and then the
        // tab goes by itself.
        this.#stopWatching = when(
            () => !instruments.has(instrument.id) && !this.modified,
            () => getTabs().removeTab(this)
        );
    }

    get id(): string {
        return this.#instrument.id;
    }

    get recordUuid(): string {
        return this.#instrument.uuid;
    }

    get title() {
        return <TabTitle instrument={this.#instrument} />;
    }

    override get titleStr(): string {
        return getDistinctName(this.#instrument);
    }

    override get icon() {
        return <Icon icon={this.#instrument.image ?? INSTRUMENT_ICON} size={20} />;
    }

    get modified(): boolean {
        return this.editor.undoManager.modified;
    }

    render() {
        return <InstrumentView appStore={this.editor} isActive={this.active} />;
    }

    openInWindow(): void {
        void tellFailure(() => openEditor(this.#instrument, 'window'));
    }

    beforeAppClose(): Promise<boolean> {
        // The user sees what the question is about.
        if (this.modified || this.editor.runningShortcut) this.makeActive();
        return this.editor.onBeforeAppClose();
    }

    terminate(): void {
        // The watch ends first, so a `modified` that turns false while the editor shuts down can't
        // remove a tab that is already ending.
        this.#stopWatching();
        this.active = false;
        this.editor.onTerminate();
    }

    protected override activate(): () => void {
        return this.editor.onActivate();
    }
}

const TabTitle = observer(function TabTitle({ instrument }: { instrument: InstrumentObject }) {
    const name = getDistinctName(instrument);
    return (
        <span className="tab-title" title={name}>
            <ConnectionMark instrument={instrument} />
            {name}
        </span>
    );
});

registerTabKind({
    create: id => {
        // The id is tried as a key of `instruments` first and as a uuid second, so either finds
        // the instrument. When neither does, the answer is undefined and no tab is constructed.
        const instrument = instruments.get(id) ?? findInstrumentByUuid(id);
        return instrument && new InstrumentTab(instrument);
    },
    ready: instrumentsReady
});
