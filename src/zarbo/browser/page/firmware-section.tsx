/*
 * Draws the firmware part of the start page: the installed version in the title, a menu that loads
 * firmware from a local file, and below it the state of the online release. The title menu and the
 * body check the instrument's flags separately, so one can be absent while the other is drawn. The
 * body prepares versions, addresses and an install callback, and leaves the drawing and the choice
 * of buttons to ReleaseInfo.
 */
import { observer } from 'mobx-react-lite';
import { compareVersions } from '../../../base/common/versions.ts';
import { DropdownIconAction, DropdownItem } from '../../../ui/browser/action/dropdown-actions.tsx';
import { downloads } from '../downloads.ts';
import { upgradeMasterFirmwareToVersion, upgradeMasterFirmwareWithLocalFile } from '../upgrade-master-firmware.ts';
import type { ZarboInstrument } from '../zarbo-instrument.ts';
import { ReleaseInfo } from './release-info.tsx';
import { Section, SectionLoader } from './section.tsx';

/** Older firmware can't take another one over by itself. */
const FIRST_UPGRADABLE = '1.7.1';

/**
 * The limit itself passes: 1.7.1 compares as 0 and is upgradable, while 1.7.0 compares below 0 and
 * isn't.
 */
const isUpgradable = (version: string) => compareVersions(version, FIRST_UPGRADABLE) >= 0;

interface SectionProps {
    zarboInstrument: ZarboInstrument;
}

/** The firmware of the instrument itself. */
export const FirmwareVersionSection = observer(function FirmwareVersionSection({ zarboInstrument }: SectionProps) {
    const { instrument, mcu, busy } = zarboInstrument;
    // While the instrument is disconnected or busy this is false and React draws nothing, so no
    // second load can be started from this menu during other work.
    const titleControls = instrument.isConnected && !busy && (
        <DropdownIconAction icon="material:more_vert" iconSize={16} title="Load firmware from the file on the local disk">
            <DropdownItem text="Load firmware ..." onClick={() => void upgradeMasterFirmwareWithLocalFile(zarboInstrument)} />
        </DropdownIconAction>
    );
    return (
        <Section title={`Firmware version ${mcu.firmwareVersion}`} titleControls={titleControls}>
            <MasterRelease zarboInstrument={zarboInstrument} />
        </Section>
    );
});

/**
 * The order of the checks matters. The upload is tested before the connection, so the loader stays
 * even if the instrument drops its connection while taking new firmware; the other way round the
 * section would go blank.
 */
const MasterRelease = observer(function MasterRelease({ zarboInstrument }: SectionProps) {
    const { instrument, mcu, refreshInProgress, isUploadingMasterFirmware } = zarboInstrument;
    if (isUploadingMasterFirmware) return <SectionLoader />;
    if (!instrument.isConnected) return null;
    if (refreshInProgress) return <SectionLoader />;
    const { firmwareVersion: current = '', latestFirmwareVersion: latest, allReleases = [] } = mcu;
    // When downloads are known but the latest version isn't, control goes on to ReleaseInfo, which
    // shows a loader or an alert for that case.
    if (latest === undefined && !downloads.isKnown) return <p className="start-note">Newer firmware and scripts are not known: the settings name no downloads for this instrument.</p>;
    const notes = downloads.addressOf('FIRMWARE_RELEASES_PAGE');
    const tags = allReleases.map(({ tag_name: tag }) => tag);
    // Judges the installed version, while the filter below judges each offered one. With 1.8.0
    // installed and tags 1.9.0, 1.8.0, 1.7.1 and 1.6.0, the others are 1.9.0 and 1.7.1. With 1.7.0
    // installed the list is empty and the instructions take the place of the button.
    const canUpgrade = isUpgradable(current);
    return (
        <ReleaseInfo
            isLarge
            zarboInstrument={zarboInstrument}
            current={current}
            latest={latest}
            notesAddress={notes && `${notes}/tag/${latest}`}
            otherVersions={canUpgrade ? tags.filter(tag => isUpgradable(tag) && compareVersions(tag, current) !== 0) : []}
            install={version => void upgradeMasterFirmwareToVersion(zarboInstrument, version)}
            instructions={!canUpgrade && <Instructions address={downloads.addressOf('FIRMWARE_UPGRADE_PAGE')} />}
        />
    );
});

/**
 * Follows the sentence about the new release inside ReleaseInfo, so either text has to read as its
 * continuation.
 */
const Instructions = ({ address }: { address: string | undefined }) =>
    address ? (
        <>
            Follow <a href={address}>this instructions</a> how to install it.
        </>
    ) : (
        'It has to be installed by hand.'
    );
