/*
 * Draws a filled field as a PNG, stores it among the world's files and serves it by its path.
 * Storing and serving build that path alike, from the owner's id, a fixed middle part and the
 * file's name, and the whole text is what ties a picture to its field. What to draw is decided by
 * marksOf, which gets a function for measuring text from here.
 */
import type { StoredSignature } from '../../../src/app/document-center/records';
import { fileAnswer } from '../../server/file-answer';
import { Refusal, type Route } from '../../server/route';
import type { World } from '../../world/world';
import type { PlacedField, SignatureRequest } from '../documents/requests';
import { fontPath, marksOf, strokeWidth } from './marks';

const picturesPath = '/document/signatureRequest/fields/';
const fontFamily = 'Stamped';

/** Apps show a filled field by its picture, a text or checkbox too. */
export async function storePicture(
  world: World,
  { ownerId }: SignatureRequest,
  field: PlacedField,
  isCrossed: boolean,
): Promise<StoredSignature> {
  const content = await drawPicture(field, isCrossed);
  const file = world.files.put({
    fileName: 'field.png',
    contentType: 'image/png',
    content,
    ownerId,
  });
  // The route below finds the picture only once this record is kept as the signature of a field in
  // one of the world's requests; until then it answers 404.
  return { signatureId: world.nextId(), signatureImage: ownerId + picturesPath + file.name };
}

async function drawPicture(field: PlacedField, isCrossed: boolean): Promise<Buffer> {
  const { GlobalFonts, createCanvas } = await import('@napi-rs/canvas');
  // Registered fonts are shared by the whole process, so the check keeps later drawings from
  // registering it again.
  if (!GlobalFonts.has(fontFamily)) GlobalFonts.registerFromPath(fontPath, fontFamily);
  const { signaturePaletteWidth: width, signaturePaletteHeight: height } = field;
  // Field sizes can be fractions while a canvas has whole pixels. Rounding up, 120.4 to 121, keeps
  // the far edge of the field on it.
  const canvas = createCanvas(Math.ceil(width), Math.ceil(height));
  const pen = canvas.getContext('2d');

  // Has to be set before marksOf measures. Widths taken at 100px and divided by 100 hold per pixel
  // of font size: a text 250 wide gives 2.5, and so takes 30 at 12px.
  pen.font = `100px ${fontFamily}`;
  const marks = marksOf(field, isCrossed, (text) => pen.measureText(text).width / 100);
  // A ready picture is stored as it is, without being drawn on the canvas.
  if (marks.picture) return marks.picture;
  pen.lineWidth = strokeWidth;
  pen.lineCap = 'square';
  for (const [from, to] of marks.strokes) {
    pen.moveTo(...from);
    pen.lineTo(...to);
  }
  pen.stroke();
  for (const { text, at, size } of marks.lines) {
    pen.font = `${size}px ${fontFamily}`;
    pen.fillText(text, ...at);
  }
  return canvas.encode('png');
}

/** Pictures carry no token: the name, which can't be guessed, is the secret. */
export const fieldPictures: Route = {
  method: 'GET',
  open: true,
  prefix: '/{apiPath}/writable/filetransfer/uploads/',
  endpoint: `{ownerId}${picturesPath}{name}`,
  answer: ({ params: { ownerId, name } }, { world }) => {
    const path = ownerId + picturesPath + name;
    // The store holds files under their bare names, so a name alone is not enough: the full path,
    // owner included, has to be the picture of some field. A signature can also be something other
    // than a stored record, or null, whose typeof is "object" too; hence both the type check and
    // the optional access.
    const isOfField = world.signatureRequests.some(({ fields }) =>
      fields.some(
        ({ signature }) => typeof signature === 'object' && signature?.signatureImage === path,
      ),
    );
    const file = isOfField && world.files.get(name);
    if (!file) throw new Refusal(404, 'There is no such picture.');
    return fileAnswer(file);
  },
};
