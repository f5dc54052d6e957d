/*
 * Checks what pasting does to the table of colours by themes, using one source project and a fresh
 * target in each test. Pasted colours are renamed when their name is taken, and their values go
 * into themes of the same name; pasted themes work the other way round. Cells for which neither
 * side has a value become #000000.
 */
import { expect, test } from 'vitest';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { checkClipboard } from '../../../project/common/clipboard/project-clipboard.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { pasteItem } from '../../../project/common/store/items.ts';
import '../register-assets.ts';
import { copyColors, copyThemes } from './theme-clipboard.ts';

const open = (colors: string[], themes: Record<string, string[]>) =>
    openProject({
        colors: colors.map(name => ({ objID: name, name })),
        themes: Object.entries(themes).map(([name, colors]) => ({ objID: name, name, colors }))
    });

/**
 * Looks values up by name, because a theme holds them only in the order of the project's colours.
 */
const valuesOf = ({ colors, themes }: Project) =>
    Object.fromEntries(themes.map(theme => [theme.name, Object.fromEntries(colors.map(({ name }, index) => [name, theme.colors[index]]))]));

const paste = (project: Project, text: string) => pasteItem(project.colors, checkClipboard(getProjectStore(project), project.colors, text));

const source = open(['accent', 'border'], { Light: ['#111111', '#222222'], Dark: ['#333333', '#444444'] });

test('colours bring their values, and the themes that the project lacks; all of it is one undo step', () => {
    const project = open(['accent'], { Light: ['#aaaaaa'] });
    // Light exists on both sides and takes in the new values; Dark is added, with black for the
    // target's own accent.
    paste(project, copyColors(source.colors));
    expect(valuesOf(project)).toEqual({
        Light: { accent: '#aaaaaa', accent_1: '#111111', border: '#222222' },
        Dark: { accent: '#000000', accent_1: '#333333', border: '#444444' }
    });
    getProjectStore(project).undoManager.undo();
    expect(valuesOf(project)).toEqual({ Light: { accent: '#aaaaaa' } });
});

test('themes bring their values, and the colours that the project lacks', () => {
    const project = open(['text', 'border'], { Dark: ['#aaaaaa', '#bbbbbb'] });
    // The target's Dark keeps its values, so the pasted one becomes Dark_1. border exists and is
    // matched by name; accent is added and is black in the old Dark.
    paste(project, copyThemes([source.themes[1]!]));
    expect(valuesOf(project)).toEqual({
        Dark: { text: '#aaaaaa', border: '#bbbbbb', accent: '#000000' },
        Dark_1: { text: '#000000', border: '#444444', accent: '#333333' }
    });
});
