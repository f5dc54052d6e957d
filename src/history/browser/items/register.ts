// Every kind of row that the history shows by itself. Other areas register theirs.
import './exchange-items.tsx';
import './event-items.tsx';
