/*
 * Tests the settings controller without a main process. One observable object stands in for both
 * the mirror and the service, so a change is visible to the controller at once, and a map stands
 * in for localStorage.
 */
import { observable } from 'mobx';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { settingsMirror } from '../../../platform/common/settings/settings-service.ts';

const settings = observable({ ...settingsMirror.initial });
const storage = new Map<string, string>();

// Vitest moves this call above the imports, so settings may only be used inside functions that run
// later.
vi.mock('../../../platform/browser/messages/main-process.ts', () => ({
    mirror: () => settings,
    mainProcess: {
        client: () => ({ change: (values: object) => Object.assign(settings, values) })
    }
}));

/**
 * The controller keeps the theme lock and the locale in force in its module. A fresh import gives
 * each test its own.
 */
const load = async () => {
    vi.resetModules();
    return (await import('./settings-controller.ts')).settingsController;
};

beforeEach(() => {
    Object.assign(settings, settingsMirror.initial);
    vi.stubGlobal('localStorage', { getItem: (key: string) => storage.get(key) ?? null, setItem: (key: string, text: string) => storage.set(key, text) });
    vi.useFakeTimers();
});
afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

test('of theme changes that follow too quickly only the first counts', async () => {
    const { switchTheme } = await load();
    switchTheme(true);
    switchTheme(false);
    expect(settings.isDarkTheme).toBe(true);
    // The lock lasts 50 ms, so the timer that lifts it runs in this very step.
    vi.advanceTimersByTime(50);
    switchTheme(false);
    expect(settings.isDarkTheme).toBe(false);
});

test('another locale waits for the next start, until the present one is chosen again', async () => {
    const controller = await load();
    const { locale } = controller;
    controller.onLocaleChange('de');
    expect(controller.isLocaleChangePending).toBe(true);
    controller.onLocaleChange(locale);
    expect(controller.isLocaleChangePending).toBe(false);
});

test('what belongs to the window is kept as plain text', async () => {
    storage.set('pythonUseCustomPath', '1').set('localTemplatesPath', '/templates');
    const controller = await load();
    // '1' reads as true and a missing key as false.
    expect([controller.pythonUseCustomPath, controller.useLocalTemplates, controller.localTemplatesPath]).toEqual([true, false, '/templates']);
    controller.pythonUseCustomPath = false;
    controller.pythonCustomPath = '/usr/bin/python3';
    // Switching a flag off stores '0' instead of removing the key.
    expect([storage.get('pythonUseCustomPath'), storage.get('pythonCustomPath')]).toEqual(['0', '/usr/bin/python3']);
});
