/*
 * Runs the ownership check on a real folder whose `.git` and text are changed in turn, so that a
 * yes can come from the text, from the place in the clone, or from neither.
 */
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { getDigest } from '../../base/common/digest.ts';
import { rememberAgreement } from '../../platform/node/agreements.ts';
import { OWN_PROJECT } from '../common/store/agreements.ts';
import { isOwnProject } from './project-agreements.ts';

test('a project of the user is his own also after he has pulled, and no other one in its place', async () => {
    const root = mkdtempSync(join(tmpdir(), 'own-projects-'));
    vi.stubEnv('BRIVON_USER_DATA', join(root, 'data'));
    onTestFinished(() => {
        vi.unstubAllEnvs();
        rmSync(root, { recursive: true });
    });
    const folder = join(root, 'device');
    const project = join(folder, 'a.qel-project');
    const put = (text: string, isClone: boolean) => {
        mkdirSync(isClone ? join(folder, '.git') : folder, { recursive: true });
        writeFileSync(project, text);
        return isOwnProject(project);
    };
    await rememberAgreement(OWN_PROJECT, await getDigest('{"own":1}'));
    expect([await put('{"own":1}', true), await put('{"pulled":1}', true)]).toEqual([true, true]);
    // Moved and not deleted: the old `.git` keeps its inode number, so the one made next in this
    // place must get another. Hence the foreign text is known by neither way, while the own text
    // is still known by its digest.
    renameSync(folder, join(root, 'before'));
    expect([await put('{"foreign":1}', true), await put('{"own":1}', false)]).toEqual([false, true]);
});
