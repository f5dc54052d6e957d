/*
 * Provides form rows for a path that the user types or picks in a dialog. The exported forms
 * differ only in the button's title and in the dialog that their choose function opens, which
 * starts from the current value. PathProperty reports a picked path through the same onChange as
 * typing, so the owner of the value needn't tell them apart.
 */
import { ALL_FILES } from '../../common/file-dialog.ts';
import { Button } from '../action/button.tsx';
import { showOpenDialog } from './show-file-dialog.tsx';
import { InputProperty } from '../property/input-property.tsx';
import type { PropertyProps } from '../property/property-list.tsx';

interface PathPropertyProps extends PropertyProps<string> {
    buttonTitle: string;
    choose: () => Promise<{ filePaths: string[] }>;
}

/** A path that can be typed or chosen. */
function PathProperty({ buttonTitle, choose, ...props }: PathPropertyProps) {
    const onClick = async () => {
        const { filePaths } = await choose();
        // A cancelled dialog answers with an empty list, so the check leaves the present value
        // alone.
        if (filePaths[0] !== undefined) props.onChange?.(filePaths[0]);
    };
    const button = (
        <Button title={buttonTitle} onClick={() => void onClick()}>
            …
        </Button>
    );
    return <InputProperty {...props} type="text" inputGroupButton={button} />;
}

export const FileInputProperty = (props: PropertyProps<string>) => (
    <PathProperty {...props} buttonTitle="Select file" choose={() => showOpenDialog({ filters: [ALL_FILES], defaultPath: props.value })} />
);

/** @contract */
export const AbsoluteFileInputProperty = FileInputProperty;

export const AbsoluteDirectoryInputProperty = (props: PropertyProps<string>) => (
    <PathProperty
        {...props}
        buttonTitle="Select folder"
        choose={() => showOpenDialog({ properties: ['openDirectory'], defaultPath: props.value })}
    />
);
