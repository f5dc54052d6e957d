/*
 * Connects the component chosen in the palette with two ways onto the flow: the pointer callbacks
 * set as canvas.placing, and the key and drag handlers that the hook returns. Both work on the
 * same placing object and the same choice, so a drop ends the choice whichever way it came. When
 * another component is chosen, or the effect is cleaned up, placing is told to leave.
 */
import { reaction } from 'mobx';
import { type DragEvent, type KeyboardEvent, useEffect, useMemo } from 'react';
import '../../../ui/browser/drag/quick-drops.ts';
import type { Canvas } from './canvas.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { getPaletteChoice } from './palette/palette-choice.ts';
import type { ComponentPlacing } from './placing.ts';

/** Lets what was chosen in the palette come onto the canvas: dragged there, or with the next click. */
export function usePaletteChoice(context: EditorFlowContext, placing: ComponentPlacing, canvas: Canvas | undefined) {
    const choice = getPaletteChoice(context.projectStore);
    useEffect(() => {
        if (!canvas) return undefined;
        const drop = () => {
            placing.drop();
            choice.clear();
        };
        canvas.placing = {
            over: event => {
                const { component } = choice;
                // A component that can't be taken is not passed on, yet the answer stays true as
                // long as anything is chosen.
                if (component && placing.canTake(component)) placing.over(component, event);
                return component !== undefined;
            },
            drop,
            leave: () => placing.leave(),
            putBack: () => choice.clear()
        };
        // Another choice takes the place of this one.
        const stop = reaction(() => choice.component, () => placing.leave());
        return () => {
            stop();
            placing.leave();
        };
    }, [canvas, choice, placing]);
    return useMemo(() => {
        // A drag for which this is false is neither prevented nor stopped, so it goes on to other
        // handlers.
        const takes = (event: DragEvent) => choice.isDragged && choice.component !== undefined && event.dataTransfer.effectAllowed === 'copy';
        return {
            onKey: (event: KeyboardEvent): boolean => {
                const { component } = choice;
                if (!component || (event.key !== 'Escape' && event.key !== 'Enter')) return false;
                event.preventDefault();
                event.stopPropagation();
                if (event.key === 'Enter' && placing.canTake(component)) {
                    const { left, top, width, height } = context.viewState.transform.clientRect;
                    // If no component is being placed yet, Enter puts it in the middle of the
                    // view: with left 100 and width 800, clientX is 500.
                    if (!context.viewState.dragComponent) placing.over(component, { clientX: left + width / 2, clientY: top + height / 2, shiftKey: true });
                    placing.drop();
                }
                // Escape comes straight here, and so does Enter when the component can't be taken:
                // the choice ends without a drop.
                choice.clear();
                return true;
            },
            dropTarget: {
                onDragOver: (event: DragEvent) => {
                    if (!takes(event)) return;
                    // Without this the browser would not allow a drop here.
                    event.preventDefault();
                    event.stopPropagation();
                    const canTake = placing.canTake(choice.component!);
                    event.dataTransfer.dropEffect = canTake ? 'copy' : 'none';
                    if (canTake) placing.over(choice.component!, event);
                },
                onDragLeave: (event: DragEvent) => {
                    // The event also comes when the pointer passes onto a child element, which is
                    // no leaving. Outside the window relatedTarget is null, which is not
                    // contained, so placing leaves.
                    if (!event.currentTarget.contains(event.relatedTarget as Node | null)) placing.leave();
                },
                onDrop: (event: DragEvent) => {
                    if (!takes(event)) return;
                    event.preventDefault();
                    event.stopPropagation();
                    placing.drop();
                    choice.clear();
                }
            }
        };
    }, [context, choice, placing]);
}
