/*
 * Shows the zoom of the active page and a menu to change it, by a fixed step or by a typed number.
 * Two places hold a zoom: the shared one in the UI state and the transform of the page's tab. The
 * global setting decides which is shown. Both store factors, where 1 is 100%, while the menu and
 * the field work in percent.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useRef, useState } from 'react';
import { clamp } from '../../../../base/common/numbers.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { Icon } from '../../../../ui/browser/icon/icon.tsx';
import { Menu, MenuItem, MenuSeparator } from '../../../../ui/browser/menu/menu.tsx';
import { keepSharedZoom } from '../../canvas/all-pages.ts';
import { FlowTabState } from '../../canvas/flow-tab-state.ts';
import { useEditorSession } from '../../session/editor-session.ts';

const ZOOMS = [10, 25, 50, 75, 100, 150, 200, 400, 800, 1600];

/** The zoom that a text asks for, in percent; nothing for a text that asks for none. */
export function readZoom(text: string): number | undefined {
    // "150%" gives 150, "3" is raised to 5 and "5000" lowered to 1600. "0" and "abc" give 0 and
    // NaN, which both count as no zoom.
    const percent = Number.parseInt(text.replace('%', ''));
    return percent ? clamp(percent, 5, 1600) : undefined;
}

/** The zoom of the page in front, or of all pages. */
export const ZoomButton = observer(function ZoomButton() {
    const { editorsStore, uiState, store } = useEditorSession();
    // The hooks come before the early return, because React needs them in the same order when the
    // active editor changes to something other than a page.
    const [isOpen, setOpen] = useState(false);
    const button = useRef<HTMLButtonElement>(null);
    const { state, object } = editorsStore.activeEditor ?? {};
    if (!(state instanceof FlowTabState) || !(object instanceof Page)) return null;
    const scale = uiState.globalFlowZoom ? uiState.flowZoom : state.transform.scale;
    const percent = Math.round(scale * 100);
    // The shared zoom is written in either case; the page's own transform only while the zoom
    // isn't global.
    const zoomTo = (percent: number) => {
        runInAction(() => (uiState.flowZoom = percent / 100));
        if (!uiState.globalFlowZoom) state.zoomTo(percent / 100);
    };
    const toggleGlobal = () =>
        runInAction(() => {
            // Runs before the flag is turned, while the shared zoom is still in force.
            if (uiState.globalFlowZoom) keepSharedZoom(store, scale);
            // Takes over the zoom on display, so turning the global zoom on at 150% keeps this
            // page at 150% and brings the others to it.
            uiState.flowZoom = scale;
            uiState.globalFlowZoom = !uiState.globalFlowZoom;
        });
    const close = () => setOpen(false);
    return (
        <div className="project-toolbar-group">
            <button ref={button} type="button" className="zoom-button" title="Zoom" aria-haspopup="menu" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
                <span className="zoom-percent">
                    <span>{percent}%</span>
                </span>
                <Icon icon="material:expand_more" size={16} />
            </button>
            {isOpen && (
                <Menu anchor={() => button.current!.getBoundingClientRect()} toggle={() => button.current} onClose={close}>
                    <ZoomField percent={percent} onZoom={zoomTo} onClose={close} />
                    <MenuSeparator />
                    {ZOOMS.map(zoom => (
                        <MenuItem key={zoom} text={`Zoom to ${zoom}%`} onClick={() => zoomTo(zoom)} />
                    ))}
                    <MenuSeparator />
                    <MenuItem text="Global zoom" checked={uiState.globalFlowZoom} onClick={toggleGlobal} />
                </Menu>
            )}
        </div>
    );
});

interface ZoomFieldProps {
    percent: number;
    onZoom: (percent: number) => void;
    onClose: () => void;
}

function ZoomField({ percent, onZoom, onClose }: ZoomFieldProps) {
    // Set once when the field is mounted; a later change of percent doesn't overwrite what is
    // being typed.
    const [text, setText] = useState(`${percent}%`);
    const onKeyDown = (event: KeyboardEvent) => {
        // Printable keys have a name of one character. Others, such as Escape or ArrowDown, still
        // reach the menu.
        if (event.key !== 'Enter') {
            // Letters aren't for the menu.
            if (event.key.length === 1 || event.key === 'ArrowLeft') event.stopPropagation();
            return;
        }
        const zoom = readZoom(text);
        // Text without a usable number changes nothing, yet the menu closes all the same.
        if (zoom) onZoom(zoom);
        onClose();
        // The button has the focus again: this Enter isn't for it.
        event.preventDefault();
        event.stopPropagation();
    };
    return <input className="zoom-field" aria-label="Zoom" value={text} onChange={event => setText(event.target.value)} onKeyDown={onKeyDown} onFocus={event => event.target.select()} />;
}
