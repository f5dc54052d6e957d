import { Component, type ReactNode } from 'react';

interface ErrorBoundaryProps {
    /** Stands in the place of a view that can't be drawn; `retry` draws the view again. */
    fallback: (error: Error, retry: () => void) => ReactNode;
    children?: ReactNode;
}

/** Keeps the failure of a view to itself: all around it stays on the screen and works. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { error?: Error | undefined }> {
    override state: { error?: Error | undefined } = {};

    static getDerivedStateFromError(error: Error) {
        return { error };
    }

    override componentDidCatch(error: unknown) {
        console.error('A view can not be drawn:', error);
    }

    override render() {
        const { error } = this.state;
        return error ? this.props.fallback(error, () => this.setState({ error: undefined })) : this.props.children;
    }
}
