import { defineConfig } from 'vitest/config';

// What is waited for takes much longer on a slow or busy computer; a test that passes waits no longer than it must.
export default defineConfig({
    test: {
        include: ['src/**/*.test.ts', 'src/**/*.test.tsx', 'tests/**/*.test.ts'],
        globalSetup: ['tests/current-build.mjs', 'tests/own-environment.mjs'],
        setupFiles: ['tests/patience.ts', 'tests/tell-failures.ts'],
        // Many tests provoke errors: what is said of them is of use only when one fails.
        silent: 'passed-only',
        pool: 'forks',
        testTimeout: 60_000,
        hookTimeout: 60_000,
        expect: { poll: { timeout: 20_000, interval: 20 } }
    }
});
