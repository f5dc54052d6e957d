// Every kind of row that the history shows by itself. Other areas register theirs.
import './files/file-item.tsx';
import './items/event-items.tsx';
import './items/exchange-items.tsx';
import './items/media-item.tsx';
import './items/note-item.tsx';
import './items/script-item.tsx';
