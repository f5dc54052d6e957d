/*
 * Shows a dialog in which found changes can be ticked, section by section, and then applied. The
 * caller supplies find and apply; the dialog calls find once when it appears, keeps the ticked
 * entries of all sections in one observable set, and passes them to apply grouped by section id.
 * The set lives above the tabs, so ticks survive a switch between sections.
 */
import { observable, runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { messageOf } from '../../../base/common/error-message.ts';
import { CountBadge } from '../../../ui/browser/badge/badge.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { CheckField } from '../../../ui/browser/property/check-controls.tsx';
import { Table } from '../../../ui/browser/table/table.tsx';
import { TabsView } from '../../../ui/browser/tab-row/tabs-view.tsx';
import './changes-dialog.css';

/** One kind of changes. */
export interface ChangesSection<Entry = unknown> {
    id: string;
    /** Of its tab. */
    title: string;
    /** The captions of the columns. */
    columns: readonly string[];
    /**
     * Entries are told apart by identity, so the same objects have to be kept from find through to
     * apply.
     */
    entries: readonly Entry[];
    /** What the columns show of an entry. */
    describe(entry: Entry): readonly string[];
}

interface ChangesDialogOptions {
    title: string;
    /** Fails with a reason for the user. */
    find(): Promise<ChangesSection<any>[]>;
    /** Gets the chosen entries of each section that has any, by its id. */
    apply(chosen: Record<string, any[]>): void | Promise<void>;
}

/** Lets the user choose which changes to take over. */
export function showChangesDialog(options: ChangesDialogOptions): void {
    showDialog(<ChangesDialog {...options} />);
}

const ChangesDialog = observer(function ChangesDialog({ title, find, apply }: ChangesDialogOptions) {
    const [found, setFound] = useState<{ sections?: ChangesSection[]; error?: string }>();
    // Shallow on purpose: a deep set would hold observable copies of plain entries, and has(entry)
    // with the original would then be false.
    const [chosen] = useState(() => observable.set<unknown>([], { deep: false }));
    useEffect(() => {
        // Sections without entries are dropped here, so they get no tab and apply never hears of
        // them. A failure is kept as a message in place of sections.
        find().then(
            sections => setFound({ sections: sections.filter(({ entries }) => entries.length > 0) }),
            error => setFound({ error: messageOf(error) })
        );
    }, []);
    const { sections = [], error } = found ?? {};
    // Undefined while find is running, and true after a failure too, since sections then falls
    // back to an empty list. A failed dialog therefore also has just "Close", and the "No
    // changes!" line has to test the error separately.
    const isEmpty = found && sections.length === 0;
    const ok = async () => {
        // A section that is shown but has nothing ticked is passed with an empty array, not left
        // out. Filtering the entries keeps their order, whatever the order of ticking.
        await apply(Object.fromEntries(sections.map(({ id, entries }) => [id, entries.filter(entry => chosen.has(entry))])));
        return true;
    };
    return (
        <Dialog modal size="large" title={title} className="changes-dialog" cancelButtonText={isEmpty ? 'Close' : 'Cancel'} onOk={isEmpty ? undefined : ok} okEnabled={() => chosen.size > 0}>
            {!found && <Loader centered />}
            {error !== undefined && <p role="alert">{error}</p>}
            {isEmpty && error === undefined && <h3>No changes!</h3>}
            {sections.length > 0 && <Sections sections={sections} chosen={chosen} />}
        </Dialog>
    );
});

const Sections = observer(function Sections({ sections, chosen }: { sections: ChangesSection[]; chosen: Set<unknown> }) {
    // There is a first section because the dialog renders this component only for a list that
    // isn't empty. The list is set once, so the section kept here stays one of its members.
    const [active, setActive] = useState(sections[0]!);
    const { id, title, columns, entries, describe } = active;
    const count = entries.filter(entry => chosen.has(entry)).length;
    // One action for all entries, so ticking "All" makes observers react once and not for each
    // entry.
    const choose = (changed: readonly unknown[], isChosen: boolean) =>
        runInAction(() => {
            for (const entry of changed) if (isChosen) chosen.add(entry);
            else chosen.delete(entry);
        });
    const tabs = sections.map(section => ({
        id: section.id,
        title: (
            <span className="tab-title">
                {section.title} <CountBadge count={section.entries.length} />
            </span>
        ),
        active: section === active,
        permanent: true,
        dragDisabled: true,
        makeActive: () => setActive(section)
    }));
    // The cells are keyed by the column's caption, so captions must differ within a section, and
    // describe has to return its texts in the order of the columns. The first text also labels the
    // checkbox.
    const rows = entries.map((entry, index) => {
        const isChosen = chosen.has(entry);
        const texts = describe(entry);
        const toggle = () => choose([entry], !isChosen);
        return {
            id: index,
            isChosenComponent: <CheckField label={texts[0]} value={isChosen} onChange={toggle} />,
            ...Object.fromEntries(columns.map((column, index) => [column, texts[index]]))
        };
    });
    // With three entries, none ticked means a click ticks all three. One or two ticked shows the
    // mixed state, and a click clears them, as it does when all three are ticked.
    const all = <CheckField label="All" value={count === entries.length} mixed={count > 0 && count < entries.length} onChange={() => choose(entries, count === 0)} />;
    // The key gives each section a table of its own, so nothing the table holds in its state is
    // carried over to another tab. Tabs can't be dragged, hence the empty moveTab.
    return (
        <>
            <TabsView tabs={tabs} moveTab={() => {}} />
            <div role="tabpanel" aria-label={title} className="changes-table">
                <Table key={id} label={title} persistId={`changes/${id}`} rows={rows} columns={[{ name: 'isChosen', title: all }, ...columns.map(name => ({ name, title: name }))]} />
            </div>
        </>
    );
});
