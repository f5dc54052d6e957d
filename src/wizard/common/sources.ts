/** Where new projects come from. Names under ".example" lead nowhere: the publisher of a release puts its own here. */
export const PROJECT_SOURCES = {
    /** The firmware project of the bench instrument, which its applets and scripts build upon: a template file or an address. */
    zarboProject: { v3: 'templates/zarbo-firmware.qel-project', older: 'templates/zarbo-firmware.qel-project' },
    /** Its name in the folder of a new project. */
    zarboProjectFile: 'zarbo-firmware.qel-project',
    /** Added to projects from template repositories that name no submodules of their own. */
    framework: 'https://github.brivon.example/qel-framework',
    gitDownloadPage: 'https://git-scm.com/downloads'
};

export const PROJECT_EXTENSION = '.qel-project';

/** A path of a repository as a part of an address. */
export const encodePath = (path: string): string => path.split('/').map(encodeURIComponent).join('/');

/** Code hosts that give the files of a repository from another host. */
const RAW_FILE_HOSTS: Record<string, string> = { 'github.com': 'raw.githubusercontent.com' };

/** The address of a file in a repository, given the repository's own. */
export function rawFileAddress(repository: string, path: string): string {
    const url = new URL(`${repository.replace(/(\.git)?\/*$/, '')}/master/`);
    url.host = RAW_FILE_HOSTS[url.host] ?? url.host;
    return url.href + encodePath(path);
}
