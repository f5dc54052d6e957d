import { observable, runInAction } from 'mobx';
import type { ReactNode } from 'react';
import type { ExtensionDescriptor } from '../../common/extensions/extension-descriptor.ts';

/** A tab in the details of an extension. */
export interface ExtensionSection {
    title: string;
    /** Tabs stand in the order of these numbers. */
    order: number;
    isOffered(extension: ExtensionDescriptor): boolean;
    render(extension: ExtensionDescriptor): ReactNode;
}

const sections = observable<ExtensionSection>([], { deep: false });

/** Features that know more about some extensions show it there. */
export function registerExtensionSection(section: ExtensionSection): void {
    runInAction(() => sections.push(section));
}

export const getExtensionSections = (extension: ExtensionDescriptor): ExtensionSection[] =>
    sections.filter(section => section.isOffered(extension)).sort((a, b) => a.order - b.order);
