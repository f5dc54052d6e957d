/*
 * Connects a made-up extension and opens projects that name it, to see that a clashing property
 * name keeps its action out and is reported. The dialogs are mocks, so the message and its later
 * withdrawal can be read from their calls.
 */
import { expect, test, vi } from 'vitest';
import { provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { openPage } from '../testing/open-page.ts';
import { connectExtensions, type FlowExtensionContext } from './extension-contributions.ts';

// The name x is refused as a place in old files, left and catchError as properties in the class
// info of Component.
test.each(['x', 'left', 'catchError'])('an action is refused whose property "%s" would be taken for that of all components', async name => {
    const error = vi.fn();
    vi.spyOn(console, 'error').mockReturnValue();
    const settle = vi.fn();
    provideProjectDialogs({ error, settle });
    const code: Record<string, unknown> = { qelFlowExtensionInit: (context: FlowExtensionContext) => context.registerActionComponent({ name: 'Aim', properties: [{ name, type: 'expression' }] }) };
    const descriptor = { id: 'aims', name: 'aims', version: '1', extensionType: 'pext' };
    connectExtensions({ load: async () => {}, find: () => descriptor, getCode: () => code, showGenericDialog: async () => {} });
    const open = () => openPage({}, { settings: { general: { extensions: [{ extensionName: 'aims' }] } } });
    const { store } = open();
    // The refusal throws inside the extension's init function, before any class reaches the store.
    expect(store.importedActionComponentClasses.size).toBe(0);
    expect(error.mock.lastCall![0]).toContain(`has a property "${name}"`);
    // Once that is mended, it isn't told any longer.
    expect(settle).not.toHaveBeenCalled();
    // The getCode function hands out this same object each time, so the next project to open finds
    // no init function. Nothing can fail then, and the matter is settled.
    delete code['qelFlowExtensionInit'];
    open();
    // The second argument of the report names the matter; settling must use the same one, or the
    // old message would stay.
    expect(settle).toHaveBeenCalledWith(error.mock.lastCall![1]);
});
