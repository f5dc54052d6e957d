import { describe } from 'vitest';
import { runThroughModules } from '../testing/run-outside.ts';

/* Components do the same whether their values come directly or through an engine's memory: arrays and records, objects, streams, SCPI. */

runThroughModules();

describe('data', async () => void (await import('./data.test.ts')));
describe('TCP', async () => void (await import('./tcp.test.ts')));
describe('instruments', async () => void (await import('./instruments.test.ts')));
