/*
 * Draws a table of the modules in the slots, with the firmware state of each, and a button that
 * uploads pinout pages. What was read from a module comes from its record, while busy state and
 * installing belong to the Module itself. Each row hands its versions to ReleaseInfo, the same
 * component that serves the instrument's own firmware, and gets back the version to install
 * through a callback.
 */
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { downloads } from '../downloads.ts';
import type { Module } from '../module.ts';
import { uploadPinoutPages } from '../upload-pinout-pages.ts';
import type { ZarboInstrument } from '../zarbo-instrument.ts';
import { ReleaseInfo } from './release-info.tsx';
import { Section, SectionLoader } from './section.tsx';

/** What is in the slots. */
export const ModulesSection = observer(function ModulesSection({ zarboInstrument }: { zarboInstrument: ZarboInstrument }) {
    // Missing modules and an empty array differ: the first shows the alert, the second a table
    // with just its header. The refresh is tested first, so the alert doesn't appear while modules
    // are still being read.
    const { instrument, modules, refreshInProgress, busy } = zarboInstrument;
    // False both when no addresses are known and when the list of pages is empty, so the upload
    // button appears only if there is something to upload.
    const hasPages = Boolean(downloads.addresses?.PINOUT_PAGES.length);
    return (
        <Section title="Modules">
            {refreshInProgress ? (
                <SectionLoader />
            ) : modules ? (
                <>
                    <table className="modules">
                        <thead>
                            <tr>
                                {['Slot #', 'Model', 'Revision', 'Firmware', ''].map(name => (
                                    <th key={name}>{name}</th>
                                ))}
                            </tr>
                        </thead>
                        <tbody>
                            {modules.map(module => (
                                <ModuleItem key={module.key} module={module} />
                            ))}
                        </tbody>
                    </table>
                    {instrument.isConnected && hasPages && (
                        <div className="start-section-end">
                            <Button color="primary" className="button-tinted" disabled={busy} onClick={() => void uploadPinoutPages(zarboInstrument)}>
                                Upload Pinout Pages
                            </Button>
                        </div>
                    )}
                </>
            ) : (
                <AlertDanger>Failed to get modules info from the instrument!</AlertDanger>
            )}
        </Section>
    );
});

/**
 * The record can be drawn without a connection, so the table keeps what was last known; just the
 * release cell needs a connected instrument.
 */
const ModuleItem = observer(function ModuleItem({ module }: { module: Module }) {
    const { slotIndex, moduleType, moduleRevision, firmwareVersion } = module.record;
    return (
        <tr>
            <td>{slotIndex}</td>
            <td>{moduleType}</td>
            <td>{moduleRevision}</td>
            <td>{firmwareVersion}</td>
            <td>{module.instrument.isConnected && <ModuleRelease module={module} />}</td>
        </tr>
    );
});

/**
 * Being busy is tested before anything else, so the loader replaces the release info and its
 * buttons for as long as the module is being worked on.
 */
const ModuleRelease = observer(function ModuleRelease({ module }: { module: Module }) {
    const { zarboInstrument, latestVersion: latest, record } = module;
    const { moduleType, firmwareVersion: current, allReleases } = record;
    if (module.busy) return <Loader size={16} />;
    if (!module.hasFirmware) return null;
    // The link uses the tag of the release whose version is the latest, so version 1.2 tagged
    // "v1.2" ends in "/tag/v1.2"; without a matching release the version itself is used. While
    // latest is undefined the address is meaningless, but ReleaseInfo returns before drawing it.
    // The other versions leave out both the latest and the installed one: of 1.0, 1.1 and 1.2,
    // with 1.0 installed, 1.1 remains.
    const notes = downloads.addressOf('MODULE_FIRMWARE_RELEASES_PAGE', moduleType);
    return (
        <ReleaseInfo
            zarboInstrument={zarboInstrument}
            current={current}
            latest={latest}
            notesAddress={notes && `${notes}/tag/${allReleases.find(({ version }) => version === latest)?.tag ?? latest}`}
            otherVersions={allReleases.map(({ version }) => version).filter(version => version !== latest && version !== current)}
            install={version => void module.updateModuleFirmware(version)}
        />
    );
});
