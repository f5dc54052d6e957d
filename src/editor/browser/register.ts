// What the home window gets of the project editor. Its panels and editors add themselves when the first project opens.
import '../../actions/common/actions-part.ts';
import '../../pages/common/pages-part.ts';
import '../../widgets/common/widgets-part.ts';
import './connect-project-files.ts';
import './open-projects.ts';
