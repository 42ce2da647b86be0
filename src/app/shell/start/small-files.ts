// Small files that a link's first page shares with others. The builder would make a download of
// each, which costs a slow phone 10 ms; named here, they come with the first load.

import '../../core/config/css-variable';
import '../../core/helpers/escape-html';
import '../../core/helpers/one-at-a-time';
import '../../core/session/tab-session';
import '../../core/storage/md5';
import '../../core/ui/failure-toast';
import '../../shared-ui/field/date-masks';
