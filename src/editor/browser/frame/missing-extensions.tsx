import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import { findInstallable, installMissingExtensions } from './install-extensions.ts';
import './missing-extensions.css';

/** Stands in place of the editor while a project lacks extensions that it names. */
export const MissingExtensions = observer(function MissingExtensions({ session }: { session: EditorSession }) {
    const names = session.store.project!.missingExtensions;
    const installable = names.filter(findInstallable);
    const install = (wanted: readonly string[]) => void installMissingExtensions(session, wanted);
    return (
        <section className="missing-extensions">
            <h2>{names.length > 1 ? 'Install missing extensions:' : 'Install missing extension:'}</h2>
            <ul>
                {names.map(name => (
                    <li key={name}>
                        <span>{name}</span>
                        {installable.includes(name) ? (
                            <Button color="primary" size="small" onClick={() => install([name])}>
                                Install
                            </Button>
                        ) : (
                            <em>Unknown extension</em>
                        )}
                    </li>
                ))}
            </ul>
            <footer>
                <Button size="small" onClick={() => runInAction(() => (session.missingExtensionsResolved = true))}>
                    Edit Project
                </Button>
                {installable.length > 0 && (
                    <Button color="primary" size="small" onClick={() => install(installable)}>
                        Install All
                    </Button>
                )}
            </footer>
        </section>
    );
});
