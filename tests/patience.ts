import { vi } from 'vitest';

const { waitFor } = vi;

/** On a slow or busy computer, a second is not long enough to wait for anything. */
vi.waitFor = (condition, options) => waitFor(condition, { timeout: 20_000, ...(typeof options === 'number' ? { timeout: options } : options) });
