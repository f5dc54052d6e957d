/*
 * Draws a card for each feature that is offered for a project, with a button to add or remove it.
 * The cards keep no state of their own: presence is read from the project, and a click changes the
 * project through the feature functions. As observers, the components are drawn again when
 * observable data they have read changes.
 */
import { observer } from 'mobx-react-lite';
import type { ProjectFeature } from '../../../project/common/project/features/project-feature.ts';
import { addFeature, getOfferedFeatures, isFeatureRemovable, removeFeature } from '../../../project/common/project/features/project-feature-changes.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import './project-features.css';

/** What a project has and can have, one card for each part. */
export const ProjectFeatures = observer(function ProjectFeatures({ project }: { project: Project }) {
    // FeatureCard is a const declared further down. That works because this body runs at render
    // time, after the whole module has been evaluated.
    return (
        <section className="project-features">
            <h2>Project features</h2>
            <div>
                {getOfferedFeatures(project).map(feature => (
                    <FeatureCard key={feature.key} project={project} feature={feature} />
                ))}
            </div>
        </section>
    );
});

const FeatureCard = observer(function FeatureCard({ project, feature }: { project: Project; feature: ProjectFeature }) {
    const { key, icon, name, displayName, description } = feature;
    // The feature's key names a property of the project. Only undefined counts as absent, so an
    // empty list there is a present feature with a Remove button.
    const isPresent = (project as unknown as Record<string, unknown>)[key] !== undefined;
    // A present feature that can't be removed keeps its button, but disabled and with a title that
    // says so.
    const isRemovable = isFeatureRemovable(project, feature);
    return (
        <article>
            <h3>
                <Icon icon={icon} size={24} />
                {displayName || name}
            </h3>
            <p>{description}.</p>
            {isPresent ? (
                <Button
                    size="small"
                    disabled={!isRemovable}
                    title={isRemovable ? 'Remove feature from the project' : "This feature can't be removed"}
                    onClick={() => removeFeature(project, feature)}
                >
                    Remove
                </Button>
            ) : (
                <Button size="small" color="primary" title="Add feature to the project" onClick={() => addFeature(project, feature)}>
                    Add
                </Button>
            )}
        </article>
    );
});
