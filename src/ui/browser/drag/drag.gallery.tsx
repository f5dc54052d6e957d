import { useEffect, useRef, useState } from 'react';
import { addToGallery } from '../gallery/gallery.ts';
import { Draggable } from './draggable.ts';

function Box() {
    const box = useRef<HTMLDivElement>(null);
    const [place, setPlace] = useState({ x: 0, y: 0 });
    const [steps, setSteps] = useState<string[]>([]);
    const latest = useRef(place);
    latest.current = place;
    useEffect(() => {
        const log = (step: string) => setSteps(before => [...before.slice(-5), step]);
        const draggable = new Draggable<{ x: number; y: number }>({
            onDragStart: () => {
                log('start');
                return latest.current;
            },
            onDragMove: (event, dx, dy, start) => {
                log(`${dx} ${dy}${event.shiftKey ? ' shift' : ''}`);
                setPlace({ x: start.x + dx, y: event.shiftKey ? start.y : start.y + dy });
            },
            onDragEnd: (_event, cancelled, start) => {
                log(cancelled ? 'cancelled' : 'end');
                if (!cancelled) return;
                setPlace(start);
                throw new Error('An owner that fails leaves the window usable.');
            }
        });
        draggable.cursor = 'move';
        draggable.attach(box.current);
        return () => draggable.attach(null);
    }, []);
    return (
        <div style={{ height: 160 }}>
            <div
                ref={box}
                id="dragged"
                className="gallery-row"
                style={{ width: 320, padding: 12, border: '1px solid var(--border-strong)', translate: `${place.x}px ${place.y}px` }}
            >
                <span>Drag me</span>
                <span className="qel-flow-editor-capture-pointers" style={{ padding: 8, background: 'var(--bg-sunken)' }}>
                    <i>not here</i> <b className="qel-flow-editor-not-capture-pointers">but here</b>
                </span>
            </div>
            <output>{steps.join(', ')}</output>
        </div>
    );
}

addToGallery({ title: 'Dragging', states: { 'Shift keeps the height, Escape cancels': Box } });
