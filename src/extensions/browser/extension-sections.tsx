/*
 * Shows the sections registered for an extension as tabs and renders the one that is active.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { getExtensionSections } from '../../platform/browser/extensions/extension-sections.ts';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import { TabsView } from '../../ui/browser/tab-row/tabs-view.tsx';

/** What features show of an extension, each in a tab. */
export const ExtensionSections = observer(function ExtensionSections({ extension }: { extension: ExtensionDescriptor }) {
    // The title is kept and not the section, since the sections are asked for anew in each render.
    const [title, setTitle] = useState('Properties');
    const sections = getExtensionSections(extension);
    // An extension may lack the remembered title. Then its first section is shown, but the title
    // stays, so the same tab is active again where it exists.
    const active = sections.find(section => section.title === title) ?? sections[0];
    // Without any section there is no tab row either.
    if (!active) return null;
    const tabs = sections.map(section => ({
        id: section.title,
        title: section.title,
        icon: '',
        active: section === active,
        permanent: true,
        loading: false,
        dragDisabled: true,
        makeActive: () => setTitle(section.title)
    }));
    return (
        <div className="extension-sections">
            <TabsView tabs={tabs} moveTab={() => {}} />
            <div role="tabpanel" aria-label={active.title}>
                {active.render(extension)}
            </div>
        </div>
    );
});
