/*
 * Collects the errors and warnings of a build and pushes each into the project's Output section.
 * The other methods only make a message and hand it to `report`, which drops repeats.
 */
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** Tells the user in the Output section what is wrong with a project. The build goes on. */
export class BuildMessages {
    /**
     * Lives as long as this object, so a new one reports the same faults again.
     */
    private readonly reported = new Set<string>();

    constructor(readonly project: Project) {}

    reportError(object: QelObject, text: string): void {
        this.report(new Message(MessageType.ERROR, text, object));
    }

    reportWarning(object: QelObject, text: string): void {
        this.report(new Message(MessageType.WARNING, text, object));
    }

    reportPropertyError(object: QelObject, propertyName: string, text: string): void {
        this.report(propertyMessage(object, propertyName, text));
    }

    /** What is written several times is said once. */
    report(message: Message): void {
        // Both id and text must agree for a message to count as a repeat, so one object can still
        // have several different messages.
        const key = `${message.id}\n${message.text}`;
        if (this.reported.has(key)) return;
        this.reported.add(key);
        getProjectStore(this.project).outputSectionsStore.getSection(Section.OUTPUT).messages.push(message);
    }
}
