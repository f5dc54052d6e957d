import type { ReactNode } from 'react';

export interface GallerySection {
    /** The piece, as the list at the left names it. */
    title: string;
    /** Its states: what is shown, by a short description. Views that need hooks are given as components. */
    states: Readonly<Record<string, () => ReactNode>>;
}

const sections: GallerySection[] = [];

/** A piece of the kit calls this in its `*.gallery.tsx`, which main.tsx imports. */
export const addToGallery = (section: GallerySection): void => void sections.push(section);

export const gallerySections: readonly GallerySection[] = sections;

export const sectionId = (section: GallerySection): string => section.title.toLowerCase().replace(/[^a-z0-9]+/g, '-');
