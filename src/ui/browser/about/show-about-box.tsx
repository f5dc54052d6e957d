/*
 * Opens the about box for the running program. The version is known on this side, while the build
 * time and the releases are asked of the main process through a client.
 */
import { brivonVersion } from '../../../base/common/brivon-version.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { openLink } from '../../../platform/browser/windows/current-window.ts';
import { aboutService } from '../../common/about.ts';
import { showDialog } from '../dialog/show-dialog.tsx';
import { AboutBox } from './about-box.tsx';

export function showAboutBox(): void {
    const about = mainProcess.client(aboutService);
    showDialog(<AboutBox version={brivonVersion} buildTime={about.buildTime} listReleases={about.listReleases} openLink={openLink} />);
}
