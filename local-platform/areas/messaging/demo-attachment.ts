import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import { pdfFile } from '../../world/pdf';
import type { World } from '../../world/world';
import type { Message } from './messages';

/** Puts a PDF of its sender's in front of the message's text, in the markup that apps write. */
export function attachPdf(world: World, message: Message, title: string): void {
  const { fromId: ownerId, text: comment } = message;
  const { name, fileName } = world.files.put({ ...pdfFile(title), ownerId });
  const path = `${ServerPaths.writableFilePath}${ownerId}/pdf/${name}`;
  // Links get their port only after the seeds.
  Object.defineProperty(message, 'text', {
    get: () =>
      `<img data-mediaType='pdf' data-src='${world.links.to('api', path)}' title='${fileName}'` +
      ` ng-click='showPdfOrDocs($event)' class='file-thumbnail'` +
      ` src='${world.links.to('api', 'webapp/www/img/pdf.png')}'/><br>${comment}`,
  });
}
