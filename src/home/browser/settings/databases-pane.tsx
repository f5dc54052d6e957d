/*
 * Shows the databases in two docked parts, the list and the details of the selected one. Both read
 * the selection from `databaseSettings` and the data from `instrumentDatabases`, so neither has to
 * tell the other of a change. Buttons hand their work to `databaseSettings`, which also reports
 * failures. The details keep one thing to themselves: a description that is being typed and isn't
 * stored yet.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useId, useRef, useState } from 'react';
import { formatRelativeTime } from '../../../base/common/relative-time.ts';
import { formatBytes } from '../../../base/common/sizes.ts';
import { instrumentDatabases } from '../../../platform/browser/database/instrument-databases.ts';
import { type DatabaseInfo, isCompactDatabaseAdvisable } from '../../../platform/common/database/databases.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Alert } from '../../../ui/browser/alert/alert.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { Body, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { success } from '../../../ui/browser/toast/toast.tsx';
import { homeLayoutModels } from '../home-tab/home-layout-models.ts';
import { showCompactDatabaseDialog } from './compact-database-dialog.tsx';
import { databaseSettings } from './database-settings.ts';

/**
 * Only the wording. Whether it is shown is decided by `isCompactDatabaseAdvisable`, so a change of
 * the number here changes no behaviour.
 */
export const COMPACT_DATABASE_MESSAGE = 'It is recommended to compact the database every 30 days.';

/** The known databases beside what is known of the selected one. */
export const DatabasesPane = observer(function DatabasesPane() {
    // The layout model names the component of each part: "list" gives the list, and every other
    // name the details.
    return (
        <div className="settings-databases">
            <DockingLayoutContainer
                model={homeLayoutModels.databaseSettings}
                factory={node => (node.getComponent() === 'list' ? <DatabaseList /> : <DatabaseDetails />)}
            />
        </div>
    );
});

const DatabaseList = observer(function DatabaseList() {
    const { selected } = databaseSettings;
    // The path serves as the id, because `select` looks databases up by it. With no choice by the
    // user, the active database is the marked one.
    const nodes = instrumentDatabases.databases.map(database => ({
        id: database.filePath,
        label: nameOf(database),
        selected: database === selected,
        isActive: database.isActive
    }));
    const list = useRef<HTMLDivElement>(null);
    // Brings the marked row into view when the selection moves without a click, as it does to a
    // database that was just added. With "nearest", a row that is already in view stays where it
    // is. The row is found by its ARIA state, so the list has to go on setting that.
    useEffect(() => {
        list.current!.querySelector('[aria-selected=true]')?.scrollIntoView({ block: 'nearest' });
    }, [selected?.filePath]);
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader>
                <IconAction icon="material:add" title="Create a new database" onClick={() => void databaseSettings.createNewDatabase()} />
                <IconAction icon="material:folder_open" title="Open an existing database" onClick={() => void databaseSettings.openDatabase()} />
                <IconAction
                    icon="material:delete"
                    title="Delete a database"
                    enabled={selected !== undefined && !selected.isActive}
                    onClick={() => void databaseSettings.deleteDatabase()}
                />
            </ToolbarHeader>
            <Body>
                <div ref={list}>
                    <List
                        label="Databases"
                        nodes={nodes}
                        selectNode={node => databaseSettings.select(node.id)}
                        renderNode={node => <span className={classNames('row-text', node.isActive && 'settings-active-database')}>{node.label}</span>}
                    />
                </div>
            </Body>
        </VerticalHeaderWithBody>
    );
});

function nameOf({ filePath, isActive }: DatabaseInfo): string {
    // Drops the folders, then only the last extension: "/data/lab.v2.db" becomes "lab.v2", or
    // "[ACTIVE] lab.v2" for the active one.
    const name = filePath.replace(/^.*[/\\]/, '').replace(/\.[^.]*$/, '');
    return isActive ? `[ACTIVE] ${name}` : name;
}

const DatabaseDetails = observer(function DatabaseDetails() {
    const { selected } = databaseSettings;
    // The ids tie the labels to their fields. They are made before the early return, as React
    // needs the same hooks in each run.
    const [descriptionId, pathId] = [useId(), useId()];
    if (!selected) return null;
    const copyPath = () =>
        tellFailure(async () => {
            // The browser can refuse the clipboard. Waiting here means that success is told only
            // after the path was written, and a refusal goes to `tellFailure`.
            await navigator.clipboard.writeText(selected.filePath);
            success('The path is on the clipboard.');
        });
    // The `key` gives each database a description field of its own. Without it, a draft typed for
    // one database would stay in the field when another is selected, and would be stored there.
    return (
        <div className="settings-database">
            {!selected.isActive && (
                <div>
                    <Button color="primary" onClick={() => void databaseSettings.setAsActiveDatabase()}>
                        Set as Active
                    </Button>
                </div>
            )}
            <label htmlFor={descriptionId}>Description:</label>
            <Description key={selected.filePath} id={descriptionId} database={selected} />
            <label htmlFor={pathId}>Path:</label>
            <output id={pathId}>{selected.filePath}</output>
            <div className="settings-buttons">
                <Button onClick={() => void databaseSettings.showDatabasePathInFolder()}>Show in Folder</Button>
                <Button onClick={() => void copyPath()}>Copy Path to Clipboard</Button>
            </div>
            <Compaction database={selected} />
        </div>
    );
});

/** Stored when the field is left. Until then it shows what is typed, whatever other windows write. */
const Description = observer(function Description({ id, database: { filePath, description } }: { id: string; database: DatabaseInfo }) {
    // `undefined` means that nothing has been typed since the last store, and the field follows
    // the stored description. An empty text is a draft like any other.
    const [draft, setDraft] = useState<string>();
    const store = async () => {
        if (draft === undefined) return;
        // A draft equal to the stored text is dropped without a call. When storing fails, the
        // draft stays in the field, so nothing typed is lost and leaving the field again tries
        // once more.
        const isStored = draft === description || (await tellFailure(() => instrumentDatabases.storeDescription(filePath, draft)));
        // Unless the user has typed on meanwhile.
        if (isStored) setDraft(current => (current === draft ? undefined : current));
    };
    // With `??`, a field that the user has emptied stays empty; `||` would bring the old
    // description back at once.
    return <textarea id={id} rows={3} value={draft ?? description} onChange={event => setDraft(event.target.value)} onBlur={store} />;
});

const Compaction = observer(function Compaction({ database }: { database: DatabaseInfo }) {
    const { filePath } = database;
    // Asks for a new measurement whenever another database is shown. `void` keeps the promise from
    // React, which would take a returned value for a cleanup function.
    useEffect(() => void instrumentDatabases.measureDatabase(filePath), [filePath]);
    const isAdvisable = isCompactDatabaseAdvisable(database);
    const content = (
        <>
            <p>
                Database size is {formatBytes(database.databaseSize)}.<br />
                Database compacted <bdi>{formatRelativeTime(database.timeOfLastDatabaseCompactOperation)}</bdi>.
            </p>
            {isAdvisable && <p>{COMPACT_DATABASE_MESSAGE}</p>}
            <Button onClick={() => showCompactDatabaseDialog(database)}>Compact Database</Button>
        </>
    );
    // The content is the same in both cases, and the button is always there: the advice only adds
    // its sentence and the frame of an alert.
    return isAdvisable ? <Alert className="settings-compaction-advice">{content}</Alert> : <div>{content}</div>;
});
