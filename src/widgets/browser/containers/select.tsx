/*
 * Shows a container that holds several widgets, of which the one at the selected index is the
 * visible one. The enclosure gets the full list of widgets together with the chosen one, over a
 * ground drawn in the container's own style.
 */
import { observer } from 'mobx-react-lite';
import { ComponentsContainerEnclosure } from '../../../pages/browser/canvas/components-container.tsx';
import { StyleGround } from '../../../pages/browser/canvas/style-ground.tsx';
import { type ComponentViewProps, registerView } from '../../../pages/browser/views/component-views.ts';
import { SelectWidget } from '../../common/containers/select.ts';

const Select = observer(function Select({ component: select, flowContext, width, height, children }: ComponentViewProps<SelectWidget>) {
    // An index outside the list, such as -1, finds nothing and becomes null, so no widget is named
    // as visible.
    const chosen = select.widgets[select.getSelectedIndex(flowContext)] ?? null;
    return (
        <>
            <StyleGround object={select} style={select.style} width={width} height={height} />
            <ComponentsContainerEnclosure
                components={select.widgets}
                flowContext={flowContext}
                parent={select}
                width={width}
                height={height}
                visibleComponent={chosen}
                isRTL={flowContext.isRTL ?? false}
            />
            {children}
        </>
    );
});
registerView(SelectWidget, Select);
