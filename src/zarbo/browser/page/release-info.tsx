/*
 * Compares the installed version with the latest one and offers what can be installed. It serves
 * the instrument's firmware and that of modules alike, so it knows nothing of how installing
 * works: the caller supplies the versions and an install callback, and the buttons call it with
 * the chosen version. The states without a latest version are settled first; past them come the
 * message, the main button and a table of other versions that the user can unfold.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { compareVersions } from '../../../base/common/versions.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Badge } from '../../../ui/browser/badge/badge.tsx';
import { classNames } from '../../../ui/browser/class-names.ts';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { byVersion } from '../../common/releases.ts';
import { downloads } from '../downloads.ts';
import type { ZarboInstrument } from '../zarbo-instrument.ts';

interface ReleaseInfoProps {
    zarboInstrument: ZarboInstrument;
    current: string;
    /**
     * Undefined covers both a lookup that is still running and one that brought nothing;
     * isLookingOnline tells them apart.
     */
    latest: string | undefined;
    /** Where the latest version is described. */
    notesAddress: string | undefined;
    /** What else can be installed. */
    otherVersions: readonly string[];
    /**
     * Called for upgrades and downgrades alike; its result isn't used, so the callback has to deal
     * with its own failures.
     */
    install: (version: string) => void;
    /** In place of the button, where the version can't be installed from here. */
    instructions?: ReactNode;
    isLarge?: boolean;
}

/** Whether there is newer firmware, and the buttons that install it. */
export const ReleaseInfo = observer(function ReleaseInfo(props: ReleaseInfoProps) {
    const { zarboInstrument, current, latest, notesAddress, otherVersions, install, instructions, isLarge } = props;
    // Stands before the early returns because React needs the same hooks to run on every render.
    const [isOpen, setOpen] = useState(false);
    // The loader is for the first lookup: once a latest version is known, it stays on screen while
    // a new lookup runs.
    if (zarboInstrument.isLookingOnline && latest === undefined) return <Loader size={16} />;
    // Without known downloads there was nowhere to look, so a missing version isn't reported as a
    // failure.
    if (latest === undefined) return downloads.isKnown ? <AlertDanger>Could not get info about the latest firmware version!</AlertDanger> : null;
    // An installed version that is ahead of the latest counts as up to date: 2.1 against 2.0 shows
    // no Upgrade button. Instructions are drawn under the same condition, and when given they take
    // the button's place.
    const isNewer = compareVersions(latest, current) > 0;
    // toSorted makes a copy, so the caller's array keeps its order.
    const others = otherVersions.toSorted(byVersion);
    return (
        <div className={classNames('release', isLarge && 'release-large')}>
            <div className="release-text">
                {isNewer ? <NewRelease version={latest} notesAddress={notesAddress} /> : <span className="release-latest">This is the latest firmware version!</span>}{' '}
                {isNewer && instructions}
                {others.length > 0 && (
                    <button type="button" className="action release-others" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
                        <Icon icon={isOpen ? 'material:expand_more' : 'material:chevron_right'} size={16} />
                        Other versions
                    </button>
                )}
            </div>
            {isNewer && !instructions && (
                <Button color="primary" size={isLarge ? 'large' : 'medium'} disabled={zarboInstrument.busy} onClick={() => install(latest)}>
                    Upgrade
                </Button>
            )}
            {isOpen && others.length > 0 && (
                <table className="release-versions">
                    <thead>
                        <tr>
                            <th>Version</th>
                            <th />
                        </tr>
                    </thead>
                    <tbody>
                        {others.map(version => (
                            <tr key={version}>
                                <td>{version}</td>
                                <td>
                                    <InstallButton isUpgrade={compareVersions(version, current) > 0} disabled={zarboInstrument.busy} onClick={() => install(version)} />
                                </td>
                            </tr>
                        ))}
                    </tbody>
                </table>
            )}
        </div>
    );
});

/**
 * Anything that isn't newer than the installed version is labelled a downgrade and coloured as a
 * danger. The remaining props go to Button as they are.
 */
const InstallButton = ({ isUpgrade, ...button }: { isUpgrade: boolean; disabled: boolean; onClick: () => void }) => (
    <Button size="small" color={isUpgrade ? 'primary' : 'danger'} {...button}>
        {isUpgrade ? 'Upgrade' : 'Downgrade'}
    </Button>
);

/**
 * Without an address the brackets go along with the link, and the sentence still ends in its full
 * stop.
 */
const NewRelease = ({ version, notesAddress }: { version: string; notesAddress: string | undefined }) => (
    <>
        <Badge isGood>New release!</Badge> A new firmware version <b>{version}</b> is available{notesAddress ? <> (<a href={notesAddress}>release notes</a>)</> : ''}.
    </>
);
