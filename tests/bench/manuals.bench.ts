/*
 * Measures how the editor takes over commands from help files. It writes two manuals and an
 * otherwise empty project that names their folder, opens the project, asks for a refresh and
 * accepts all that is found. One figure is the time until the new commands are listed, the other
 * the longest silence of the page until they stand in the tree.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { Application } from '../journeys/application.ts';
import { watchSilence } from './longest-silence.ts';

export const name = 'Commands from a manual';

const COMMANDS = 300;

const describeCommand = (index: number) => `<h3><a name="c${index}"></a>SOURce:STEP${index}</h3>
<table><tr><td>Syntax</td><td colspan="2"><p>SOURce:STEP${index} &lt;mode&gt;,[&lt;level&gt;]</p></td></tr>
<tr><td><p>&lt;mode&gt;</p></td><td>Discrete</td><td>FIXed|LIST${index}|AUTO</td></tr>
<tr><td><p>&lt;level&gt;</p></td><td>NR2</td><td>0 to 40 V</td></tr>
<tr><td>Description</td><td colspan="2">What step ${index} does.</td></tr></table>`;

/** As older tools write it: each anchor stands in the page itself, before what it names. */
const SECTIONS = 3000;
/**
 * The text alone is 25 times 14 characters, 350 per section, so 3000 sections make a file of more
 * than a million characters.
 */
const describeSection = (index: number) => `<a name="s${index}"></a><h3>VOLTage:RANGe${index}</h3><p>${'What it does. '.repeat(25)}</p>`;

export async function run() {
    const application = new Application();
    try {
        mkdirSync(join(application.userData, 'help'));
        writeFileSync(join(application.userData, 'help/all.html'), `<h1><a name="top"></a>SOURce</h1>${Array.from({ length: COMMANDS }, (_, index) => describeCommand(index)).join('\n')}`);
        writeFileSync(join(application.userData, 'help/old.html'), Array.from({ length: SECTIONS }, (_, index) => describeSection(index)).join('\n'));
        const project = join(application.userData, 'meter.qel-project');
        // The folder is given relative to the project, which lies beside it in the same directory.
        const general = { projectType: 'zidi', commandsProtocol: 'SCPI', commandsDocFolder: 'help' };
        writeFileSync(project, JSON.stringify({ settings: { general, build: {} }, scpi: { subsystems: [], enums: [] }, extensionDefinitions: [{ name: 'Meter' }] }));
        const page = await application.start(project);
        const refresh = page.getByTitle('Refresh with content from SCPI help folder');
        // The project is open and was checked.
        await page.getByText(/^Checks \(\d+\)/).first().waitFor();
        // The watch begins only after the project is open and checked, as pauses from that would
        // count otherwise.
        const readSilence = await watchSilence(page);
        const start = performance.now();
        await refresh.click();
        await page.getByRole('grid', { name: 'ADDED' }).waitFor();
        // Taken before the dialog is confirmed, so this time covers only the finding, while the
        // silence is watched to the end.
        const reading = performance.now() - start;
        await page.getByLabel('All').check();
        await page.getByRole('button', { name: 'OK', exact: true }).click();
        // The project began without subsystems, so SOURce in the tree shows that the commands were
        // taken over.
        await page.getByRole('tree', { name: 'Subsystems' }).getByText('SOURce').waitFor();
        return [
            { label: `From the click to what is new among ${COMMANDS} commands`, value: reading, limit: 1000, unit: 'ms' },
            { label: 'Finding and taking them over: the longest time without an answer', value: await readSilence(), limit: 50, unit: 'ms' }
        ];
    } finally {
        await application.dispose();
    }
}
