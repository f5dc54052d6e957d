/*
 * Shows the about box with canned answers, so that both outcomes of its check can be tried without
 * asking for real releases.
 */
import { addToGallery } from '../gallery/gallery.ts';
import { Opener } from '../gallery/opener.tsx';
import { showDialog } from '../dialog/show-dialog.tsx';
import { info } from '../toast/toast.tsx';
import { AboutBox } from './about-box.tsx';

/**
 * The first tag is no version number. Against 1.2.0, v1.10.0 is newer only if the parts are
 * compared as numbers.
 */
const show = (latest: string) =>
    showDialog(
        <AboutBox
            version="1.2.0"
            buildTime={async () => Date.UTC(2026, 2, 5, 10)}
            listReleases={async () => [{ tag_name: 'nightly-build' }, { tag_name: latest }]}
            openLink={url => info(url)}
        />
    );

addToGallery({
    title: 'About box',
    states: {
        'With and without a newer version': () => (
            <div className="gallery-row">
                <Opener text="Latest" onClick={() => show('v1.2.0')} />
                <Opener text="Newer" onClick={() => show('v1.10.0')} />
            </div>
        )
    }
});
