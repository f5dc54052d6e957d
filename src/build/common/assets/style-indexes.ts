import type { Style } from '../../../pages/common/styles/style.ts';
import { getProperty } from '../../../project/common/model/property-path.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { Assets } from './asset-collector.ts';

/** The numbers of styles. Widgets whose own styles look the same share one. */
export class StyleIndexes {
    private readonly indexes = new Map<Project, Map<unknown, number>>();
    /** The first style of the list with each look, and how many were looked at. */
    private readonly positions = new Map<string, number>();
    private seen = 0;

    constructor(private readonly assets: Assets) {}

    getIndex(object: QelObject, propertyName: string): number {
        const project = getProject(object);
        const style: string | Style = getProperty(object, propertyName) ?? 'default';
        let ofProject = this.indexes.get(project);
        if (!ofProject) this.indexes.set(project, (ofProject = new Map()));
        let index = ofProject.get(style);
        if (index === undefined) {
            index = typeof style === 'string' ? this.findNamed(project, style) : this.findOwn(style);
            ofProject.set(style, index);
        }
        return index;
    }

    private findNamed(project: Project, name: string): number {
        const style = findStyle(project, name) ?? findStyle(this.assets.project, name);
        return style ? this.findListed(style) : 0;
    }

    /** Imported projects can have a style of the same name, so that names don't tell which one it is. */
    private findListed(style: Style): number {
        const { lists, references } = this.assets;
        const position = lists.styles.indexOf(style);
        if (position >= 0) return references.toIndex(position);
        // The place that its id names can be that of another style with the same id.
        return lists.projects.includes(getProject(style)) ? this.add(style) : (style.id ?? this.add(style));
    }

    private findOwn(style: Style): number {
        const { lists, references } = this.assets;
        const { parentStyle, look } = style;
        if (parentStyle?.look === look) return style.id ?? this.findListed(parentStyle);
        const { styles } = lists;
        for (; this.seen < styles.length; this.seen++) {
            const other = styles[this.seen]!.look;
            if (!this.positions.has(other)) this.positions.set(other, this.seen);
        }
        const position = this.positions.get(look);
        return position === undefined ? this.add(style) : references.toIndex(position);
    }

    private add(style: Style): number {
        const { lists, references } = this.assets;
        return references.isOfMaster(style) ? references.getMasterId(style, 'style') : references.toIndex(lists.styles.push(style) - 1);
    }
}
