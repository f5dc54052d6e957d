/*
 * Input fields for the wizard's forms: one for a name, and two for paths with a button that opens
 * a file dialog. They keep no value of their own, but show the one they are given and report
 * changes through onChange. The path fields share one component and differ in the dialog they ask
 * for.
 */
import { Button } from '../../ui/browser/action/button.tsx';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { InputField } from '../../ui/browser/property/fields.tsx';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';

interface ChooserProps {
    id?: string | undefined;
    /**
     * Undefined means nothing has been entered. NameInput turns it into an empty text, because
     * React would otherwise treat the input as uncontrolled.
     */
    value: string | undefined;
    invalid?: boolean | undefined;
    onChange: (value: string) => void;
}

/** In a dialog it has the focus first. */
export const NameInput = ({ id, value = '', invalid, onChange }: ChooserProps) => (
    <input
        id={id}
        type="text"
        className="property-field"
        data-first-focus
        aria-invalid={invalid || undefined}
        value={value}
        onChange={event => onChange(event.target.value)}
    />
);

/** A path that can be typed or chosen. */
const PathInput = ({ choose, title, ...props }: ChooserProps & { title: string; choose: () => Promise<{ filePaths: string[] }> }) => (
    <div className="input-group">
        <InputField {...props} />
        <Button title={title} onClick={() => void choose().then(({ filePaths: [path] }) => path !== undefined && props.onChange(path))}>
            …
        </Button>
    </div>
);

/**
 * When the dialog answers with no path, onChange isn't called and the present value stays.
 */
export const DirectoryBrowserInput = (props: ChooserProps) => (
    <PathInput {...props} title="Select folder" choose={() => showOpenDialog({ properties: ['openDirectory'], defaultPath: props.value })} />
);

const FILTERS = [
    { name: 'QEL Project', extensions: ['qel-project'] },
    ALL_FILES
];

export const FileBrowserInput = (props: ChooserProps) => (
    <PathInput {...props} title="Select file" choose={() => showOpenDialog({ filters: FILTERS, defaultPath: props.value })} />
);
