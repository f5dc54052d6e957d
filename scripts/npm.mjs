// Runs npm, says what takes long, and knows afterwards why it has failed.
import { spawn } from 'node:child_process';
import { existsSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
export const NATIVE_PACKAGE = 'better-sqlite3';

/** By the codes of npm and of the system. */
const REASONS = [
    [/^(ENOTFOUND|EAI_\w+|ECONN\w+|EHOSTUNREACH|ENETUNREACH|E\w*TIMEDOUT|ERR_SOCKET_TIMEOUT)$/, "the server that npm asks can't be reached. Is there a network, and does npm know the proxy that it needs?"],
    [/CERT|ISSUER|SSL|TLS/, 'the server that npm asks isn\'t trusted. Where a proxy has a certificate of its own, npm must know that ("cafile").'],
    [/^E(40\d|5\d\d)$/, "the server that npm asks doesn't give it one of them."],
    [/^EINTEGRITY$/, 'a package arrived other than it should be.'],
    [/^EUSAGE$/, "package-lock.json doesn't fit package.json, as this npm reads them."],
    [/^ENOSPC$/, 'the disk is full.'],
    [/^(EACCES|EPERM|EROFS)$/, "files can't be written. Do the folder, and npm's own, belong to somebody else?"],
    [/^\d+$/, "what has to be compiled for this computer could not be. The lines above say why."]
];

/** Where this Node brought its headers along, a native package that has to be compiled needs no download of them. */
const nodeFolder = join(dirname(process.execPath), '..');
const headers = existsSync(join(nodeFolder, 'include/node/node.h')) ? { npm_config_nodedir: nodeFolder } : {};

/** Answers nothing when all went well, else the reason, and whether something could not be compiled. */
export async function npm(...args) {
    const logs = join(root, 'out/npm-logs');
    rmSync(logs, { recursive: true, force: true });
    const stopWatching = tellOfCompiling();
    const status = await new Promise(resolve =>
        spawn('npm', [...args, '--no-audit', '--no-fund', '--loglevel=error'], {
            cwd: root,
            stdio: 'inherit',
            shell: process.platform === 'win32',
            env: { ...process.env, ...headers, npm_config_jobs: 'max', npm_config_logs_dir: logs }
        })
            .once('exit', resolve)
            .once('error', () => resolve('ENOENT'))
    );
    stopWatching();
    if (status === 0) return undefined;
    const code = status === 'ENOENT' ? status : findCode(logs);
    const reason = status === 'ENOENT' ? 'npm itself is missing.' : REASONS.find(([pattern]) => pattern.test(code))?.[1];
    return { reason: reason ?? 'the lines above say why.', isCompiling: /^\d+$/.test(code) };
}

function findCode(logs) {
    const text = existsSync(logs) ? readdirSync(logs).map(name => readFileSync(join(logs, name), 'utf8')).join('\n') : '';
    return /^\d+ error code (\S+)$/m.exec(text)?.[1] ?? '';
}

/** npm doesn't say that it compiles, which takes longer than all the rest. */
function tellOfCompiling() {
    const start = Date.now();
    const timer = setInterval(() => {
        const begun = statSync(join(root, 'node_modules', NATIVE_PACKAGE, 'build/config.gypi'), { throwIfNoEntry: false });
        if (!begun || begun.mtimeMs < start) return;
        clearInterval(timer);
        console.log('\nNo ready-made database library could be downloaded, so it is being compiled. This can take some minutes ...');
    }, 500);
    return () => clearInterval(timer);
}
