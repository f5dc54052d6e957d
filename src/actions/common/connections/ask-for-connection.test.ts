import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { type GenericDialogOptions, provideProjectDialogs } from '../../../project/common/dialogs/project-dialogs.ts';
import { askForConnection } from './ask-for-connection.ts';

test('the dialog tells why a connection fails, and lets go of an address at which nobody answers', async () => {
    const [variable] = openProject({ variables: { globalVariables: [{ name: 'link', type: 'integer' }] } }).variables.globalVariables;
    const told: string[] = [];
    provideProjectDialogs({
        showGenericDialog: async (_store, { values, onOk }: GenericDialogOptions) => {
            const connect = (host: string, isWaiting = true) => {
                // What this returns tells whether someone still waits for the attempt; false is
                // what ends the one with the silent host.
                const onProgress = (type: string, message: string) => {
                    told.push(`${type}: ${message}`);
                    return isWaiting;
                };
                return onOk!({ values: { host }, onProgress });
            };
            // The attempts run one after the other, so the later two also show that the one left
            // hanging doesn't block them.
            expect([await connect('silent', false), await connect('wrong'), await connect('right')]).toEqual([false, false, true]);
            return { values };
        }
    });
    const tryOut = async (host: string) => {
        // This promise never settles, so the test would hang if the dialog waited for it alone.
        if (host === 'silent') await new Promise(() => {});
        if (host === 'wrong') throw new Error('refused');
    };
    expect(await askForConnection(variable!, { fields: [], values: { host: 'right' }, read: ({ host }) => host as string, tryOut })).toBe('right');
    // Compared as sets, because the same progress message may be told more than once.
    expect(new Set(told)).toEqual(new Set(['info: Connecting...', 'error: refused']));
});
