/*
 * Shows the selected extension: picture, texts, a choice of versions, the buttons for what can be
 * done with it, and the sections that features add. `DetailsView` takes the versions from the
 * store, settles which one to show and hands that one to the other components. Choosing a version
 * changes only local state here; the buttons call the manager's actions. Picture, texts and
 * sections each have a guard of their own, while the buttons stand outside of them.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useId, useState } from 'react';
import { extensionFailures, tryLoadExtensionCode } from '../../platform/browser/extensions/extensions.ts';
import { type ExtensionDescriptor, getExtensionTitle, INSTRUMENT_EXTENSION_TYPE } from '../../platform/common/extensions/extension-descriptor.ts';
import { TextAction } from '../../ui/browser/action/actions.tsx';
import { Button } from '../../ui/browser/action/button.tsx';
import { EmptyState } from '../../ui/browser/empty-state/empty-state.tsx';
import { GuardShown } from '../../ui/browser/guard-shown/guard-shown.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { type ExtensionVersions, getFullDescription, hasNewVersion, isInstalled } from '../common/extensions-versions.ts';
import { ExtensionPicture } from './extension-picture.tsx';
import { ExtensionSections } from './extension-sections.tsx';
import { extensionsManagerStore as store } from './extensions-manager-store.ts';
import { handleChangeImage, handleExport, handleInstall, handleUninstall } from './manager-actions.ts';

/** One version of the selected extension, at first the installed or the latest one. */
export const DetailsView = observer(function DetailsView() {
    const versions = store.selectedExtensionVersions;
    // The choice holds until another extension is selected or something about this one has changed.
    const [choice, choose] = useState<{ versions: ExtensionVersions; version: string }>();
    // Comes after the hooks, because React needs the same hooks to run in each render, with or
    // without a selection.
    if (!versions) return <EmptyState text="Select an extension to see what it brings." />;
    // The choice counts only for the very object it was made on. Choose 1.2 of one extension and
    // then select another: `versions` is a different object, so the old choice is ignored without
    // being cleared. The store therefore has to return the same object while nothing changes, or
    // choices would be lost at the next render.
    const chosen = choice?.versions === versions ? store.getSelectedExtensionByVersion(choice.version) : undefined;
    // Also the way out when the chosen version can't be found any more.
    const extension = chosen ?? versions.versionInFocus;
    return (
        <article className="extension-details" aria-label={getExtensionTitle(extension)}>
            <header>
                <div className="extension-details-picture">
                    <Guarded part="picture" extension={extension}>
                        <ExtensionPicture extension={extension} size={256} />
                    </Guarded>
                    {isInstalled(extension) && extension.extensionType === INSTRUMENT_EXTENSION_TYPE && (
                        <TextAction text="Change image" title="Change image" onClick={() => void handleChangeImage()} />
                    )}
                </div>
                <div className="extension-details-text">
                    <Guarded part="description" extension={extension}>
                        <h2>{getExtensionTitle(extension)}</h2>
                        <VersionChoice versions={versions} selected={extension} onSelect={version => choose({ versions, version })} />
                        <Description extension={extension} />
                        <div>{extension.author}</div>
                        <small className="extension-details-id">{extension.id}</small>
                        {isInstalled(extension) && <Failure extension={extension} />}
                    </Guarded>
                    <Buttons versions={versions} extension={extension} />
                </div>
            </header>
            <Guarded part="content" extension={extension}>
                <ExtensionSections extension={extension} />
            </Guarded>
        </article>
    );
});

interface GuardedProps {
    /**
     * Goes into the guard's id and into the name shown to the user, as in `Its picture`.
     */
    part: string;
    extension: ExtensionDescriptor;
    children: ReactNode;
}

/** Whatever stops the window, the extension can be uninstalled. */
function Guarded({ part, extension, children }: GuardedProps) {
    // The id holds both the part and the extension, so one that fails is told apart from the other
    // parts and from the same part of other extensions.
    return (
        <GuardShown id={`extensions/${part} ${extension.id}`} name={`Its ${part}`}>
            {children}
        </GuardShown>
    );
}

interface VersionChoiceProps {
    versions: ExtensionVersions;
    selected: ExtensionDescriptor;
    onSelect: (version: string) => void;
}

/**
 * The list shows what `selected` says and only reports a change; `DetailsView` stores it and
 * passes the new version back. The options have no `value`, so the browser reports their text,
 * which is the version.
 */
function VersionChoice({ versions, selected, onSelect }: VersionChoiceProps) {
    const id = useId();
    return (
        <div className="extension-versions">
            <label htmlFor={id}>Versions:</label>
            <select id={id} value={selected.version} onChange={event => onSelect(event.target.value)}>
                {versions.allVersions.map(({ version }) => (
                    <option key={version}>{version}</option>
                ))}
            </select>
        </div>
    );
}

function Description({ extension }: { extension: ExtensionDescriptor }) {
    const text = getFullDescription(extension);
    return text ? <p className="extension-description selectable">{text}</p> : null;
}

/** Says why an installed extension does nothing. Until now nobody may have asked for its code. */
const Failure = observer(function Failure({ extension }: { extension: ExtensionDescriptor }) {
    // `void` keeps the result from React, which would take a returned value for a cleanup
    // function. It runs again when another extension object is shown.
    useEffect(() => void tryLoadExtensionCode(extension), [extension]);
    // Failures are kept by id and not by version, which is why `DetailsView` shows this for the
    // installed version only.
    const reason = extensionFailures.get(extension.id);
    return reason === undefined ? null : (
        <p role="alert" className="extension-failure selectable">
            <Icon icon="material:error_outline" size={18} /> This extension can't be used: {reason}
        </p>
    );
});

/**
 * Install, Update and Replace exclude each other. With 1.0 installed and 1.2 published, 1.0 offers
 * Update and 1.2 offers Replace, both beside Uninstall; with nothing installed there is only
 * Install. Export depends on the extension alone and can join any of these.
 */
function Buttons({ versions, extension }: { versions: ExtensionVersions; extension: ExtensionDescriptor }) {
    // Compared below by identity, so the extension shown has to be the very object held in
    // `versions`, not a copy with the same version.
    const { installedVersion } = versions;
    const install = () => void handleInstall(extension);
    return (
        <div className="extension-buttons">
            {!installedVersion && (
                <Button color="primary" title="Install extension" onClick={install}>
                    Install
                </Button>
            )}
            {extension === installedVersion && hasNewVersion(versions) && (
                <Button color="primary" title="Update extension to the latest version" onClick={install}>
                    Update
                </Button>
            )}
            {installedVersion && extension !== installedVersion && (
                <Button color="primary" title="Replace installed extension with selected version" onClick={install}>
                    Replace
                </Button>
            )}
            {installedVersion && (
                <Button color="danger" title="Uninstall extension" onClick={() => void handleUninstall()}>
                    Uninstall
                </Button>
            )}
            {extension.isEditable && extension.isDirty && (
                <Button title="Export extension" onClick={() => void handleExport()}>
                    Export
                </Button>
            )}
        </div>
    );
}
