import { observer } from 'mobx-react-lite';
import { useCallback, useId, useMemo, useRef } from 'react';
import { CanvasSurface, useClientRect } from '../../../pages/browser/canvas/canvas-surface.tsx';
import { FlowLayers } from '../../../pages/browser/canvas/flow-layers.tsx';
import { LineMarkers } from '../../../pages/browser/canvas/line-markers.tsx';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { useEditorSession } from '../editor-session.ts';
import type { Editor } from '../editors/editor.ts';
import { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowTabState } from './flow-tab-state.ts';
import { usePointer } from './use-pointer.ts';
import './flow-editor.css';

/** The canvas on which a page or an action is edited. */
export const FlowEditor = observer(function FlowEditor({ editor }: { editor: Editor }) {
    const { store, navigationStore } = useEditorSession();
    const tabState = editor.state as FlowTabState;
    const containerId = useId();
    const flowContext = useMemo(() => new EditorFlowContext(store, tabState, containerId), [store, tabState, containerId]);
    const element = useRef<HTMLDivElement>(null);
    const getTransform = useCallback(() => tabState.transform, [tabState]);
    useClientRect(element, getTransform);
    usePointer(element, tabState, store);
    return (
        <div
            ref={element}
            id={containerId}
            className="flow-editor Brivon_FlowCanvasContainer Brivon_FlowEditorCanvasContainer"
            tabIndex={0}
            onFocus={() => navigationStore.setSelectedPanel(tabState)}
        >
            <LineMarkers />
            <CanvasSurface getTransform={getTransform} bounds={boundsOf(tabState.flow)}>
                <FlowLayers flow={tabState.flow} flowContext={flowContext} />
            </CanvasSurface>
            <Selection tabState={tabState} />
        </div>
    );
});

/** Grows in large steps, so that moving a component seldom changes it. */
const STEP = 2000;

export function boundsOf(flow: Flow): ObjectRect {
    const rects = [flow.rect, ...flow.components.map(({ left, top, width, height }) => ({ left, top, width: Math.max(width ?? 0, 300), height: Math.max(height ?? 0, 300) }))];
    const down = (value: number) => Math.floor(value / STEP - 0.5) * STEP;
    const up = (value: number) => Math.ceil(value / STEP + 0.5) * STEP;
    const left = down(Math.min(...rects.map(rect => rect.left)));
    const top = down(Math.min(...rects.map(rect => rect.top)));
    return { left, top, width: up(Math.max(...rects.map(rect => rect.left + rect.width))) - left, height: up(Math.max(...rects.map(rect => rect.top + rect.height))) - top };
}

/** Stands over the canvas in its own pixels, so that frames and handles are sharp and equally wide at every zoom. */
export const Selection = observer(function Selection({ tabState }: { tabState: FlowTabState }) {
    return tabState.selectedObjects.map(object => {
        const { geometry } = object as { geometry?: ObjectRect };
        if (!geometry) return null;
        const { left, top, width, height } = tabState.transform.pageToOffsetRect(geometry);
        return <div key={object.objID} className="flow-editor-selected" style={{ left, top, width, height }} />;
    });
});
