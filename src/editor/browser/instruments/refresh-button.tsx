import { observer } from 'mobx-react-lite';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { useEditorSession } from '../session/editor-session.ts';

/** Reads the manual in the documentation folder again; only there while the project has one. */
export const RefreshButton = observer(function RefreshButton({ title, onClick }: { title: string; onClick: (store: ProjectStore) => void }) {
    const { store } = useEditorSession();
    if (!store.project!.settings.general.commandsDocFolder || store.runtime) return null;
    return <IconAction icon="material:refresh" iconSize={16} title={title} onClick={() => onClick(store)} />;
});
