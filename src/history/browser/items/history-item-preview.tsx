import { observable, runInAction } from 'mobx';
import { type KeyboardEvent, type MouseEvent, type ReactNode, type SyntheticEvent, useLayoutEffect, useState } from 'react';
import { createPortal } from 'react-dom';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { blockWindow, cycleFocus } from '../../../ui/browser/popover/modality.ts';
import { Toolbar } from '../../../ui/browser/header/header.tsx';
import './history-item-preview.css';

interface HistoryItemPreviewProps {
    className?: string;
    /** The owner keeps whether the content fills the window. */
    zoom: boolean;
    toggleZoom: () => void;
    /** Shown above the content that fills the window. */
    toolbar?: ReactNode;
    children?: ReactNode;
}

/** What an item contains: small in the list, and over the whole window after a click. */
export function HistoryItemPreview({ zoom, ...preview }: HistoryItemPreviewProps) {
    if (zoom) return <ZoomedPreview {...preview} />;
    const click = (event: MouseEvent) => {
        // With these keys the user selects items.
        if (event.shiftKey || event.ctrlKey || event.metaKey) return;
        event.preventDefault();
        event.stopPropagation();
        preview.toggleZoom();
    };
    return (
        <div className={classNames('item-preview', preview.className)} onClick={click}>
            {preview.children}
        </div>
    );
}

const zoomed = observable.box(false);

/** Something fills the window. The list from which it comes rests meanwhile: it could leave its item out. */
export const isPreviewZoomed = (): boolean => zoomed.get();

function ZoomedPreview({ className, toggleZoom, toolbar, children }: Omit<HistoryItemPreviewProps, 'zoom'>) {
    const [layer] = useState(() => Object.assign(document.createElement('div'), { className: 'zoomed-preview-layer' }));
    useLayoutEffect(() => {
        document.body.append(layer);
        runInAction(() => zoomed.set(true));
        const release = blockWindow(layer);
        (layer.firstElementChild as HTMLElement).focus();
        return () => {
            release();
            layer.remove();
            runInAction(() => zoomed.set(false));
        };
    }, [layer]);
    const onKeyDown = (event: KeyboardEvent) => {
        event.stopPropagation();
        if (event.key === 'Escape' && !event.defaultPrevented) toggleZoom();
        else cycleFocus(layer, event);
    };
    const refuseMenu = (event: MouseEvent) => {
        event.preventDefault();
        event.stopPropagation();
    };
    // The item in the list, from which all of this comes, has no part in what happens here.
    const keep = (event: SyntheticEvent) => event.stopPropagation();
    return createPortal(
        <div
            tabIndex={-1}
            className={classNames('zoomed-preview', className)}
            onClick={keep}
            onMouseDown={keep}
            onKeyDown={onKeyDown}
            onContextMenu={refuseMenu}
        >
            <div className="zoomed-preview-header">
                <Toolbar>{toolbar}</Toolbar>
                <IconAction icon="material:close" iconSize={24} title="Leave full screen mode" onClick={toggleZoom} />
            </div>
            <div className="zoomed-preview-body">{children}</div>
        </div>,
        layer
    );
}
