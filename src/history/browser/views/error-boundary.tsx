import { Component, type ReactNode } from 'react';

interface ErrorBoundaryProps {
    /** The item's id. */
    id: string;
    children?: ReactNode;
}

/** An item that can't be drawn says so in its place, and leaves the others alone. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { hasFailed: boolean }> {
    override state = { hasFailed: false };

    static getDerivedStateFromError() {
        return { hasFailed: true };
    }

    override componentDidCatch(error: unknown) {
        console.error(`History item ${this.props.id} can't be drawn:`, error);
    }

    override render() {
        const { id, children } = this.props;
        return this.state.hasFailed ? <div className="history-item-error">Error while rendering history item {id}!</div> : children;
    }
}
