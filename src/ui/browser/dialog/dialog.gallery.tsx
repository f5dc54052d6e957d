import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { DialogFrame } from './dialog-frame.tsx';
import { Dialog } from './dialog.tsx';
import type { FloatingPanelOptions } from './floating-panel.ts';
import { confirm, confirmSave, confirmWithCare, error, info } from './message-box.tsx';
import { showDialog } from './show-dialog.tsx';

const wait = (time: number) => new Promise(resolve => setTimeout(resolve, time));

function NameDialog({ size }: { size?: string }) {
    const accept = async () => {
        await wait(600);
        return true;
    };
    return (
        <Dialog title="Rename instrument" size={size} onOk={accept} additionalButtons={[{ id: 'help', type: 'secondary', text: 'Open another', onClick: () => showDialog(<NameDialog />) }]}>
            <label>
                Name <input defaultValue="Bench supply" />
            </label>
        </Dialog>
    );
}

const openPanel = (title: string, options: Partial<FloatingPanelOptions> = {}) => {
    const [panel] = showDialog(
        <Dialog modal={false} onOk={() => panel!.close()} onCancel={() => panel!.close()}>
            <div style={{ padding: 12 }}>
                <input defaultValue="In a panel" />
            </div>
        </Dialog>,
        { floatingPanel: { id: `gallery-${title}`, title, width: 420, height: 260, ...options } }
    );
};

addToGallery({
    title: 'Dialogs',
    states: {
        'Dialogs': () => (
            <div className="gallery-row">
                <Opener text="Dialog" onClick={() => showDialog(<NameDialog />)} />
                <Opener text="Small" onClick={() => showDialog(<NameDialog size="small" />)} />
                <Opener text="Large" onClick={() => showDialog(<NameDialog size="large" />)} />
                <Opener text="Modal panel" onClick={() => openPanel('Properties')} />
                <Opener text="Modeless panel" onClick={() => openPanel('Notes', { modeless: true })} />
                <Opener text="Panel that can be put aside" onClick={() => openPanel('Simulator', { modeless: true, controls: ['fold', 'close'] })} />
            </div>
        ),
        'Message boxes': () => (
            <div className="gallery-row">
                <Opener text="Information" onClick={() => info('The list was exported.', 'It has 1,024 points.')} />
                <Opener text="Error" onClick={() => error('The instrument does not answer.', 'Check the cable and the address.')} />
                <Opener text="Question" onClick={() => confirm('Delete the shortcut?', 'This can be undone.', () => {})} />
                <Opener text="Question of trust" onClick={() => confirmWithCare('Trust "bench.db"?', 'Its instruments connect by themselves. Agree if you know who made it.')} />
                <Opener text="Save question" onClick={() => confirmSave({ description: '', saveCallback() {}, dontSaveCallback() {}, cancelCallback() {} })} />
            </div>
        ),
        'Content of a floating panel': () => (
            <div style={{ display: 'flex', width: 420, height: 160, border: '1px solid var(--border)' }}>
                <DialogFrame modal={false} onCancel={() => {}} buttons={[{ id: 'ok', type: 'primary', text: 'OK', onClick() {} }]}>
                    <p style={{ padding: 12 }}>The free height scrolls, the buttons stay.</p>
                </DialogFrame>
            </div>
        )
    }
});
