// The editors of all types of properties; each adds itself.
import './editors/choice-editors.tsx';
import './editors/configuration-editor.tsx';
import './editors/file-fields.tsx';
import './editors/image-editor.tsx';
import './editors/native-code-editor.tsx';
import './editors/object-editor.tsx';
import './editors/path-editors.tsx';
import './editors/reference-editor.tsx';
import './editors/text-editors.tsx';
import './editors/translations-editor.tsx';
import './editors/user-values-editor.tsx';
import './editors/value-type-editor.tsx';
import './lists/list-editor.tsx';
import '../colors/themed-color-editor.tsx';
import '../expressions/expression-builder.tsx';
import '../expressions/expression-editor.tsx';
import '../styles/widget-style-editor.tsx';
