import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from '../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../ui/browser/alert/alert.tsx';
import { ErrorBoundary } from '../../ui/browser/error-boundary.tsx';
import './content-view.css';

/** A tab, or a page of one. */
interface Content {
    render(): ReactNode;
}

/** Draws a tab or page. When that fails, all around it still works, so that the user can go elsewhere. */
export const ContentView = ({ title, content }: { title: string; content: Content }) => (
    <ErrorBoundary fallback={(error, retry) => <Failure title={title} error={error} retry={retry} />}>
        <Rendered content={content} />
    </ErrorBoundary>
);

const Rendered = observer(({ content }: { content: Content }) => content.render());

const Failure = ({ title, error, retry }: { title: string; error: Error; retry: () => void }) => (
    <div className="content-failure">
        <AlertDanger>
            <p>
                “{title}” can't be shown: {error.message}
            </p>
            <Button onClick={retry}>Try Again</Button>
        </AlertDanger>
    </div>
);
