/*
 * Draws the scrapbook panel: a bar with tools for files and for the panel's place, and below it a
 * docking layout that holds the item list and the item details. State lives in the shared model,
 * so the panel can be taken down and mounted elsewhere without losing the open file or the
 * selection. Mounting starts the opening of the last file, and a resize observer turns the layout
 * when the panel gets narrow.
 */
import { Actions } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef } from 'react';
import { stringCompare } from '../../base/common/text.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { systemService } from '../../platform/common/system/system-service.ts';
import { IconAction, type IconActionProps } from '../../ui/browser/action/actions.tsx';
import { DockingLayoutContainer } from '../../ui/browser/docking/docking-layout-container.tsx';
import { Toolbar } from '../../ui/browser/header/header.tsx';
import { useFocusNotice } from '../../ui/browser/property/focus-notice.ts';
import { SelectField } from '../../ui/browser/property/fields.tsx';
import { layoutModels } from '../../ui/browser/side-dock/layout-models.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { ItemDetails } from './item-details.tsx';
import { getScrapbookName } from './item-links.ts';
import { ItemsList } from './items-list.tsx';
import { redo, undo } from './scrapbook-actions.ts';
import { model } from './scrapbook-manager.ts';
import './manager-view.css';

/** Where the items no longer have room beside the details, in pixels. */
const NARROW = 360;

const system = mainProcess.client(systemService);

export const ScrapbookManagerDialog = observer(function ScrapbookManagerDialog() {
    const element = useRef<HTMLDivElement>(null);
    // isFocused is a plain field of the model and not an observable one, so gaining or losing the
    // focus renders nothing again.
    const focusNotice = useFocusNotice(
        () => (model.isFocused = true),
        () => (model.isFocused = false)
    );
    useEffect(() => {
        // Safe to leave unawaited, because opened catches its own failures. A later mount, for
        // instance after docking, gets the same promise and doesn't open the file a second time.
        void model.opened();
        const observer = new ResizeObserver(() => {
            // A width of 359 pixels gives true and puts the parts below each other; 360 gives
            // false and puts them side by side.
            const rootOrientationVertical = element.current!.clientWidth < NARROW;
            // The observer reports each change of size, so the layout model is touched just when
            // the width has crossed the limit.
            if (layoutModels.scrapbook.isRootOrientationVertical() !== rootOrientationVertical)
                layoutModels.scrapbook.doAction(Actions.updateModelAttributes({ rootOrientationVertical }));
        });
        observer.observe(element.current!);
        // Without this the callback could still run after unmounting, when element.current is
        // null.
        return () => observer.disconnect();
    }, []);
    return (
        <div ref={element} className="project-scrapbook" tabIndex={0} data-first-focus {...focusNotice}>
            <div className="scrapbook-bar">
                <FileTools />
                <PlaceTools />
            </div>
            <DockingLayoutContainer model={layoutModels.scrapbook} factory={node => (node.getComponent() === 'items' ? <ItemsList /> : <ItemDetails />)} />
        </div>
    );
});

/**
 * The props are spread last, so a tool can still set an icon size of its own.
 */
const Tool = (props: IconActionProps) => <IconAction iconSize={16} {...props} />;

const FileTools = observer(function FileTools() {
    const { selectedFile, store, files, defaultFile } = model;
    const { undoManager } = store;
    // Sorted as a copy, since sort works in place and files is the model's own readonly array,
    // which is also what gets saved.
    const known = [...files].sort(stringCompare);
    // The default file can't be deleted here, because it is what the model opens when the selected
    // file leaves the list. Undo and redo stand without tellFailure, as changeStored in the
    // actions already wraps them in it.
    return (
        <Toolbar>
            <SelectField label="Scrapbook file" title={selectedFile} value={selectedFile} onChange={path => void tellFailure(() => model.openScrapbookFile(path))}>
                {known.map(path => (
                    <option key={path} value={path} title={path}>
                        {getScrapbookName(path)}
                    </option>
                ))}
            </SelectField>
            <Tool icon="material:add" title="Create a New Scrapbook File" onClick={() => void tellFailure(() => model.createNewScrapbookFile())} />
            <Tool icon="material:folder_open" title="Open Scrapbook File" onClick={() => void tellFailure(() => model.selectScrapbookFile())} />
            <Tool
                icon="material:delete"
                title="Delete Scrapbook File"
                enabled={selectedFile !== undefined && selectedFile !== defaultFile}
                onClick={() => void tellFailure(() => model.deleteScrapbookFile(selectedFile!))}
            />
            <Tool
                icon="material:drive_file_move"
                title="Show Scrapbook File in File Explorer"
                enabled={selectedFile !== undefined}
                onClick={() => void tellFailure(() => system.showItemInFolder(selectedFile!))}
            />
            <Tool icon="material:undo" title="Undo" enabled={undoManager.canUndo} className="scrapbook-next-group" onClick={() => void undo()} />
            <Tool icon="material:redo" title="Redo" enabled={undoManager.canRedo} onClick={() => void redo()} />
        </Toolbar>
    );
});

/**
 * These buttons just set dockOption and isVisible in the model. The floating panel itself is
 * opened and closed by the reaction in register.tsx, which watches both values.
 */
const PlaceTools = observer(function PlaceTools() {
    const { dockOption } = model;
    return (
        <Toolbar className="scrapbook-place">
            <Tool icon="material:open_in_new" title="Undock into Separate Window" selected={dockOption === 'float'} onClick={() => model.dock('float')} />
            <Tool icon="material:vertical_split" title="Dock to the Side" selected={dockOption === 'dock'} onClick={() => model.dock('dock')} />
            <Tool icon="material:close" title="Close" onClick={() => model.show(false)} />
        </Toolbar>
    );
});
