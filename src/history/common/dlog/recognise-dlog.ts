import { MIME_QEL_DLOG, registerFileFormat } from '../../../instrument/common/files/file-type.ts';
import { decodeDlog } from './decode-dlog.ts';

// Whatever loads this module knows data logs among other files.
registerFileFormat(bytes => {
    const dlog = decodeDlog(bytes);
    return dlog && { ext: 'dlog', mime: MIME_QEL_DLOG, comment: dlog.comment };
});
