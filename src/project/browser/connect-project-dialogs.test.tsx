/*
 * Tests the way from the dialog functions that project code calls, through what
 * `connectProjectDialogs` provides, to the message box and the generic dialog, which are both
 * mocked. The connection is made again before each test. Views of fields are registered in a map
 * of the module, so they outlast the test that adds them.
 */
import { type ReactNode, useContext } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { beforeEach, expect, test, vi } from 'vitest';
import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { showGenericDialog as showDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { confirm, showGenericDialog } from '../common/dialogs/project-dialogs.ts';
import { ProjectStore } from '../common/store/project-store.ts';
import { connectProjectDialogs, registerDialogField } from './connect-project-dialogs.tsx';
import { ProjectContext } from './project-context.ts';

vi.mock('../../ui/browser/dialog/message-box.tsx');
vi.mock('../../ui/browser/generic-dialog/show-generic-dialog.tsx');

beforeEach(connectProjectDialogs);

test('only Yes runs what was asked for; No, and closing the box, which answers No, do not', async () => {
    const [no, yes] = [vi.fn(), vi.fn()];
    // The box answers with the index of the pressed button: 1 is No for the first question, 0 is
    // Yes for the second.
    vi.mocked(showMessageBox).mockResolvedValueOnce(1).mockResolvedValueOnce(0);
    confirm('Delete it?', 'It is used.', no);
    confirm('Delete it?', 'It is used.', yes);
    // The answers come through promises, so the test waits for `yes`. The refused question was
    // asked first, so `no` is looked at only afterwards.
    await vi.waitFor(() => expect(yes).toHaveBeenCalled());
    expect(no).not.toHaveBeenCalled();
    expect(showMessageBox).toHaveBeenLastCalledWith(expect.objectContaining({ buttons: ['Yes', 'No'], cancelId: 1 }));
});

test('fields get the views that were registered for them, and these reach the project', () => {
    const store = ProjectStore.create({ type: 'project-editor' });
    store.newProject();
    const TypeField = () => <i>{useContext(ProjectContext).title}</i>;
    registerDialogField('value-type', TypeField);
    void showGenericDialog(store, { dialogDefinition: { title: 'New', fields: [{ name: 'a', type: 'value-type' }, { name: 'b', type: 'string' }] }, values: {} });
    const { dialogDefinition, opts } = vi.mocked(showDialog).mock.lastCall![0];
    // Only the type with a registered view is replaced; 'string' passes through.
    expect(dialogDefinition.fields.map(({ type }) => type)).toEqual([TypeField, 'string']);
    const Enclosure = opts!.fieldsEnclosureDiv as (props: { children: ReactNode }) => ReactNode;
    expect(renderToStaticMarkup(<Enclosure><TypeField /></Enclosure>)).toBe('<i>Untitled project</i>');
});
