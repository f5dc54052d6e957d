/*
 * Draws a page that shows one section of the gallery at a time, next to a list of them all. The
 * gallery imports run before the code below, so `gallerySections` holds what they added by the
 * time `Gallery` first renders; a piece that is not imported stays out of the list. From then on
 * the location decides: its query sets the theme at the start and `only` leaves the list out,
 * while its hash picks the section.
 */
import '../theme/base.css';
import '../icon/icon.gallery.tsx';
import '../about/about-box.gallery.tsx';
import '../action/action.gallery.tsx';
import '../alert/alert.gallery.tsx';
import '../badge/badge.gallery.tsx';
import '../dialog/dialog.gallery.tsx';
import '../file-dialog/file-dialog.gallery.tsx';
import '../generic-dialog/generic-dialog.gallery.tsx';
import '../header/header.gallery.tsx';
import '../property/property.gallery.tsx';
import '../toast/toast.gallery.tsx';
import '../list/list.gallery.tsx';
import '../empty-state/empty-state.gallery.tsx';
import '../guard-shown/guard-shown.gallery.tsx';
import '../drag/drag.gallery.tsx';
import '../tree/tree.gallery.tsx';
import '../table/table.gallery.tsx';
import '../splitter/splitter.gallery.tsx';
import '../docking/docking.gallery.tsx';
import '../side-dock/side-dock.gallery.tsx';
import '../tab-row/tab-row.gallery.tsx';
import '../code-editor/code-editor.gallery.tsx';
import '../rich-text/rich-text.gallery.tsx';
import './editor/editor.gallery.tsx';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { createRoot } from 'react-dom/client';
import { ignoreStrayInput } from '../dialog/stray-input.ts';
import { isDarkTheme, setDarkTheme } from '../theme/theme.ts';
import { container } from '../toast/toast.tsx';
import { gallerySections, sectionId } from './gallery.ts';
import './gallery.css';

ignoreStrayInput();
const parameters = new URLSearchParams(location.search);
// Only `?theme=dark` starts dark. Set ahead of the first render, so the checkbox already agrees
// with it.
setDarkTheme(parameters.get('theme') === 'dark');

const Gallery = observer(() => {
    const [hash, setHash] = useState(location.hash.slice(1));
    // A link in the list changes only the hash, which loads no page, so the new section has to
    // come in through this event.
    useEffect(() => {
        const update = () => setHash(location.hash.slice(1));
        addEventListener('hashchange', update);
        return () => removeEventListener('hashchange', update);
    }, []);
    // An empty or unknown hash gives the first section, so at least one must be registered.
    // "Field-list dialog" is found under `field-list-dialog`; of two titles with the same id the
    // first wins.
    const section = gallerySections.find(each => sectionId(each) === hash) ?? gallerySections[0]!;
    return (
        <div className="gallery">
            {!parameters.has('only') && (
                <nav className="gallery-list">
                    {gallerySections.map(each => (
                        <a key={each.title} href={`#${sectionId(each)}`} data-section={sectionId(each)} aria-current={each === section || undefined}>
                            {each.title}
                        </a>
                    ))}
                    <label>
                        <input type="checkbox" checked={isDarkTheme()} onChange={event => setDarkTheme(event.target.checked)} /> Dark theme
                    </label>
                </nav>
            )}
            <main className="gallery-content" key={section.title}>
                <h1>{section.title}</h1>
                {Object.entries(section.states).map(([name, State]) => (
                    <section key={name} aria-label={name}>
                        <h2>{name}</h2>
                        <State />
                    </section>
                ))}
            </main>
            {container}
        </div>
    );
});

createRoot(document.getElementById('Brivon_Content')!).render(<Gallery />);
