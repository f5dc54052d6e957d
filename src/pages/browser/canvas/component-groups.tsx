import { observer } from 'mobx-react-lite';
import { getId } from '../../../project/common/model/object-tree.ts';
import type { ComponentGroup } from '../../common/flows/component-group.ts';
import './component-groups.css';

/** The frame around components that belong together, under them. */
export const ComponentGroupFrame = observer(function ComponentGroupFrame({ group }: { group: ComponentGroup }) {
    const { left, top, width, height } = group.boundingRect;
    const title = group.description || 'Group';
    return (
        <div data-qel-flow-object-id={getId(group)} className="Brivon_ComponentEnclosure qel-component-group" style={{ left, top, width, height }}>
            <div style={{ maxWidth: width - 20 }} title={title}>
                {title}
            </div>
        </div>
    );
});
