/*
 * Gives the canvas a note that can be folded. The collapsed flag steers the rest: it decides which
 * way the note sizes itself, and the resize handles follow from that sizing. Opening the note
 * calls toggle, which changes flag and width in one store update, while expandedWidth remembers
 * the width to return to.
 */
import { COMPONENT_TYPE_COMMENT_ACTION } from '../../../flow/common/component-type-ids.ts';
import { ActionComponent } from '../../../pages/common/components/action-component.ts';
import type { AutoSize } from '../../../pages/common/components/component.ts';
import { getResizeHandlers, type ResizeHandler } from '../../../pages/common/widgets/resize-handlers.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { noConnectorsOfUsers } from './no-connectors-of-users.ts';

/** A note on the canvas. It takes no part in running. */
export class CommentActionComponent extends ActionComponent {
    /** As HTML. */
    declare text?: string;
    declare collapsed: boolean;
    /**
     * Taken from width at the moment of folding, or from the stored width on loading; the defaults
     * leave it undefined.
     */
    declare expandedWidth?: number;

    /** The height follows the text. */
    override get autoSize(): AutoSize {
        return this.collapsed ? 'both' : 'height';
    }

    override getResizeHandlers(): ResizeHandler[] | undefined {
        return getResizeHandlers(this.autoSize);
    }

    override getClassName(): string {
        return 'qel-comment';
    }

    /** Folds the comment to its title, or shows it as wide as it was. */
    toggle(): void {
        const { collapsed, width, expandedWidth } = this;
        // A note 435 wide is folded with expandedWidth 435, and unfolding puts 435 back into
        // width. With nothing remembered, width stays as it is.
        const values = collapsed ? { collapsed: false, width: expandedWidth ?? width } : { collapsed: true, expandedWidth: width };
        getProjectStore(this).updateObject<CommentActionComponent>(this, values);
    }

    static override classInfo: ClassInfo<CommentActionComponent> = makeDerivedClassInfo(ActionComponent.classInfo, {
        flowComponentId: COMPONENT_TYPE_COMMENT_ACTION,
        isFlowExecutableComponent: false,
        properties: [
            ...noConnectorsOfUsers,
            { name: 'text', type: PropertyType.String, hideInPropertyGrid: true },
            { name: 'collapsed', type: PropertyType.Boolean, hideInPropertyGrid: true },
            { name: 'expandedWidth', type: PropertyType.Number, hideInPropertyGrid: true }
        ],
        defaultValue: { left: 0, top: 0, width: 435, height: 134, collapsed: false },
        // An empty description falls back to "Comment" too, because || is used and not ??.
        label: ({ description }) => description || 'Comment',
        icon: 'material:notes',
        componentPaletteLabel: 'Comment',
        componentHeaderColor: '#fff5c2',
        // Stored data without the flag loads as an open note whose own width is the one to return
        // to. A stored false or 0 is kept, since ??= replaces only null and undefined.
        beforeLoadHook: (_comment, json) => {
            json.collapsed ??= false;
            json.expandedWidth ??= json.width;
        },
        getResizeHandlers: comment => comment.getResizeHandlers(),
        open: comment => comment.toggle()
    });
}
registerClass('CommentActionComponent', CommentActionComponent);
