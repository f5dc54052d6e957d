/*
 * Joins a button to a text row, so that a path can be typed or picked. Both ways end in the same
 * `onChange`, and the caller keeps the value.
 */
import { Button } from '../action/button.tsx';
import { showOpenDialog } from '../file-dialog/show-file-dialog.tsx';
import { InputProperty } from './input-property.tsx';
import type { PropertyProps } from './property-list.tsx';

const ALL_FILES = [{ name: 'All Files', extensions: ['*'] }];

/** A path that can be typed or chosen in the open dialog. */
export function FileInputProperty(props: PropertyProps<string>) {
    const choose = async () => {
        // The dialog gets the present value as its default path. Without a first path nothing is
        // reported and the old value stays; of several, the first counts.
        const { filePaths } = await showOpenDialog({ filters: ALL_FILES, defaultPath: props.value });
        if (filePaths[0] !== undefined) props.onChange?.(filePaths[0]);
    };
    return (
        <InputProperty
            {...props}
            type="text"
            inputGroupButton={
                <Button title="Select file" onClick={() => void choose()}>
                    …
                </Button>
            }
        />
    );
}

export const AbsoluteFileInputProperty = FileInputProperty;
