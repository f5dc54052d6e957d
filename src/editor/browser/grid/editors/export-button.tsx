import { chooseFileToSave } from '../../../../project/common/dialogs/project-dialogs.ts';
import { projectFiles } from '../../../../project/common/store/project-files.ts';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { info } from '../../../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../../../ui/common/file-dialog.ts';

interface Props {
    /** What the file holds, as its button says it: "Font". */
    content: string;
    getDefaultPath: () => string | undefined;
    read: () => Uint8Array | Promise<Uint8Array>;
}

/** Writes a file that the project holds to where the user wants it. */
export function ExportButton({ content, getDefaultPath, read }: Props) {
    const write = async () => {
        const defaultPath = getDefaultPath();
        const chosen = await chooseFileToSave({ ...(defaultPath && { defaultPath }), filters: [ALL_FILES] });
        if (!chosen) return;
        await projectFiles().write(chosen, await read());
        info(`${content} file exported.`);
    };
    return (
        <Button size="small" onClick={() => void tellFailure(write)}>
            {`Export ${content} File`}
        </Button>
    );
}
