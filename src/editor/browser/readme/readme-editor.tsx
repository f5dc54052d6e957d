/*
 * Shows the project's readme file as formatted text. The path comes from the property of the
 * edited object, a hook reads the file whenever that path changes, and the result decides between
 * text, a hint and nothing at all.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useState } from 'react';
import { Readme } from '../../../assets/common/readme/readme.ts';
import { getFolderName } from '../../../base/common/file-names.ts';
import { MarkdownText } from '../../../project/browser/markdown/markdown-text.tsx';
import { resolvePath } from '../../../project/common/store/file-paths.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerSingleObjectEditor, useSelection } from '../session/editors/single-object-editor.ts';
import './readme-editor.css';

/** The file that tells what the project is. Which one it is stands in the property grid. */
const ReadmeEditor = observer(function ReadmeEditor({ editor }: { editor: Editor }) {
    const { store } = useEditorSession();
    const { readmeFile } = editor.object as Readme;
    const select = useSelection(editor);
    // Without a chosen file this stays empty, and the hook below answers with empty text without
    // reading anything.
    const path = readmeFile && store.getAbsoluteFilePath(readmeFile);
    const text = useText(path);
    const { openedPath } = store;
    // Pictures are looked up from the folder of the readme, not from that of the project. The
    // object is memoised so that its identity changes only with one of the two paths.
    const owner = useMemo(() => ({ openedPath, findPicture: (source: string) => resolvePath(getFolderName(path ?? ''), source) }), [openedPath, path]);
    // Undefined text means that reading goes on, and leaves the space blank, so no hint flashes up
    // before the text. Empty text brings a hint, which depends on whether a file was chosen.
    return (
        <div className="readme" tabIndex={0} role="document" aria-label="Readme" data-first-focus onFocus={select}>
            {text ? (
                <MarkdownText text={text} owner={owner} />
            ) : (
                text !== undefined && <EmptyState text={readmeFile ? `There is nothing to read in "${readmeFile}".` : 'Choose the readme file in the properties.'} />
            )}
        </div>
    );
});

/** Nothing while it is being read; empty when that has failed. */
function useText(path: string | undefined): string | undefined {
    // The text is kept with its path, so that it can be told whether it belongs to the file wanted
    // now.
    const [read, setRead] = useState<{ path: string; text: string }>();
    useEffect(() => {
        if (!path) return;
        // If the path changes from A to B while A is being read, the cleanup clears this flag, and
        // a late answer for A can't replace the text of B.
        let isWanted = true;
        const show = (text: string) => isWanted && setRead({ path, text });
        projectFiles()
            .read(path)
            .then(
                bytes => show(new TextDecoder().decode(bytes)),
                error => {
                    console.error(`The readme can't be read:`, error);
                    show('');
                }
            );
        return () => void (isWanted = false);
    }, [path]);
    if (!path) return '';
    // Right after a change of path the state still holds the old file; until the new one arrives
    // the answer is undefined.
    return read?.path === path ? read.text : undefined;
}

registerSingleObjectEditor(Readme.classInfo, ReadmeEditor);
