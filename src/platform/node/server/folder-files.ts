/*
 * Turns a path below a folder into an HTTP answer that streams the file. The path is resolved with
 * all its links first, and only a regular file that really lies in the folder is opened;
 * everything else gives undefined, whatever the cause.
 */
import { createReadStream } from 'node:fs';
import { realpath, stat } from 'node:fs/promises';
import { extname, join, sep } from 'node:path';
import type { HttpAnswer } from './routes.ts';

const TYPES: Record<string, string> = {
    '.html': 'text/html; charset=utf-8',
    '.htm': 'text/html; charset=utf-8',
    '.js': 'text/javascript; charset=utf-8',
    '.mjs': 'text/javascript; charset=utf-8',
    '.css': 'text/css; charset=utf-8',
    '.json': 'application/json; charset=utf-8',
    '.map': 'application/json; charset=utf-8',
    '.txt': 'text/plain; charset=utf-8',
    '.md': 'text/markdown; charset=utf-8',
    '.svg': 'image/svg+xml',
    '.png': 'image/png',
    '.jpg': 'image/jpeg',
    '.jpeg': 'image/jpeg',
    '.gif': 'image/gif',
    '.webp': 'image/webp',
    '.ico': 'image/x-icon',
    '.woff2': 'font/woff2',
    '.woff': 'font/woff',
    '.ttf': 'font/ttf',
    '.wasm': 'application/wasm',
    '.pdf': 'application/pdf',
    '.mp3': 'audio/mpeg',
    '.wav': 'audio/wav',
    '.webm': 'video/webm',
    '.mp4': 'video/mp4'
};

/**
 * The case of the ending doesn't matter: "A.PNG" is image/png. An unknown or missing ending gives
 * plain bytes.
 */
export const typeOfFile = (file: string): string => TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream';

/** The real path of a file below `root`; nothing where the path, or a link on it, leaves that folder. */
export async function realPathInside(root: string, path: string): Promise<string | undefined> {
    if (path.includes('\0')) return;
    try {
        const folder = await realpath(root);
        const file = await realpath(join(folder, path));
        // The separator keeps out neighbours that begin alike: for "/a/pages", "/a/pages-old/x"
        // doesn't match. The folder itself gives nothing either.
        return file.startsWith(folder.endsWith(sep) ? folder : folder + sep) ? file : undefined;
    } catch {
        return;
    }
}

/** A file below a folder as an HTTP answer. */
export async function fileAnswer(root: string, path: string): Promise<HttpAnswer | undefined> {
    const file = await realPathInside(root, path);
    const info = file && (await stat(file));
    if (!info || !info.isFile()) return;
    // The stream exists from here on, so whoever takes the answer must read or destroy it. The
    // etag changes with the time or size of the file.
    return {
        type: typeOfFile(file),
        body: createReadStream(file),
        etag: `"${info.mtimeMs.toString(36)}-${info.size.toString(36)}"`,
        headers: { 'content-length': String(info.size) }
    };
}
