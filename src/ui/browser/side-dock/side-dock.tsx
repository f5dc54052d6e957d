import type { Model, TabNode } from 'flexlayout-react';
import { computed, makeObservable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, type Ref, useImperativeHandle, useState } from 'react';
import { classNames } from '../class-names.ts';
import { DockingLayoutContainer } from '../docking/docking-layout-container.tsx';
import { useOwnLayout } from '../docking/use-own-layout.ts';
import { Body, Header, VerticalHeaderWithBody } from '../header/header.tsx';
import { Icon } from '../icon/icon.tsx';
import { Splitter } from '../splitter/splitter.tsx';
import { isNumber, ViewState } from '../view-state.ts';
import './side-dock.css';

/** What callers of a side dock hold on to. */
export class SideDockComponent2 {
    layoutModel!: Model;
    private readonly open: ViewState<number>;

    constructor(persistId: string, startsClosed = false) {
        this.open = new ViewState(`${persistId}/is-open`, isNumber, startsClosed ? 0 : 1);
        makeObservable(this, { isOpen: computed });
    }

    get isOpen(): boolean {
        return this.open.value !== 0;
    }

    toggleIsOpen(): void {
        this.open.value = this.isOpen ? 0 : 1;
    }
}

export interface SideDockProps {
    ref?: Ref<SideDockComponent2> | undefined;
    /** Prefix of the keys under which the dock keeps its width and whether it is open. */
    persistId: string;
    /** Until the user opens it. */
    startsClosed?: boolean | undefined;
    /** Several docks may be given the same one. */
    layoutModel: Model;
    factory: (node: TabNode) => ReactNode;
    /** Shown above the layout. */
    header?: ReactNode;
    /** Until the user drags the dock to another width. */
    width?: number | undefined;
    /** The content beside the dock. */
    children?: ReactNode;
}

/** A panel at the right of a view that holds a docking layout and can be closed. */
export const SideDock2 = observer(function SideDock2({ ref, persistId, layoutModel, factory, header, width = 240, startsClosed, children }: SideDockProps) {
    const [dock] = useState(() => new SideDockComponent2(persistId, startsClosed));
    dock.layoutModel = useOwnLayout(layoutModel);
    useImperativeHandle(ref, () => dock, [dock]);

    const layout = <DockingLayoutContainer model={dock.layoutModel} factory={factory} />;
    // The content stands in a splitter either way, so that it keeps its state when the dock opens and closes.
    return (
        <div className={classNames('side-dock', !header && 'side-dock-plain')} data-open={dock.isOpen}>
            <Splitter
                type="horizontal"
                sizes={dock.isOpen ? `100%|${width}px` : '100%'}
                persistId={`${persistId}/splitter`}
                childrenOverflow="auto|visible"
            >
                <>{children}</>
                {dock.isOpen && (
                    <VerticalHeaderWithBody>
                        {header && <Header className="side-dock-header">{header}</Header>}
                        <Body>{layout}</Body>
                    </VerticalHeaderWithBody>
                )}
            </Splitter>
            <button
                type="button"
                className="side-dock-switch"
                title={dock.isOpen ? 'Hide Side bar' : 'Show Side bar'}
                aria-expanded={dock.isOpen}
                onClick={() => dock.toggleIsOpen()}
            >
                <Icon icon={dock.isOpen ? 'material:chevron_right' : 'material:chevron_left'} size={20} />
            </button>
        </div>
    );
});
