// Every kind of row that the history shows by itself. Other areas register theirs.
import '../files/file-item.tsx';
import './event-items.tsx';
import './exchange-items.tsx';
import './media-item.tsx';
import './note-item.tsx';
import './script-item.tsx';
