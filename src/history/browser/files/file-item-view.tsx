/*
 * Draws a file of the history as a full list item or as a thumbnail. The state of the transfer
 * decides what appears: progress or the reason of a failure until it has succeeded, and after that
 * the path, type, size, preview, notes and actions. The components are observers, so they draw
 * again when observable fields they read from the item change; the only state kept here is whether
 * a CSV export is running. Clicks lead to the instrument's connection, to the save and copy
 * functions or to methods of the item.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { formatBytes, formatTransferSpeed } from '../../../base/common/sizes.ts';
import { IconAction, TextAction } from '../../../ui/browser/action/actions.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { type ItemViewProps, ItemWithIcon } from '../items/item-head.tsx';
import { PreventDraggable } from '../items/prevent-draggable.tsx';
import type { HistoryItemView } from '../model/history-item.ts';
import { describeFile } from './describe-file.ts';
import type { FileDirection, FileHistoryItem } from './file-item.tsx';
import { copyFile, saveFileOf } from './save-file.ts';
import './file-item.css';

/**
 * The Record over FileDirection makes the compiler ask for an icon here, and for a text in
 * UNDER_WAY, as soon as a direction is added.
 */
const ICONS: Record<FileDirection, string> = {
    download: 'material:file_download',
    upload: 'material:file_upload',
    plotter: 'material:show_chart',
    attachment: 'material:attach_file'
};

const UNDER_WAY: Record<FileDirection, string> = {
    download: 'Receiving file ...',
    upload: 'Sending file ...',
    plotter: 'Waiting for data ...',
    attachment: 'Attaching file ...'
};

/**
 * Transfer looks up the state here first; a state without an entry is no failure and goes on to
 * the progress display.
 */
const FAILURES: Record<string, string> = { error: 'Failed!', 'upload-error': 'Failed!', timeout: 'Timeout!', abort: 'Aborted!' };

type Props = ItemViewProps<FileHistoryItem>;

export const FileHistoryItemComponent = observer(function FileHistoryItemComponent(props: Props & { viewType: HistoryItemView }) {
    const { historyItem, appStore, viewType } = props;
    // A thumbnail is the bare preview, or the description where there is none. A transfer that
    // hasn't succeeded is drawn as the full item even among thumbnails, so its progress or failure
    // can still be read.
    if (viewType === 'thumbs' && historyItem.transferSucceeded) return historyItem.getPreviewElement(appStore) ?? <FileDescription {...props} />;
    return (
        <ItemWithIcon {...props} icon={ICONS[historyItem.direction]} className="file-item">
            {historyItem.transferSucceeded ? <File {...props} /> : <Transfer {...props} />}
        </ItemWithIcon>
    );
});

/** How far a file is that isn't complete, or why it never will be. */
const Transfer = observer(function Transfer({ historyItem, appStore }: Props) {
    const { fileState, direction } = historyItem;
    const { state = 'init', error, dataLength = 0, expectedDataLength, transferSpeed = 0 } = fileState;
    const failure = FAILURES[state];
    if (failure)
        return (
            <div className="file-failure">
                {failure}
                {error && <div>{error}</div>}
            </div>
        );
    // The states before the first bytes share the text of the direction. Any other state that gets
    // here is shown by its own name.
    if (state !== 'progress') return <div>{['init', 'upload-filesize', 'upload-start'].includes(state) ? UNDER_WAY[direction] : state}</div>;
    // Rounded down, so 9999 of 10000 bytes give 99% and not yet 100%. Without an expected length
    // it stays undefined, and the bare count of bytes is shown.
    const percent = expectedDataLength && Math.floor((100 * dataLength) / expectedDataLength);
    return (
        <>
            <div>{UNDER_WAY[direction]}</div>
            <div>{percent === undefined ? `${dataLength} bytes` : `${percent}% (${dataLength} of ${expectedDataLength}) ${formatTransferSpeed(transferSpeed)}`}</div>
            {direction === 'upload' && (
                <TextAction text="Abort" title="Abort file transfer" onClick={() => void tellFailure(() => appStore.instrument.connection.abortLongOperation())} />
            )}
        </>
    );
});

const File = observer(function File(props: Props) {
    const { historyItem, appStore } = props;
    const { fileState } = historyItem;
    // Without a file type there is neither preview nor action, just the description and the notes.
    // A file in the state "live" has its preview but no actions, so no note can be added to it
    // from here before that state ends.
    return (
        <>
            <FileDescription {...props} />
            {fileState.fileType !== undefined && (
                <>
                    {historyItem.getPreviewElement(appStore)}
                    {fileState.state !== 'live' && <FileActions {...props} />}
                </>
            )}
            {historyItem.renderNote()}
            {historyItem.renderMediaNote()}
        </>
    );
});

const FileDescription = observer(function FileDescription({ historyItem }: Props) {
    const { fileTypeAsDisplayString: type, fileLength, description, fileState } = historyItem;
    const { sourceFilePath, destinationFilePath } = fileState;
    // The destination appears only beside a source path. A description that is text is split into
    // paragraphs by describeFile; a kind of file may return ready elements instead, which are
    // placed as they are.
    return (
        <PreventDraggable className="selectable">
            {sourceFilePath && (
                <div className="file-path">
                    <span>{sourceFilePath}</span>
                    {destinationFilePath && (
                        <>
                            <Icon icon="material:arrow_forward" size={16} />
                            <span>{destinationFilePath}</span>
                        </>
                    )}
                </div>
            )}
            <div className="file-type">
                {type && `${type}, `}
                {formatBytes(fileLength)}
            </div>
            {typeof description === 'string' ? describeFile(description).map((paragraph, index) => <div key={index}>{paragraph}</div>) : description}
        </PreventDraggable>
    );
});

const FileActions = observer(function FileActions({ historyItem, appStore }: Props) {
    const [isExporting, setExporting] = useState(false);
    // It is called without its item, so a kind of file that uses "this" in it has to bind it, for
    // instance as an arrow function in a field.
    const { exportCsv } = historyItem;
    const startExport = async () => {
        // Disables the CSV button while the export runs, so that a second click doesn't start
        // another one.
        setExporting(true);
        await tellFailure(exportCsv!);
        setExporting(false);
    };
    // Copying is offered just for images and text, the two cases that copyFile tells apart.
    return (
        <div className="file-actions">
            {historyItem.direction !== 'plotter' && <IconAction icon="material:save" title="Save file" onClick={() => void tellFailure(() => saveFileOf(historyItem))} />}
            {exportCsv && <IconAction icon="material:save" overlayText="CSV" title="Save as CSV file" enabled={!isExporting} onClick={() => void startExport()} />}
            {(historyItem.isImage || historyItem.isText) && (
                <IconAction icon="material:content_copy" title="Copy to clipboard" onClick={() => void tellFailure(() => copyFile(historyItem))} />
            )}
            {historyItem.renderMoreActions(appStore)}
            {historyItem.renderAddNoteAction()}
            {historyItem.renderAddMediaNoteAction()}
        </div>
    );
});
