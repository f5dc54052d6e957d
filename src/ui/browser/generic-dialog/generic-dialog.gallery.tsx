/*
 * Adds the field-list dialog to the gallery: as a dialog, in a floating panel, with a field that
 * throws, and embedded in the page. The first two share `FIELDS` and `VALUES` and pretend to send
 * something on OK, so that the progress line and its Abort button can be tried.
 */
import { validators } from '../../../base/common/validators.ts';
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { info, success } from '../toast/toast.tsx';
import { TableField } from './field-component.tsx';
import type { DialogField } from './dialog-fields.ts';
import { GenericDialog } from './generic-dialog.tsx';
import { showGenericDialog } from './show-generic-dialog.tsx';

const FIELDS: DialogField[] = [
    { name: 'userName', validators: [validators.required] },
    { name: 'frequency', unit: 'frequency', formText: 'Between 1 Hz and 10 MHz.' },
    { name: 'repeats', type: 'integer' },
    { name: 'shape', type: 'radio', enumItems: ['sine', 'square', 'triangle'] },
    { name: 'channel', type: 'enum', enumItems: [1, 2, { id: 3, label: 'External' }] },
    { name: 'level', type: 'range' },
    { name: 'output', type: 'boolean', checkboxStyleSwitch: true },
    { name: 'readings', type: TableField }
];
/**
 * The frequency has more digits than its text, "1.23457MHz", can show. Left unedited, it comes
 * back exact in the toast.
 */
const VALUES = { userName: 'Ana', frequency: 1_234_567, repeats: 3, shape: 'sine', channel: 2, level: 30, output: true, readings: { minimum: '1.2 V', maximum: '3.3 V' } };

const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));

/**
 * The toast shows the converted values. The empty second handler keeps a rejected promise from
 * being reported as unhandled.
 */
const show = (values: object, floating?: boolean) =>
    showGenericDialog({
        dialogDefinition: { title: 'Waveform', fields: FIELDS },
        values,
        opts: floating ? { floatingPanel: { id: 'gallery-fields', title: 'Waveform', width: 460, height: 420 } } : {},
        // Five parts of 400 ms take about two seconds. Abort is noticed at the next part, so up to
        // 400 ms later; the false returned then keeps the dialog open with the values in it.
        onOk: async ({ onProgress }) => {
            for (let step = 1; step <= 5; step++) {
                if (!onProgress('info', `Sending part ${step} of 5…`)) return false;
                await wait(400);
            }
            return true;
        }
    }).then(
        ({ values }) => success(JSON.stringify(values)),
        () => {}
    );

/** As a script may have it that others wrote. */
const FAULTY: DialogField = {
    name: 'level',
    // The model asks this while the dialog is being rendered, so the error comes up on opening and
    // not on OK.
    visible() {
        throw new Error('There is no "limits".');
    }
};
/**
 * The toast appears only if the promise is rejected, which shows that the error got as far as the
 * caller.
 */
const showFaulty = () => showGenericDialog({ dialogDefinition: { fields: [FAULTY] }, values: {} }).catch(() => info('The caller goes on.'));

addToGallery({
    title: 'Field-list dialog',
    states: {
        'As a dialog and in a panel': () => (
            <div className="gallery-row">
                <Opener text="Fields" onClick={() => show(VALUES)} />
                <Opener text="In a panel" onClick={() => show(VALUES, true)} />
                <Opener text="With a fault" onClick={showFaulty} />
            </div>
        ),
        'Embedded': () => (
            <div style={{ width: 420 }}>
                <GenericDialog embedded dialogDefinition={{ fields: FIELDS.slice(0, 4) }} values={VALUES} />
            </div>
        )
    }
});
