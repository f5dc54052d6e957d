import { observer } from 'mobx-react-lite';
import { type ReactNode, useMemo } from 'react';
import { trackFields } from '../../../base/common/tracked-values.ts';
import type { Store } from '../../../platform/common/database/store.ts';
import { findText } from '../../common/search-text.ts';
import { HistoryItem, type HistoryRow } from '../model/history-item.ts';
import { foldText } from './fold-text.ts';
import { PreventDraggable } from './prevent-draggable.tsx';
import './message-text.css';

const SHORT = 10_000;

/** An item that shows its message as it is. */
export abstract class TextHistoryItem extends HistoryItem {
    /** The user has opened the long text; it stays open while the item is loaded. */
    declare isUnfolded: boolean;

    constructor(store: Store, row: HistoryRow, data?: Uint8Array) {
        super(store, row, data);
        this.isUnfolded = false;
    }

    override get isShortText(): boolean {
        return this.message.length < SHORT;
    }

    toggleFold(): void {
        this.isUnfolded = !this.isUnfolded;
    }
}

trackFields(TextHistoryItem, ['isUnfolded']);

interface MessageTextProps {
    item: TextHistoryItem;
    text: string;
}

/**
 * Text with its own line breaks and blanks, to be selected. Of a long one both ends are shown, the place that a search has
 * found, and a way to see all.
 */
export const MessageText = observer(function MessageText({ item, text: message }: MessageTextProps) {
    const { isUnfolded, foundText } = item;
    // A page shows no carriage return: two numbers would be one.
    const text = useMemo(() => message.replace(/\r\n?/g, '\n'), [message]);
    const pieces = useMemo(() => foldText(text, foundText ? findText(text, foundText, 1)[0] : undefined), [text, foundText]);
    return (
        <PreventDraggable tag="pre" className="message-text selectable">
            {!pieces || isUnfolded
                ? text
                : pieces.map((piece, index) =>
                      piece.isHidden ? (
                          <FoldButton key={index} item={item}>
                              Show {describeLength(piece.text)} more
                          </FoldButton>
                      ) : (
                          piece.text
                      )
                  )}
            {pieces && isUnfolded && <FoldButton item={item}>Show less</FoldButton>}
        </PreventDraggable>
    );
});

const FoldButton = observer(function FoldButton({ item, children }: { item: TextHistoryItem; children: ReactNode }) {
    return (
        <button
            type="button"
            aria-expanded={item.isUnfolded}
            className="message-fold"
            onClick={event => {
                // It doesn't select the item.
                event.stopPropagation();
                item.toggleFold();
            }}
        >
            {children}
        </button>
    );
});

function describeLength(text: string): string {
    const lineCount = text.trim().split('\n').length;
    return lineCount > 1 ? `${lineCount.toLocaleString('en')} lines` : `${text.length.toLocaleString('en')} characters`;
}
