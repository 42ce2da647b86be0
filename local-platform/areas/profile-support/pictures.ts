/*
 * Lets users replace or delete their own profile picture and serves pictures in full size and as
 * thumbnails. `user.avatar` holds the name of the stored file and is the link between the two
 * halves: uploading and deleting change it, and `picture` serves a file only while some person's
 * avatar names it.
 */
import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { ServerPaths } from '../../../src/app/core/constants/server-paths';
import type { Platform } from '../../platform';
import { fileAnswer } from '../../server/file-answer';
import { Refusal, type Route, type SignedInCall } from '../../server/route';
import { nowInSeconds } from '../../world/clock';
import type { StoredFile } from '../../world/file-store';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';

const thumbnailWidth = 96;
/**
 * Keyed by the first three bytes of a file in hex; any other start gives undefined.
 */
const kindsByStart = { '89504e': 'png', ffd8ff: 'jpeg' } as Record<string, string | undefined>;

function requireOwner(user: Person, userId: unknown): void {
  // A missing id becomes NaN, which equals no user's id, so it is refused too.
  if (Number(userId) !== user.id) throw new Refusal(403, 'You can only change your own picture.');
}

function removePicture({ files }: World, user: Person): void {
  // The file goes first, while its name is still known; clearing the avatar first would leave it
  // in the store.
  if (user.avatar) files.delete(user.avatar);
  user.avatar = undefined;
}

function upload({ user, query, files: [file] }: SignedInCall, { world }: Platform): string {
  requireOwner(user, query['userId']);
  // The bytes decide the kind, whatever the file is called. An empty file has no start to match
  // and is refused as well.
  const kind = file && kindsByStart[file.bytes.toString('hex', 0, 3)];
  if (!kind) throw new Refusal(400, 'A picture must be a JPEG or PNG file.');
  if (file.bytes.length > AppConstants.profileImageMaxSize) {
    throw new Refusal(413, 'This picture is too big.');
  }
  // Comes after all the checks, so a refused upload leaves the old picture in place.
  removePicture(world, user);
  user.avatar = world.files.put({
    fileName: `picture.${kind}`,
    contentType: `image/${kind}`,
    content: file.bytes,
    ownerId: user.id,
  }).name;
  return `${user.avatar}_${nowInSeconds()}`;
}

/** These addresses are open, so they serve no other file of the store. */
function picture({ people, files }: World, name: string): StoredFile {
  const file = people.some(({ avatar }) => avatar === name) ? files.get(name) : undefined;
  if (!file) throw new Refusal(404, 'There is no such picture.');
  return file;
}

async function thumbnailOf({ content }: StoredFile) {
  // Imported here so that the canvas library loads with the first thumbnail, not with this module.
  const { createCanvas, loadImage } = await import('@napi-rs/canvas');
  const image = await loadImage(content);
  // Keeps the proportions: 200 by 100 becomes 96 by 48. Rounding up gives a very flat picture at
  // least one row, as 1000 by 1 would otherwise come to 0.
  const height = Math.ceil((thumbnailWidth * image.height) / image.width);
  const canvas = createCanvas(thumbnailWidth, height);
  canvas.getContext('2d').drawImage(image, 0, 0, thumbnailWidth, height);
  return { fileName: 'picture.png', contentType: 'image/png', content: await canvas.encode('png') };
}

export const pictureRoutes: Route[] = [
  { method: 'POST', endpoint: ApiEndpoints.profileImageUpload, answer: upload },
  {
    method: 'POST',
    endpoint: ApiEndpoints.deleteAvatar,
    answer({ user, body }, { world }) {
      requireOwner(user, (body as { userId?: unknown } | null)?.userId);
      removePicture(world, user);
      return { status: AppConstants.statusSuccess };
    },
  },
  {
    method: 'GET',
    prefix: ServerPaths.profilePicPath,
    endpoint: '{name}',
    open: true,
    answer: ({ params }, { world }) => fileAnswer(picture(world, params['name'])),
  },
  {
    method: 'GET',
    prefix: ServerPaths.profilePicPath,
    endpoint: `${AppConstants.profileThumbUrl}/{name}`,
    open: true,
    answer: async ({ params }, { world }) =>
      fileAnswer(await thumbnailOf(picture(world, params['name']))),
  },
];
