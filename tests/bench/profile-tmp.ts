/*
 * Prints the fastest and the lower-quartile times of JSON.parse and of `loadProject` on one
 * generated text, with their ratios, over 25 turns.
 */
import { generateProject } from './generated-project.ts';
import { loadProject } from '../../src/project/common/project/project-text.ts';
import { ProjectStore } from '../../src/project/common/store/project-store.ts';
const text = generateProject(80);
const store = ProjectStore.create({ type: 'project-editor' });
/**
 * `gc` is there only when Node runs with --expose-gc.
 */
const t = (f: () => unknown) => { (globalThis as any).gc(); const s = performance.now(); f(); return performance.now() - s; };
const a: number[] = [], b: number[] = [];
for (let i = 0; i < 25; i++) { a.push(t(() => JSON.parse(text))); b.push(t(() => loadProject(store, text))); }
/**
 * Sorts the list in place; for 25 times, 0.25 picks index 6.
 */
const q = (l: number[], f: number) => l.sort((x, y) => x - y)[Math.floor(l.length * f)]!;
console.log('parse', q(a, 0).toFixed(0), q(a, 0.25).toFixed(0), 'load', q(b, 0).toFixed(0), q(b, 0.25).toFixed(0), 'ratio', (q(b, 0) / q(a, 0)).toFixed(1), (q(b, 0.25) / q(a, 0.25)).toFixed(1));
