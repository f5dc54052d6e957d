/*
 * Draws the waveform of a live stream on a canvas, once per animation frame, from the mounting of
 * the component until its cleanup. The stream belongs to the caller: the cleanup ends the drawing
 * and the audio context but leaves the tracks running.
 */
import { useEffect, useRef } from 'react';

const WIDTH = 466;
const HEIGHT = 54;
const MARGIN = 20;
const SAMPLES = 1024;

/** The sound that comes in just now, as a line. */
export function LevelDisplay({ stream }: { stream: MediaStream }) {
    const canvas = useRef<HTMLCanvasElement>(null);
    useEffect(() => showLevel(stream, canvas.current!), [stream]);
    return <canvas ref={canvas} className="level-display" width={WIDTH} height={HEIGHT} aria-hidden />;
}

/** Draws until the returned function is called. */
function showLevel(stream: MediaStream, canvas: HTMLCanvasElement): () => void {
    const audio = new AudioContext();
    const analyser = audio.createAnalyser();
    analyser.fftSize = 2 * SAMPLES;
    audio.createMediaStreamSource(stream).connect(analyser);
    const samples = new Uint8Array(SAMPLES);
    let frame = 0;
    const draw = () => {
        frame = requestAnimationFrame(draw);
        analyser.getByteTimeDomainData(samples);
        drawLine(canvas, samples);
    };
    draw();
    return () => {
        cancelAnimationFrame(frame);
        void audio.close();
    };
}

/** Quiet sound can be seen too: what is loud goes over the edges. */
function drawLine(canvas: HTMLCanvasElement, samples: Uint8Array): void {
    const context = canvas.getContext('2d')!;
    context.clearRect(0, 0, WIDTH, HEIGHT);
    context.strokeStyle = getComputedStyle(canvas).color;
    context.lineWidth = 2;
    context.beginPath();
    const step = (WIDTH - 2 * MARGIN) / samples.length;
    // Silence is 128 and falls on the middle: 128 / 128 * 214 / 2 - 80 = 27, half the height.
    // Values from 96 to 160 stay inside the canvas; 0 would be at -80, far above it.
    samples.forEach((value, i) => context.lineTo(MARGIN + i * step, ((value / 128) * (HEIGHT + 160)) / 2 - 80));
    context.lineTo(WIDTH - MARGIN, HEIGHT / 2);
    context.stroke();
}
