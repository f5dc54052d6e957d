import type { ReactNode } from 'react';
import type { FileStateMessage } from '../../../instrument/common/files/file-state.ts';
import { isPicture } from '../../../instrument/common/files/file-type.ts';
import type { HistoryItemView } from '../model/history-item.ts';
import { registerHistoryItem } from '../model/history-items.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { AnnotatedHistoryItem } from '../items/annotated-item.tsx';
import { FileHistoryItemComponent } from './file-item-view.tsx';
import { ImagePreview } from './image-preview.tsx';
import { PdfPreview } from './pdf-preview.tsx';

export type FileDirection = 'download' | 'upload' | 'plotter' | 'attachment';

const DIRECTIONS: Record<string, FileDirection> = {
    'instrument/file-download': 'download',
    'instrument/file-upload': 'upload',
    'instrument/plotter': 'plotter'
};

/** States in which all bytes are there, or all that there are so far. */
const SUCCEEDED: unknown[] = ['success', 'upload-finish', 'live'];

/** Old rows name some types by a word. */
const OLD_TYPES: Record<string, { ext: string; mime: string }> = { image: { ext: 'png', mime: 'image/png' }, CSV: { ext: 'csv', mime: 'text/csv' } };

/** A file that came from an instrument, went to it, or was attached by the user. Kinds of files extend this class. */
export class FileHistoryItem extends AnnotatedHistoryItem {
    get fileState(): FileStateMessage {
        return this.messageObject;
    }

    get direction(): FileDirection {
        return DIRECTIONS[this.type] ?? 'attachment';
    }

    get transferSucceeded(): boolean {
        return SUCCEEDED.includes(this.fileState.state);
    }

    private get fileType(): { ext?: string | undefined; mime?: string | undefined } {
        const { fileType } = this.fileState;
        if (typeof fileType !== 'string') return fileType ?? {};
        return OLD_TYPES[fileType] ?? { mime: fileType, ext: fileType.startsWith('image/') ? fileType.slice('image/'.length) : undefined };
    }

    /** Nothing for a recording of the plotter, which is no file. */
    get mime(): string | undefined {
        return this.direction === 'plotter' ? undefined : this.fileType.mime;
    }

    /** Without its dot. */
    get fileExtension(): string | undefined {
        return this.fileType.ext;
    }

    get fileTypeAsDisplayString(): string {
        return this.fileState.fileType === undefined ? 'unknown' : (this.mime ?? '');
    }

    get isImage(): boolean {
        return isPicture(this.fileType.mime);
    }

    get isPdf(): boolean {
        return this.fileType.mime?.startsWith('application/pdf') ?? false;
    }

    get isText(): boolean {
        return this.fileType.mime?.startsWith('text/') ?? false;
    }

    get fileLength(): number {
        return this.fileState.dataLength ?? this.data?.length ?? 0;
    }

    /** Said below the name of the file; a new paragraph for each line. */
    get description(): ReactNode {
        const { description } = this.fileState;
        return typeof description === 'string' ? description : undefined;
    }

    /** Writes the samples as a table. Only kinds that have samples can. */
    readonly exportCsv: (() => Promise<void>) | undefined;

    /** What else can be done with files of this kind. */
    renderMoreActions(_appStore: HistoryAppStore): ReactNode {
        return undefined;
    }

    override get info(): ReactNode {
        const { fileTypeAsDisplayString: type } = this;
        return (
            <>
                {type && `${type} file`}
                {this.renderNoteInfo()}
            </>
        );
    }

    override getListItemElement(appStore: HistoryAppStore, viewType: HistoryItemView): ReactNode {
        return <FileHistoryItemComponent appStore={appStore} historyItem={this} viewType={viewType} />;
    }

    override getPreviewElement(_appStore: HistoryAppStore): ReactNode {
        if (this.isImage) return <ImagePreview historyItem={this} />;
        return this.isPdf ? <PdfPreview historyItem={this} /> : undefined;
    }
}

registerHistoryItem({
    accepts: ['instrument/file-download', 'instrument/file-upload', 'instrument/file-attachment', 'instrument/received'],
    create: (...row) => new FileHistoryItem(...row)
});
