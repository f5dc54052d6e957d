/*
 * Draws a titled frame around a component group, which follows what is dragged for as long as
 * there is an offset.
 */
import { observer } from 'mobx-react-lite';
import { getId } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import type { ComponentGroup } from '../../common/flows/component-group.ts';
import './component-groups.css';

/** The frame around components that belong together, under them. */
export const ComponentGroupFrame = observer(function ComponentGroupFrame({ group, flowContext: { viewState } }: { group: ComponentGroup; flowContext: FlowContext }) {
    const { dragOffset } = viewState;
    const isDragged = (object: QelObject) => viewState.isObjectIdSelected(getId(object));
    // A selected group gives the offset to each member it is asked about, an unselected one only
    // to members that are selected themselves.
    const shiftOf = (member: Component) => (isDragged(group) || isDragged(member) ? dragOffset : undefined);
    // The selection is read only during a drag. Otherwise this view would be drawn again whenever
    // something is selected.
    const { left, top, width, height } = dragOffset ? group.getBoundingRect(shiftOf) : group.boundingRect;
    const title = group.description || 'Group';
    return (
        <div data-qel-flow-object-id={getId(group)} className="Brivon_ComponentEnclosure qel-component-group" style={{ left, top, width, height }}>
            <div style={{ maxWidth: width - 20 }} title={title}>
                {title}
            </div>
        </div>
    );
});
