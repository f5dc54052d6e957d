/*
 * Draws the MicroPython scripts with a version selector and the actions that fit the state of
 * each. The selector writes the choice into the shared ZarboInstrument, Script derives its
 * selected version and its can... flags from that, and the observers redraw the buttons to match.
 * The buttons then call the script's own install or uninstall, which act on the version selected
 * at that moment.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Button } from '../../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import type { Script } from '../script.ts';
import { canInstallAllScripts, installAllScripts } from '../whole-instrument.ts';
import type { ZarboInstrument } from '../zarbo-instrument.ts';
import { RowButton } from './row-button.tsx';
import { Section, SectionLoader } from './section.tsx';

/** The scripts that are on the instrument or offered for it. */
export const ScriptsSection = observer(function ScriptsSection({ zarboInstrument }: { zarboInstrument: ZarboInstrument }) {
    const { refreshInProgress, scriptsOnInstrumentFetchError, scripts } = zarboInstrument;
    // The test runs during rendering, so the button comes and goes with the state it reads.
    const titleControls = canInstallAllScripts(zarboInstrument) && (
        <Button size="small" color="primary" className="button-tinted" onClick={() => void installAllScripts(zarboInstrument)}>
            Install All
        </Button>
    );
    return (
        <Section title="MicroPython Scripts" titleControls={titleControls}>
            {refreshInProgress ? (
                <SectionLoader />
            ) : (
                <>
                    {scriptsOnInstrumentFetchError && <AlertDanger>Failed to get info about scripts on the instruments!</AlertDanger>}
                    <ul className="start-rows">
                        {scripts.map(script => (
                            <ScriptsSectionListItem key={script.key} script={script} />
                        ))}
                    </ul>
                </>
            )}
        </Section>
    );
});

/**
 * A script that isn't in the catalog has no versions, so it gets no selector, though it can still
 * be uninstalled.
 */
const ScriptsSectionListItem = observer(function ScriptsSectionListItem({ script }: { script: Script }) {
    const { name, description, versions } = script;
    return (
        <li>
            <div className="start-row-text">
                <b title={name}>{name}</b>
                <div title={description}>{description}</div>
            </div>
            {versions.length > 0 && <SelectScriptVersion script={script} />}
            <div className="start-row-actions start-row-actions-wide">{script.busy ? <Loader size={16} /> : <ScriptActions script={script} />}</div>
        </li>
    );
});

/**
 * The choice is kept by script name on the ZarboInstrument rather than in the row, because rows
 * are made anew and would lose it. Reading it back, Script ignores a version that is no longer
 * offered and falls back to the latest. An asterisk marks the installed version unless it is the
 * latest: with 1.2, 1.1 and 1.0 offered and 1.1 installed, the option reads "1.1*".
 */
const SelectScriptVersion = observer(function SelectScriptVersion({ script }: { script: Script }) {
    const { name, versions, selectedVersion, latestVersion, installedVersion, zarboInstrument } = script;
    return (
        <label className="script-version">
            Version:
            <select value={selectedVersion} onChange={({ target }) => runInAction(() => zarboInstrument.chosenVersions.set(name, target.value))}>
                {versions.map(({ version }) => (
                    <option key={version} value={version}>
                        {version}
                        {version === installedVersion && version !== latestVersion && '*'}
                    </option>
                ))}
            </select>
        </label>
    );
});

/**
 * Install, Update and Replace all run the same install; the flags just pick the label. With 1.1
 * installed, selecting 1.2 offers Update, 1.0 offers Replace, and 1.1 leaves Uninstall alone. The
 * same holds when the installed version isn't known, since the comparison then gives 0.
 */
const ScriptActions = observer(function ScriptActions({ script }: { script: Script }) {
    // install and uninstall can be taken off the script because they are arrow functions that keep
    // their own this.
    const { canInstall, canUninstall, canUpdate, canReplace, install, uninstall, zarboInstrument } = script;
    const disabled = zarboInstrument.busy;
    return (
        <>
            {canInstall && <RowButton isRecommended text="Install" disabled={disabled} onClick={install} />}
            {canUninstall && <RowButton text="Uninstall" disabled={disabled} onClick={uninstall} />}
            {canUpdate && <RowButton isRecommended text="Update" disabled={disabled} onClick={install} />}
            {canReplace && <RowButton isRecommended text="Replace" disabled={disabled} onClick={install} />}
        </>
    );
});
