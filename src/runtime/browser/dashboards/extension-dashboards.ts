import type { InstrumentExtensionDescriptor } from '../../../instrument/common/extension/instrument-extension.ts';
import type { ExtensionDescriptor } from '../../../platform/common/extensions/extension-descriptor.ts';
import { letFileRun } from '../../../project/common/store/known-dashboards.ts';

/** Where an installed extension has one of its dashboards. */
export const getDashboardPath = ({ installationFolderPath = '' }: ExtensionDescriptor, index: number): string => `${installationFolderPath}/d${index}.qel-project`;

/** For an extension that was built here: its user needs no question. */
export async function letDashboardsRun(extension: ExtensionDescriptor): Promise<void> {
    const { dashboards = [] } = (extension as Partial<InstrumentExtensionDescriptor>).properties ?? {};
    for (const index of dashboards.keys()) await letFileRun(getDashboardPath(extension, index));
}
