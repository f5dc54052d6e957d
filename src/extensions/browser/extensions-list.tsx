/*
 * Shows the extensions as a list beside the details of the selected one, either on the page or in
 * a dialog. Both use the same docking layout, the page the provided model itself and the dialog a
 * copy. The two sides don't know each other: a click in the list selects in the store, and the
 * details follow from there.
 */
import type { Model } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { providedFunction } from '../../base/common/provided.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import { Badge } from '../../ui/browser/badge/badge.tsx';
import { DockingLayoutContainer } from '../../ui/browser/docking/docking-layout-container.tsx';
import { layoutFromJson, layoutToJson } from '../../ui/browser/docking/layout-json.ts';
import { EmptyState } from '../../ui/browser/empty-state/empty-state.tsx';
import { GuardShown } from '../../ui/browser/guard-shown/guard-shown.tsx';
import { List } from '../../ui/browser/list/list.tsx';
import { DetailsView } from './extension-details.tsx';
import { ExtensionPicture } from './extension-picture.tsx';
import { extensionsManagerStore as store } from './extensions-manager-store.ts';
import './extensions.css';

/** The home window keeps the widths of the list and the details. */
export const [getExtensionsLayout, provideExtensionsLayout] = providedFunction<() => Model>(() => {
    // Throws instead of returning an empty layout, so a missing provider shows up at the first
    // render.
    throw new Error('The extensions have no layout here');
});

/** The list beside the details of the selected extension, on the page of extensions. */
export const MasterAndDetails = observer(() => <ListLayout model={getExtensionsLayout()} />);

/** The same for a dialog, which may stand over the page. */
export const ExtensionsList = observer(function ExtensionsList() {
    // A layout can be shown in one place only.
    const [model] = useState(() => layoutFromJson(layoutToJson(getExtensionsLayout())));
    // The copy above is made even when the list is empty, so a layout has to be provided in that
    // case too. Widths changed in the dialog stay in its copy.
    return store.extensionNodes.length > 0 ? <ListLayout model={model} /> : <NoExtensionFound />;
});

/**
 * Only the name `Master` is tested, so a node with any other component name in the saved layout
 * shows the details.
 */
const ListLayout = ({ model }: { model: Model }) => (
    <DockingLayoutContainer model={model} factory={node => (node.getComponent() === 'Master' ? <MasterView /> : <DetailsView />)} />
);

export const NoExtensionFound = () => <EmptyState text="No extension found" />;

/**
 * Each row has a guard of its own with the extension's id, so one that can't be shown leaves the
 * others usable.
 */
export const MasterView = observer(function MasterView() {
    return (
        <div className="extensions-master">
            <List
                label="Extensions"
                nodes={store.extensionNodes}
                selectNode={({ data }) => store.select({ selectedExtension: data })}
                renderNode={({ data }) => (
                    <GuardShown id={`extensions/row ${data.id}`} name="This extension">
                        <ExtensionInMasterView extension={data} />
                    </GuardShown>
                )}
            />
        </div>
    );
});

export const ExtensionInMasterView = observer(function ExtensionInMasterView({ extension }: { extension: ExtensionDescriptor }) {
    // Asks by id and not for this version, so the badge says Installed also when the row shows
    // another version than the installed one. An id the store doesn't know counts as not
    // installed.
    const isInstalled = store.getExtensionVersionsById(extension.id)?.installedVersion !== undefined;
    return (
        <div className="extension-row">
            <ExtensionPicture extension={extension} size={64} />
            <div>
                <div className="extension-row-title">
                    <strong>{getExtensionTitle(extension)}</strong>
                    <Badge isGood={isInstalled}>{isInstalled ? 'Installed' : 'Not installed'}</Badge>
                    <small>{extension.version}</small>
                </div>
                <div className="extension-row-description">{extension.description}</div>
                <small className="extension-row-author">{extension.author}</small>
            </div>
        </div>
    );
});
