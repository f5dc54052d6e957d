import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { ComponentEnclosure } from '../../../pages/browser/canvas/component-enclosure.tsx';
import { calcComponentGeometry } from '../../../pages/browser/canvas/measure-geometry.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ComponentGeometry } from '../../../pages/common/components/component-geometry.ts';
import { setParent } from '../../../project/common/model/object-tree.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';

/** How large a component will be, and where its connectors, before it stands anywhere. */
export function measureNewComponent(context: EditorFlowContext, component: Component): ComponentGeometry | undefined {
    if (!context.element) return undefined;
    // It is drawn as a part of the flow, though it isn't one yet.
    setParent(component, context.flow.components);
    const place = document.createElement('div');
    place.style.visibility = 'hidden';
    context.element.append(place);
    const root = createRoot(place);
    flushSync(() => root.render(<ComponentEnclosure component={component} flowContext={context} />));
    const enclosure = place.querySelector<HTMLElement>('.Brivon_ComponentEnclosure');
    const geometry = enclosure ? calcComponentGeometry(component, enclosure) : undefined;
    root.unmount();
    place.remove();
    return geometry;
}
