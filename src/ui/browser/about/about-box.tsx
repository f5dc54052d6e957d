/*
 * Shows the program's version and build date, and looks for a newer release when the user asks.
 * Everything from outside comes in through the props, so the box itself knows neither the main
 * process nor the network. A check moves from the button through listReleases and latestVersion
 * into the state, from which the status line is drawn. Failures go to the console and not to the
 * user.
 */
import { useEffect, useState, type ReactNode } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { delay } from '../../../base/common/delay.ts';
import { compareVersions } from '../../../base/common/versions.ts';
import { latestVersion, PRODUCT_LINKS, releaseLink } from '../../common/about.ts';
import { Button } from '../action/button.tsx';
import { Dialog } from '../dialog/dialog.tsx';
import { Loader } from '../loader/loader.tsx';
import { ProductLogo } from './product-logo.tsx';
import './about-box.css';

export interface AboutBoxProps {
    version: string;
    /** When the running program was built; milliseconds since 1970. */
    buildTime: () => Promise<number>;
    /**
     * The answer is untyped here; latestVersion has to make sense of it.
     */
    listReleases: () => Promise<unknown>;
    /** Opens an address in the system's browser. */
    openLink: (url: string) => void;
}

/** A check that ends at once would only flicker. */
const SHORTEST_CHECK = 1000;

export function AboutBox({ version, buildTime, listReleases, openLink }: AboutBoxProps) {
    const [built, setBuilt] = useState<number>();
    const [isChecking, setChecking] = useState(false);
    // Undefined until a check has found something, and until then the status line is empty. With
    // version 1.2.0, a find of 1.10.0 offers the download, while 1.2.0 says that this is the
    // latest.
    const [latest, setLatest] = useState<string>();

    useEffect(() => {
        // Asked once, when the box appears. If it fails, the date stays blank and the rest works
        // on.
        buildTime().then(setBuilt, error => console.error(error));
    }, []);

    const check = async () => {
        setChecking(true);
        // Started before the request so that both run side by side: an answer after 300 ms waits
        // another 700, one after 1500 ms does not wait at all.
        const shortest = delay(SHORTEST_CHECK);
        try {
            const found = latestVersion(await listReleases());
            // The finally block still ends the check, and what an earlier check has found stays in
            // view.
            if (found === undefined) return;
            await shortest;
            setLatest(found);
        } catch (error) {
            console.error(error);
        } finally {
            setChecking(false);
        }
    };
    const link = (url: string, text: ReactNode) => (
        <a
            href={url}
            onClick={event => {
                // Without this the window itself would go to the address.
                event.preventDefault();
                openLink(url);
            }}
        >
            {text}
        </a>
    );
    return (
        <Dialog label="About Brivon" className="about-box" cancelButtonText="Close">
            <div className="about-box-content">
                <ProductLogo />
                <div>
                    Version {version} ({link(releaseLink(version), 'release notes')})
                </div>
                <div>Build date {built !== undefined && formatDateTimeLong(built)}</div>
                <div className="about-box-latest" role="status">
                    {isChecking ? (
                        <>
                            <Loader size={20} /> Checking for updates...
                        </>
                    ) : (
                        latest !== undefined &&
                        (compareVersions(latest, version) > 0 ? (
                            <span>
                                There is a newer version {latest} ({link(releaseLink(latest), 'download')})
                            </span>
                        ) : (
                            'You have the latest version'
                        ))
                    )}
                </div>
                <Button disabled={isChecking} onClick={check}>
                    Check for Updates
                </Button>
                <div>
                    {link(PRODUCT_LINKS.home, 'Home')} | {link(PRODUCT_LINKS.sourceRepository, 'GitHub')}
                </div>
            </div>
        </Dialog>
    );
}
